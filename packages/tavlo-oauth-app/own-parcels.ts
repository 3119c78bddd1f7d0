import type { SearchResultRes } from '@proto/zara'
import { SearchResultReq } from '@proto/zara'
import { ownIdCard } from './get-user-auth'

interface Register { findSearchResult: (request: SearchResultReq) => Promise<SearchResultRes> }

/** Up to `pageSize` parcels of land that are registered to the signed-in user. */
export async function findOwnParcels(register: Register, pageSize: number) {
  const idCard = await ownIdCard()
  // Without an identity number don't search: the result would be other people's land.
  return idCard ? (await register.findSearchResult(SearchResultReq.from({ curPage: 1, pageSize, idCard }))).toObject().landListList : []
}
