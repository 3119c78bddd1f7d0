import { XccsInformReq } from '@proto/xccs'
import { XccsAppPromiseClient } from '../../clients'
import { findSent } from '../../find-sent'

/** For `find` of `createOnce`: searches the user's reports about these goods or, without a `productId`, about the seller. */
export async function findReports({ productId = '', productUserId, reason }: { productId?: string, productUserId: string, reason: string }, since: number) {
  const { resultsList } = (await XccsAppPromiseClient.findXccsInformList(XccsInformReq.from({ type: 'inform' }))).toObject()
  const rows = resultsList.filter(row => row.productId === productId).map(row => ({ ...row, createTime: row.informTime }))
  return findSent(rows, { productUserId, reason }, since).map(row => row.informId)
}
