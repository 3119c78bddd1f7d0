import type { XccsPromiseClient } from '@proto/xccs/client'
import type { Goods } from './goods'
import { findIfLost } from '@kit/data'
import { ProductInfoQueryReq, XccsUserProductHistory, XccsUserProductHistoryDto } from '@proto/xccs'
import { hasCode } from './goods'

/**
 * Sets or removes a mark of the user on a product, such as "collected". The same request does both. If the product already
 * has the wanted state, for example after a lost reply, nothing is sent: the request would switch the mark back.
 */
export async function switchMark(client: XccsPromiseClient, { productId, recommend }: Pick<Goods, 'productId' | 'recommend'>, type: string, isWanted = !hasCode(recommend, type)) {
  const replyIfWanted = (codes: string) => hasCode(codes, type) === isWanted ? XccsUserProductHistoryDto.from({ code: '200', actionType: isWanted ? type : '' }) : undefined
  return replyIfWanted(recommend) ?? findIfLost(client.updateXccsUserProductHistory(XccsUserProductHistory.from({ productId, type })), async () =>
    replyIfWanted((await client.getProductDetailInfo(ProductInfoQueryReq.from({ productId }))).getRecommend()))
}
