import type { YqPerson } from '@proto/plague'
import { storedOnce, storedRecord } from '@kit/data'
import { plaguePromiseClient } from '@packages/tavlo-core-app/clients'
import { YqPersonReq } from '@proto/plague'
import { findPerson } from '../find-person'
import { createdSince } from '../sent-once'

async function findWatched({ areaCode, personType, idCard, realName }: YqPerson.AsObject, since: number) {
  // A service that does not read the number lists everybody, in an order of its own.
  const { resultsList } = (await plaguePromiseClient.findYqPersonPage(YqPersonReq.from({ curPage: 1, pageSize: 500, areaCode, personType, idCard }))).toObject()
  return resultsList.filter(createdSince(since)).find(person => person.idCard === idCard && person.realName === realName)?.personId
}

/** Puts a new person under the village's eye; a second try changes the record that a first one has stored whose reply was lost. `reason` is the label of that field. */
export function watchOnce(reason: string) {
  const store = storedOnce(findWatched)
  return (person: YqPerson) => store(person.toObject(), async (_, personId) => {
    if (!personId)
      return plaguePromiseClient.saveYqPerson(person)
    const record = storedRecord(() => findPerson(personId), { [reason]: 'reason' })
    await record.find()
    return record.change(person, plaguePromiseClient.updateYqPerson(person.setPersonId(personId)))
  })
}
