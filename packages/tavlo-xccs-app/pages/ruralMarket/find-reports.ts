import { XccsInformReq } from '@proto/xccs'
import { XccsAppPromiseClient } from '../../clients'
import { findSent } from '../../find-sent'

/**
 * Used after a lost reply, to find the user's report if the service has stored it. Without a `productId`, this is a
 * report about the seller, not about goods.
 */
export async function findReports(
  { productId = '', productUserId, reason }: { productId?: string, productUserId: string, reason: string },
  since: number,
) {
  const reply = await XccsAppPromiseClient.findXccsInformList(XccsInformReq.from({ type: 'inform' }))
  const { resultsList } = reply.toObject()
  const rows = resultsList
    .filter(row => row.productId === productId)
    .map(row => ({ ...row, createTime: row.informTime }))
  return findSent(rows, { productUserId, reason }, since).map(row => row.informId)
}
