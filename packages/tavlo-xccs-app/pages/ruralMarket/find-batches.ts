import { XccsCategoryBatchReq } from '@proto/xccs'
import { XccsAppPromiseClient } from '../../clients'

/** Loads the seller's batches (批次) of a product category. Returns [] without a category. */
export async function findBatches(productCategoryId: string) {
  if (!productCategoryId)
    return []
  const reply = await XccsAppPromiseClient.findXccsCategoryBatchList(XccsCategoryBatchReq.from({ productCategoryId }))
  return reply.toObject().resultsList
}
