import { XccsCategoryBatchReq } from '@proto/xccs'
import { XccsAppPromiseClient } from '../../clients'

/** The seller's trace batches of a category; none without a category. */
export async function findBatches(productCategoryId: string) {
  return productCategoryId ? (await XccsAppPromiseClient.findXccsCategoryBatchList(XccsCategoryBatchReq.from({ productCategoryId }))).toObject().resultsList : []
}
