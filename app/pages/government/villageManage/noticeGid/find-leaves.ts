import { noticePromiseClient } from '@packages/tavlo-core-app/clients'
import { WorkMsgLeaveReq } from '@proto/message'
import { UUIDValue } from '@proto/types'

/** The requests for leave from what a notice calls to; with a status only those that have it. */
export async function findLeaves(messageId: string, status = 0) {
  return (await noticePromiseClient.findWorkMsgLeavePage(new WorkMsgLeaveReq().setMessageId(UUIDValue.of(messageId)).setStatus(status))).toObject().resultsList
}
