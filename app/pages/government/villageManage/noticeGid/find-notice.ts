import type { WorkMsgNotice, WorkMsgNoticeDto } from '@proto/message'
import { unlessEmpty } from '@kit/data'
import { isSame } from '@kit/records'
import { noticePromiseClient, zaraPromiseClient } from '@packages/tavlo-core-app/clients'
import { WorkMsgDetailReq, WorkMsgNoticeReq } from '@proto/message'
import { UUIDValue } from '@proto/types'
import { CountryPersonsGroupsReq } from '@proto/zara'

export async function findNotice(messageId: string) {
  return unlessEmpty(await noticePromiseClient.findWorkMsgNoticeByMessageId(new WorkMsgNoticeReq().setMessageId(messageId)))
}

/** Who has got the notice, and who of them has confirmed it. */
export async function findReceipts(messageId: string) {
  return (await noticePromiseClient.findWorkMsgDetailList(new WorkMsgDetailReq().setMessageId(UUIDValue.of(messageId)))).toObject().resultsList
}

/** As the service keeps them, which may have trimmed them. */
function wordsOf({ messageTitle, messageComment, activeType, activeDate, acticeAddress, confirmType }: WorkMsgNotice.AsObject | WorkMsgNoticeDto.AsObject) {
  return [messageTitle, messageComment, activeType, activeDate?.seconds, acticeAddress, confirmType].map(word => String(word ?? '').trim())
}

/** The id of a notice that the user has sent since then, with the same words to the same people. */
export async function findSent(notice: WorkMsgNotice.AsObject, since: number) {
  const request = WorkMsgNoticeReq.from({ curPage: 1, pageSize: 20, messageTitle: notice.messageTitle.trim() })
  const { resultsList } = (await noticePromiseClient.findWorkMsgNoticePage(request)).toObject()
  const found = resultsList.filter(sent => (sent.createDate?.seconds ?? 0) >= since && isSame(wordsOf(sent), wordsOf(notice)))
  if (!found.length)
    return undefined
  const members = await Promise.all(notice.groupsList.map(async groupId =>
    (await zaraPromiseClient.findCountryPersonsGroupsList(CountryPersonsGroupsReq.from({ groupId }))).toObject().resultsList))
  const people = new Set([...notice.usersList.map(({ value }) => value), ...members.flat().map(({ userId }) => userId)].filter(Boolean))
  for (const { messageId } of found) {
    const receipts = await findReceipts(messageId!.value)
    if (receipts.length === people.size && receipts.every(({ userId }) => people.has(userId)))
      return messageId!.value
  }
}
