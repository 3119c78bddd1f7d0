import { modelType } from '@codes/xccs'
import { ProductInfoReq } from '@proto/xccs'
import { JyxcAppPromiseClient } from './clients'

/** One page of the shop's goods: of a home list (`type`), of a category, or of all. */
export function goodsPage(request: { curPage: number, pageSize: number, type?: string, productCategoryId?: string }) {
  return JyxcAppPromiseClient.getProductInfoByCategoryPage(ProductInfoReq.from({ ...request, modelType: modelType.shop }))
}
