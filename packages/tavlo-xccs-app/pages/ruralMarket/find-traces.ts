import { XccsProductSourceReq } from '@proto/xccs'
import { XccsAppPromiseClient } from '../../clients'

/** Loads the records of a batch, one for each production step such as sowing; [] without a batch. */
export async function findTraces(categoryBatchId: string) {
  return categoryBatchId ? (await XccsAppPromiseClient.findXccsProductSourceList(XccsProductSourceReq.from({ categoryBatchId }))).toObject().resultsList : []
}

/** Finds the id of the trace record that a stored product links to. The product contains only the record's step (`traceType`), but an update without the id would remove the link. */
export async function traceIdOf({ categoryBatchId, traceType }: { categoryBatchId: string, traceType: string }) {
  const [trace, ...others] = (await findTraces(categoryBatchId)).filter(one => one.traceType === traceType)
  return trace && !others.length ? trace.productSourceId : ''
}
