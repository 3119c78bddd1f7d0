import { isOutage } from '@packages/tavlo-oauth-app/msg-status'
import { XccsProductSourceReq } from '@proto/xccs'
import { XccsAppPromiseClient } from '../../clients'

/** Loads the trace records (溯源记录) of a batch. Each describes a step, such as sowing. Returns [] without a batch. */
export async function findTraces(categoryBatchId: string) {
  if (!categoryBatchId)
    return []
  const reply = await XccsAppPromiseClient.findXccsProductSourceList(XccsProductSourceReq.from({ categoryBatchId }))
  return reply.toObject().resultsList
}

/**
 * Finds the id of the trace record that a stored product links to. The product contains only the record's step
 * (`traceType`), but an update without the id would remove the link. Returns "" if several records have that step, or
 * if the service refuses to show them: the seller can still edit the product.
 */
export async function traceIdOf({ categoryBatchId, traceType }: { categoryBatchId: string, traceType: string }) {
  const traces = await findTraces(categoryBatchId).catch((failure) => {
    if (isOutage(failure))
      throw failure
    return []
  })
  const [trace, ...others] = traces.filter(one => one.traceType === traceType)
  return trace && !others.length ? trace.productSourceId : ''
}
