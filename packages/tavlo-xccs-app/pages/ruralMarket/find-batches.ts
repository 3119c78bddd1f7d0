import { XccsCategoryBatchReq } from '@proto/xccs'
import { XccsAppPromiseClient } from '../../clients'

/** Loads the seller's trace batches of a product category; [] without a category. */
export async function findBatches(productCategoryId: string) {
  return productCategoryId ? (await XccsAppPromiseClient.findXccsCategoryBatchList(XccsCategoryBatchReq.from({ productCategoryId }))).toObject().resultsList : []
}
