/*
 * Loads shops through the shared client, and splits the shelf names of one.
 */
import type { XccsStoreDto } from '@proto/xccs'
import { XccsStoreReq } from '@proto/xccs'
import { JyxcAppPromiseClient } from './clients'

export type Store = XccsStoreDto.AsObject

export async function findOwnStores() {
  return (await JyxcAppPromiseClient.findXccsStoreList(new XccsStoreReq())).toObject().resultsList
}

/**
 * Splitting "" gives [""], which the filter empties.
 */
export const shelvesOf = (store?: Store) => store?.goodAreaName.split(',').filter(Boolean) ?? []
