import { XccsProductSourceReq } from '@proto/xccs'
import { XccsAppPromiseClient } from '../../clients'

/** The step records of a batch; none without a batch. */
export async function findTraces(categoryBatchId: string) {
  return categoryBatchId ? (await XccsAppPromiseClient.findXccsProductSourceList(XccsProductSourceReq.from({ categoryBatchId }))).toObject().resultsList : []
}

/** Stored goods name the step of their record, not the record: without its id an edit would take it from them. */
export async function traceIdOf({ categoryBatchId, traceType }: { categoryBatchId: string, traceType: string }) {
  const [trace, ...others] = (await findTraces(categoryBatchId)).filter(one => one.traceType === traceType)
  return trace && !others.length ? trace.productSourceId : ''
}
