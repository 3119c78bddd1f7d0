import type { XccsPromiseClient } from '@proto/xccs/client'
import type { Goods } from './goods'
import { findIfLost } from '@kit/data'
import { ProductInfoQueryReq, XccsUserProductHistory, XccsUserProductHistoryDto } from '@proto/xccs'
import { hasCode } from './goods'

/**
 * The same request sets the user's mark on goods and takes it off. `isWanted` is what he wishes by what he saw at his tap: goods
 * that have been loaded again after a lost reply may be marked so already.
 */
export async function switchMark(client: XccsPromiseClient, { productId, recommend }: Pick<Goods, 'productId' | 'recommend'>, type: string, isWanted = !hasCode(recommend, type)) {
  const asWanted = (codes: string) => hasCode(codes, type) === isWanted ? XccsUserProductHistoryDto.from({ code: '200', actionType: isWanted ? type : '' }) : undefined
  return asWanted(recommend) ?? findIfLost(client.updateXccsUserProductHistory(XccsUserProductHistory.from({ productId, type })), async () =>
    asWanted((await client.getProductDetailInfo(ProductInfoQueryReq.from({ productId }))).getRecommend()))
}
