import type { SearchResultRes } from '@proto/zara'
import { SearchResultReq } from '@proto/zara'
import { ownIdCard } from './get-user-auth'

interface Register { findSearchResult: (request: SearchResultReq) => Promise<SearchResultRes> }

/** The first parcels of land that are registered to the signed-in user. */
export async function findOwnParcels(register: Register, pageSize: number) {
  const idCard = await ownIdCard()
  // A search without an identity number would find other people's land.
  return idCard ? (await register.findSearchResult(SearchResultReq.from({ curPage: 1, pageSize, idCard }))).toObject().landListList : []
}
