import { XccsProductSourceReq } from '@proto/xccs'
import { XccsAppPromiseClient } from '../../clients'

/** Loads the trace records (溯源记录) of a batch. Each describes a production step, such as sowing. Returns [] without a batch. */
export async function findTraces(categoryBatchId: string) {
  return categoryBatchId ? (await XccsAppPromiseClient.findXccsProductSourceList(XccsProductSourceReq.from({ categoryBatchId }))).toObject().resultsList : []
}

/** Finds the id of the trace record that a stored product links to. The product contains only the record's step (`traceType`), but an update without the id would remove the link. Returns "" if several records have that step. */
export async function traceIdOf({ categoryBatchId, traceType }: { categoryBatchId: string, traceType: string }) {
  const [trace, ...others] = (await findTraces(categoryBatchId)).filter(one => one.traceType === traceType)
  return trace && !others.length ? trace.productSourceId : ''
}
