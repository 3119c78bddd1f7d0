import type { XccsPromiseClient } from '@proto/xccs/client'
import type { Goods } from './goods'
import { findIfLost } from '@kit/data'
import { ProductInfoQueryReq, XccsUserProductHistory, XccsUserProductHistoryDto } from '@proto/xccs'
import { hasCode } from './goods'

/**
 * Sets or removes a mark of the user on a product, such as "collected". The same request does both. After a lost reply, a reload may
 * have shown that the mark already is as wanted: then nothing is sent, because the request would switch it back.
 */
export async function switchMark(client: XccsPromiseClient, { productId, recommend }: Pick<Goods, 'productId' | 'recommend'>, type: string, isWanted = !hasCode(recommend, type)) {
  const replyIfWanted = (codes: string) => hasCode(codes, type) === isWanted ? XccsUserProductHistoryDto.from({ code: '200', actionType: isWanted ? type : '' }) : undefined
  return replyIfWanted(recommend) ?? findIfLost(client.updateXccsUserProductHistory(XccsUserProductHistory.from({ productId, type })), async () =>
    replyIfWanted((await client.getProductDetailInfo(ProductInfoQueryReq.from({ productId }))).getRecommend()))
}
