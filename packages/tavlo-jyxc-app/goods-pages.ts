import { modelType } from '@codes/xccs'
import { ProductInfoReq } from '@proto/xccs'
import { JyxcAppPromiseClient } from './clients'

/** Loads one page of the shop's products: from a list of the home page (`type`), from a category, or from all. */
export function goodsPage(request: { curPage: number, pageSize: number, type?: string, productCategoryId?: string }) {
  return JyxcAppPromiseClient.getProductInfoByCategoryPage(ProductInfoReq.from({ ...request, modelType: modelType.shop }))
}
