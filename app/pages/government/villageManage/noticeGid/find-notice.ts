import { noticePromiseClient } from '@packages/tavlo-core-app/clients'
import { WorkMsgNoticeReq } from '@proto/message'

export async function findNotice(messageId: string) {
  return (await noticePromiseClient.findWorkMsgNoticeByMessageId(new WorkMsgNoticeReq().setMessageId(messageId))).toObject()
}
