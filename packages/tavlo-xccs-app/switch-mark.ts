import type { XccsPromiseClient } from '@proto/xccs/client'
import type { Goods } from './goods'
import { replyOf } from '@kit/data'
import { ProductInfoQueryReq, XccsUserProductHistory, XccsUserProductHistoryDto } from '@proto/xccs'
import { hasCode } from './goods'

/** The same request sets the user's mark on goods and takes it off: after a lost reply they tell what it has done. */
export function switchMark(client: XccsPromiseClient, { productId, recommend }: Pick<Goods, 'productId' | 'recommend'>, type: string) {
  return replyOf(client.updateXccsUserProductHistory(XccsUserProductHistory.from({ productId, type })), async () => {
    const now = (await client.getProductDetailInfo(ProductInfoQueryReq.from({ productId }))).getRecommend()
    const isOn = hasCode(now, type)
    return isOn === hasCode(recommend, type) ? undefined : XccsUserProductHistoryDto.from({ code: '200', actionType: isOn ? type : '' })
  })
}
