import type { XccsPromiseClient } from '@proto/xccs/client'
import type { Goods } from './goods'
import { findIfLost } from '@kit/data'
import { ProductInfoQueryReq, XccsUserProductHistory, XccsUserProductHistoryDto } from '@proto/xccs'
import { hasCode } from './goods'

/**
 * Marks a product as a favourite of the user (收藏) or as recommended by the user (推荐), or removes the mark. `type` is
 * the code of the mark. The request toggles the mark, so nothing is sent if the product already has the wanted state.
 */
export async function switchMark(
  client: XccsPromiseClient,
  { productId, recommend }: Pick<Goods, 'productId' | 'recommend'>,
  type: string,
  isWanted = !hasCode(recommend, type),
) {
  const replyIfWanted = (codes: string) =>
    hasCode(codes, type) === isWanted
      ? XccsUserProductHistoryDto.from({ code: '200', actionType: isWanted ? type : '' })
      : undefined
  const reply = replyIfWanted(recommend)
  if (reply)
    return reply
  return findIfLost(client.updateXccsUserProductHistory(XccsUserProductHistory.from({ productId, type })), async () => {
    const goods = await client.getProductDetailInfo(ProductInfoQueryReq.from({ productId }))
    return replyIfWanted(goods.getRecommend())
  })
}
