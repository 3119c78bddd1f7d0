import { modelType } from '@codes/xccs'
import { ProductInfoReq } from '@proto/xccs'
import { JyxcAppPromiseClient } from './clients'

/** Loads a page of products: those in a list on the home page (`type`), those in a category or, without either, all. */
export function goodsPage(request: { curPage: number, pageSize: number, type?: string, productCategoryId?: string }) {
  return JyxcAppPromiseClient.getProductInfoByCategoryPage(
    ProductInfoReq.from({ ...request, modelType: modelType.shop }),
  )
}
