import type { SearchResultRes } from '@proto/zara'
import { SearchResultReq } from '@proto/zara'
import { ownIdCard } from './get-user-auth'

interface Register { findSearchResult: (request: SearchResultReq) => Promise<SearchResultRes> }

/** The first `pageSize` parcels of land registered to the signed-in user, and the number of all their parcels. */
export async function findOwnParcels(register: Register, pageSize: number) {
  const idCard = await ownIdCard()
  // Without an identity number don't search: the result would be other people's land.
  if (!idCard)
    return { parcels: [], count: 0 }
  const reply = await register.findSearchResult(SearchResultReq.from({ curPage: 1, pageSize, idCard }))
  const { landListList, landCount } = reply.toObject()
  return { parcels: landListList, count: landCount }
}
