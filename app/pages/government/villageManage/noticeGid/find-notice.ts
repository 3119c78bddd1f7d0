import type { WorkMsgNotice } from '@proto/message'
import { createOnce, holdsSent, unlessEmpty } from '@kit/data'
import { noticePromiseClient, zaraPromiseClient } from '@packages/tavlo-core-app/clients'
import { WorkMsgDetailReq, WorkMsgNoticeDto, WorkMsgNoticeReq } from '@proto/message'
import { UUIDValue } from '@proto/types'
import { CountryPersonsGroupsReq } from '@proto/zara'

export async function findNotice(messageId: string) {
  const request = WorkMsgNoticeReq.from({ messageId })
  return unlessEmpty(await noticePromiseClient.findWorkMsgNoticeByMessageId(request))
}

/** The receipts of a notice. There is one for each recipient, and it says whether they have confirmed the notice. */
export async function findReceipts(messageId: string) {
  const reply = await noticePromiseClient.findWorkMsgDetailList(
    WorkMsgDetailReq.from({ messageId: UUIDValue.of(messageId) }),
  )
  return reply.toObject().resultsList
}

/** The ids of the notices that the user sent after `since` with the same content and recipients as the given one. */
async function findSent({ groupsList, usersList, activeDate, ...notice }: WorkMsgNotice.AsObject, since: number) {
  const { messageType, messageTitle, messageComment, activeType, acticeAddress, confirmType } = notice
  const request = WorkMsgNoticeReq.from({ curPage: 1, pageSize: 20, messageTitle: messageTitle.trim() })
  const { resultsList } = (await noticePromiseClient.findWorkMsgNoticePage(request)).toObject()
  const found = resultsList
    .filter(holdsSent({ messageType, messageTitle, messageComment, activeType, acticeAddress, confirmType }, since))
    .filter(sent => sent.activeDate?.seconds === activeDate?.seconds)
  if (!found.length)
    return []
  const members = await Promise.all(groupsList.map(async (groupId) => {
    const reply = await zaraPromiseClient.findCountryPersonsGroupsList(CountryPersonsGroupsReq.from({ groupId }))
    return reply.toObject().resultsList
  }))
  const people = new Set(
    [...usersList.map(({ value }) => value), ...members.flat().map(({ userId }) => userId)].filter(Boolean),
  )
  const ids = await Promise.all(found.map(async ({ messageId }) => {
    const receipts = await findReceipts(messageId!.value)
    return receipts.length === people.size && receipts.every(({ userId }) => people.has(userId))
      ? messageId!.value
      : ''
  }))
  return ids.filter(Boolean)
}

/**
 * Sends a notice only once: if the user enters it again after a lost reply, even in a newly opened form, the app first
 * checks whether it was already sent.
 */
export const sendOnce = createOnce(findSent, () => new WorkMsgNoticeDto(), { isFinal: true })
