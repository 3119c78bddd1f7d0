import type { YqPerson } from '@proto/plague'
import { createOnce, holdsSent, storedRecord } from '@kit/data'
import { plaguePromiseClient } from '@packages/tavlo-core-app/clients'
import { YqPersonReq } from '@proto/plague'
import { findPerson } from '../find-person'
import { itsReply } from '../replies'

const timesOf = ({ startDate, endDate }: Pick<YqPerson.AsObject, 'startDate' | 'endDate'>) => [startDate, endDate].map(date => date?.seconds || 0).join()

async function findWatched(sent: YqPerson.AsObject, since: number) {
  const { areaCode, personType, idCard, realName, mobilePhone, registerType, personState, reason } = sent
  // A service that does not read the number lists everybody, in an order of its own.
  const { resultsList } = (await plaguePromiseClient.findYqPersonPage(YqPersonReq.from({ curPage: 1, pageSize: 500, areaCode, personType, idCard }))).toObject()
  const holdsTexts = holdsSent({ idCard, realName, mobilePhone, registerType, personState, reason }, since)
  return resultsList.filter(person => holdsTexts(person) && timesOf(person) === timesOf(sent)).map(person => person.personId)
}

/** Puts a new person under the village's eye; a second try changes the record that a first one has stored whose reply was lost. `reason` is the label of that field. */
export function watchOnce(reason: string) {
  const store = createOnce(findWatched, itsReply)
  return (person: YqPerson) => store(person.toObject(), (_, personId) => {
    if (!personId)
      return plaguePromiseClient.saveYqPerson(person)
    const record = storedRecord(() => findPerson(personId), { [reason]: 'reason' })
    const change = plaguePromiseClient.updateYqPerson(person.setPersonId(personId))
    // The change does not wait for a look at what it may leave behind.
    return record.change(person, Promise.all([change, record.find().catch(() => {})]).then(([reply]) => reply))
  })
}
