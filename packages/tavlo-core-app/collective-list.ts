import { storage } from '@kit/storage'
import { CollectiveEconomyReq } from '@proto/collective'
import { qeltPromiseClient } from './clients'

interface Collective { collectiveCode: string, collectiveId?: { value: string } }

/** The villages' cooperatives, fetched anew and kept on the phone. */
export async function findCollectiveList(): Promise<Collective[]> {
  const { resultsList } = (await qeltPromiseClient.findCollectiveEconomyList(new CollectiveEconomyReq())).toObject()
  storage.set('collectiveList', JSON.stringify(resultsList))
  return resultsList
}

/** As the home screen has kept them; empty while its call is under way or has failed. */
export function keptCollectiveList(): Collective[] {
  try {
    return JSON.parse(storage.get('collectiveList'))
  }
  catch {
    return []
  }
}

/** Empty for a village without a cooperative. */
export function collectiveIdOf(list: Collective[], villageCode: string) {
  return list.findLast(({ collectiveCode }) => collectiveCode === villageCode)?.collectiveId?.value ?? ''
}
