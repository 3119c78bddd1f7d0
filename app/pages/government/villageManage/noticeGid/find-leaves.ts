import { noticePromiseClient } from '@packages/tavlo-core-app/clients'
import { WorkMsgLeaveReq } from '@proto/message'
import { UUIDValue } from '@proto/types'

/** The requests to be excused from the meeting or activity of a notice. With `status`, only those with that status. */
export async function findLeaves(messageId: string, status = 0) {
  // Without an id, the service would return the requests for all notices.
  if (!messageId)
    return []
  const reply = await noticePromiseClient.findWorkMsgLeavePage(
    WorkMsgLeaveReq.from({ messageId: UUIDValue.of(messageId), status }),
  )
  return reply.toObject().resultsList
}
