import { XccsProductSourceReq } from '@proto/xccs'
import { XccsAppPromiseClient } from '../../clients'

/** The step records of a batch; none without a batch. */
export async function findTraces(categoryBatchId: string) {
  return categoryBatchId ? (await XccsAppPromiseClient.findXccsProductSourceList(XccsProductSourceReq.from({ categoryBatchId }))).toObject().resultsList : []
}
