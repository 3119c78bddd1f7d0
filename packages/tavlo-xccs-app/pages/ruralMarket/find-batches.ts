import { XccsCategoryBatchReq } from '@proto/xccs'
import { XccsAppPromiseClient } from '../../clients'

/** Loads the seller's batches (批次) of a product category. Returns [] without a category. */
export async function findBatches(productCategoryId: string) {
  return productCategoryId
    ? (
        await XccsAppPromiseClient.findXccsCategoryBatchList(XccsCategoryBatchReq.from({ productCategoryId }))
      ).toObject().resultsList
    : []
}
