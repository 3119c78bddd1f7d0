import type { AddProductInfoReq } from '@proto/xccs'
import { unlessEmpty } from '@kit/data'
import { ProductInfoQueryReq } from '@proto/xccs'
import { XccsAppPromiseClient } from '../../clients'
import { goodsOf } from '../../goods'

/** One of the market's lists (`goodsList` of the codes); without a type, a search by name. */
export function findGoods(type: string, productinfo?: Partial<AddProductInfoReq.AsObject>) {
  return XccsAppPromiseClient.getProductInfoByKeyword(ProductInfoQueryReq.from({ type, productinfo })).then(goodsOf)
}

/** Nothing for goods that are gone: orders and appraisals outlive them. */
export const findGoodsById = (productId: string) => XccsAppPromiseClient.getProductDetailInfo(ProductInfoQueryReq.from({ productId })).then(unlessEmpty)
