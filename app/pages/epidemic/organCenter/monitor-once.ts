import type { YqPerson } from '@proto/plague'
import { createOnce, holdsSent, storedRecord } from '@kit/data'
import { plaguePromiseClient } from '@packages/tavlo-core-app/clients'
import { YqPersonReq } from '@proto/plague'
import { findPerson } from '../find-person'
import { successReply } from '../replies'

function timesOf({ startDate, endDate }: Pick<YqPerson.AsObject, 'startDate' | 'endDate'>) {
  return [startDate, endDate].map(date => date?.seconds || 0).join()
}

async function findWatched(sent: YqPerson.AsObject, since: number) {
  const { areaCode, personType, idCard, realName, mobilePhone, registerType, personState, reason } = sent
  // The server may ignore `idCard` and return all monitored people of the village, in any order. So load a large page.
  const reply = await plaguePromiseClient.findYqPersonPage(
    YqPersonReq.from({ curPage: 1, pageSize: 500, areaCode, personType, idCard }),
  )
  const { resultsList } = reply.toObject()
  const holdsTexts = holdsSent({ idCard, realName, mobilePhone, registerType, personState, reason }, since)
  return resultsList
    .filter(person => holdsTexts(person) && timesOf(person) === timesOf(sent))
    .map(person => person.personId)
}

/**
 * Returns a function that adds a monitored person. If the record was stored but the reply was lost, a retry changes
 * that record instead of adding another one.
 * `reason` is the label of the form's field for the reason, such as "监测原因".
 */
export function monitorOnce(reason: string) {
  const addOnce = createOnce(findWatched, successReply)
  return (person: YqPerson) => addOnce(person.toObject(), (_, personId) => {
    if (!personId)
      return plaguePromiseClient.saveYqPerson(person)
    const record = storedRecord(() => findPerson(personId), { [reason]: 'reason' })
    const change = plaguePromiseClient.updateYqPerson(person.setPersonId(personId))
    // If the user has emptied a field, the service may keep the old value. `record.change` then shows an error, for
    // which it needs the record loaded by `record.find`. Load it during the update, to save time: a value that the
    // service keeps is in the record both before and after the update.
    return record.change(person, Promise.all([change, record.find().catch(() => {})]).then(([reply]) => reply))
  })
}
