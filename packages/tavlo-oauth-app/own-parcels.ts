import type { SearchResultRes } from '@proto/zara'
import { SearchResultReq } from '@proto/zara'
import { ownIdCard } from './get-user-auth'

interface Register { findSearchResult: (request: SearchResultReq) => Promise<SearchResultRes> }

/** The first parcels that are registered to the signed-in user. */
export async function findOwnParcels(register: Register, pageSize: number) {
  const idCard = await ownIdCard()
  // A search without a number would find the land of others.
  return idCard ? (await register.findSearchResult(SearchResultReq.from({ curPage: 1, pageSize, idCard }))).toObject().landListList : []
}
