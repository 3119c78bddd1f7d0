import { storage } from '@kit/storage'
import { CollectiveEconomyReq } from '@proto/collective'
import { qeltPromiseClient } from './clients'

interface Collective { collectiveCode: string, collectiveId?: { value: string } }

/** Loads the villages' cooperatives and stores them on the phone. */
export async function findCollectiveList(): Promise<Collective[]> {
  const { resultsList } = (await qeltPromiseClient.findCollectiveEconomyList(new CollectiveEconomyReq())).toObject()
  storage.set('collectiveList', JSON.stringify(resultsList))
  return resultsList
}

/** The cooperatives that `findCollectiveList` has stored on the phone; [] if there are none. */
export function keptCollectiveList(): Collective[] {
  try {
    return JSON.parse(storage.get('collectiveList'))
  }
  catch {
    return []
  }
}

/** The id of a village's cooperative; "" if the village has none. */
export function collectiveIdOf(list: Collective[], villageCode: string) {
  return list.findLast(({ collectiveCode }) => collectiveCode === villageCode)?.collectiveId?.value ?? ''
}
