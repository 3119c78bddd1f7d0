import { goodsList, modelType, saleState } from '@codes/xccs'
import { ProductInfoQueryReq, ProductInfoReq } from '@proto/xccs'
import { JyxcAppPromiseClient } from './clients'

/** One page of the shop's goods: of a home list (`type`), of a category, or of all. */
export function goodsPage(request: { curPage: number, pageSize: number, type?: string, productCategoryId?: string }) {
  return JyxcAppPromiseClient.getProductInfoByCategoryPage(ProductInfoReq.from({ ...request, modelType: modelType.shop }))
}

/** The id of the seller's goods on sale with this picture, which no others have: each form uploads its own. */
export async function findReleased({ coverPicture }: { coverPicture: string }) {
  const request = ProductInfoQueryReq.from({ type: goodsList.ownReleases, modelType: modelType.shop, productinfo: { sellStatus: saleState.onSale } })
  return (await JyxcAppPromiseClient.getProductInfoByKeyword(request)).toObject().productInfoResList.find(goods => goods.coverPicture === coverPicture)?.productId
}
