/*
 * Loads the notice for a message id as a plain object; a failed request rejects.
 */
import { WorkMsgNoticeReq } from '@proto/message'
import { noticePromiseClient } from '../clients'

export async function findNotice(messageId: string) {
  return (await noticePromiseClient.findWorkMsgNoticeByMessageId(new WorkMsgNoticeReq().setMessageId(messageId))).toObject()
}
