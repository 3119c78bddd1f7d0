import { unlessEmpty } from '@kit/replies'
import { noticePromiseClient } from '@packages/tavlo-core-app/clients'
import { WorkMsgDetailReq, WorkMsgNoticeReq } from '@proto/message'
import { UUIDValue } from '@proto/types'

export async function findNotice(messageId: string) {
  return unlessEmpty(await noticePromiseClient.findWorkMsgNoticeByMessageId(new WorkMsgNoticeReq().setMessageId(messageId)))
}

/** Who has got the notice, and who of them has confirmed it. */
export async function findReceipts(messageId: string) {
  return (await noticePromiseClient.findWorkMsgDetailList(new WorkMsgDetailReq().setMessageId(UUIDValue.of(messageId)))).toObject().resultsList
}
