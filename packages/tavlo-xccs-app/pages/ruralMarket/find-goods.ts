import type { AddProductInfoReq } from '@proto/xccs'
import { unlessEmpty } from '@kit/data'
import { ProductInfoQueryReq } from '@proto/xccs'
import { XccsAppPromiseClient } from '../../clients'
import { goodsOf } from '../../goods'

/**
 * Loads one of the market's lists of goods, such as the user's favourites. `type` is its code, from `goodsList` in
 * `@codes/xccs`. With the type "", searches for goods by the name in `productinfo`.
 */
export function findGoods(type: string, productinfo?: Partial<AddProductInfoReq.AsObject>) {
  return XccsAppPromiseClient.getProductInfoByKeyword(ProductInfoQueryReq.from({ type, productinfo })).then(goodsOf)
}

/** Returns undefined for deleted goods. Orders and appraisals may still link to them. */
export function findGoodsById(productId: string) {
  return XccsAppPromiseClient.getProductDetailInfo(ProductInfoQueryReq.from({ productId })).then(unlessEmpty)
}
