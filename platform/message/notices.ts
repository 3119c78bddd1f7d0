import type { User } from '../users'
import { WorkMsgNoticeDto } from '@proto/message/notice'
import { WorkMsgDetailDto } from '@proto/message/notice-receipt'
import { messageService } from '@proto/message/service'
import { at, now } from '../clock'
import { denied, Failure, validIf } from '../failure'
import { concealed } from '../privacy'
import { serve } from '../serve'
import { table } from '../table'
import { accounts } from '../users'
import { nameIn } from '../zara/dictionary'
import { groups, membersOf } from '../zara/person-groups'
import { audienceOf, pastNotices } from './past-notices'

type Notice = WorkMsgNoticeDto.AsObject & {
  /** The code of the sender's village, town or county. */
  area: string
}

export const notices = table<WorkMsgNoticeDto, { area: string }>('notices', WorkMsgNoticeDto, pastNotices)

/** One record for each recipient of a notice: whether they have read and confirmed it. */
export const receipts = table('notice-receipts', WorkMsgDetailDto, () => pastNotices().flatMap((notice) => {
  const isOver = notice.activeDate!.seconds < now()
  return audienceOf(notice).map(({ userId, realName, mobilePhone }, index) => ({
    messageId: notice.messageId,
    userId,
    realName,
    mobilePhone,
    readStatus: isOver,
    confirm: isOver && index % 5 !== 4,
  }))
}))

export const isSender = (notice: Notice, user: User) => notice.createUserId?.value === user.userId

/** Stores a notice with a receipt for each recipient. `userIds` may contain the same user twice. */
function send(notice: Partial<Notice>, sender: User, userIds: string[]) {
  const stored = notices.add({
    ...notice,
    area: sender.area,
    activeDate: notice.activeDate ?? at(),
    // Recipients see `messageArea` as the meeting's location, but the form sends the location only as `acticeAddress`.
    messageArea: notice.acticeAddress,
    activeName: nameIn(notice.messageType ?? '', notice.activeType ?? ''),
    messageName: nameIn('message_type', notice.messageType ?? ''),
    createUserId: { value: sender.userId },
    createRealName: sender.realName,
  })
  for (const userId of new Set(userIds)) {
    const { realName, mobilePhone } = accounts.get(userId)
    receipts.add({ messageId: stored.messageId, userId, realName, mobilePhone })
  }
  return stored
}

function withCounts(notice: Notice) {
  const { all } = receipts.where({ messageId: notice.messageId })
  return {
    ...notice,
    total: all.length,
    read: all.filter(receipt => receipt.readStatus).length,
    confirm: all.filter(receipt => receipt.confirm).length,
  }
}

/** A notice as a recipient sees it. `status` is true if they have read it. */
function withReceipt(notice: Notice, { readStatus, detailId, collect }: WorkMsgDetailDto.AsObject) {
  return { ...notice, status: readStatus, readStatus, detailId, collect }
}

/**
 * Returns the ids of all users who are addressed directly or as members of a group. Refuses the call if one is outside
 * the sender's area.
 */
function recipientsOf(
  { groupsList, usersList }: { groupsList: { value: string }[], usersList: { value: string }[] },
  sender: User,
) {
  const members = groupsList.flatMap((id) => {
    const group = groups.get(id)
    sender.within(group.area)
    return membersOf(group).map(member => member.userId).filter(Boolean)
  })
  const single = usersList.map(({ value }) => {
    sender.within(accounts.get(value).areaCode)
    return value
  })
  return [...members, ...single]
}

function ownReceipt(detailId: { value: string } | undefined, user: User) {
  const receipt = receipts.get(detailId)
  if (receipt.userId !== user.userId)
    throw denied()
  return receipt
}

export default serve(messageService, {
  addWorkMsgNotice({ groupsList, usersList, ...notice }, { user }) {
    user.need('qelt:message:add')
    if (!notice.messageTitle.trim() || !notice.messageComment.trim())
      throw new Failure(3, '请填写标题和内容')
    const recipients = recipientsOf({ groupsList, usersList }, user)
    if (!recipients.length)
      throw new Failure(3, '收件人中没有已认证的用户')
    return send({ ...notice, messageId: undefined }, user, recipients)
  },

  findWorkMsgNoticePage(req, { user }) {
    const page = notices.where(notice => isSender(notice, user)).page(req, {
      messageTitle: 'contains',
      activeType: 'equal',
      isFinish: ({ activeDate }, wanted) => wanted === '0' || (wanted === '2') === (activeDate!.seconds < now()),
    }, '-modifyDate')
    return { ...page, resultsList: page.resultsList.map(withCounts) }
  },

  findWorkMsgNoticeReceivePage(req, { user }) {
    const own = new Map(receipts.where({ userId: user.userId }).all.map(receipt => [receipt.messageId!.value, receipt]))
    const receiptOf = (notice: Notice) => own.get(notice.messageId!.value)
    const page = notices.where(notice => !!receiptOf(notice)).page(req, {
      messageTitle: 'contains',
      activeType: 'equal',
      collect: (notice, wanted) => receiptOf(notice)!.collect === wanted,
    }, '-modifyDate')
    return { ...page, resultsList: page.resultsList.map(notice => withReceipt(notice, receiptOf(notice)!)) }
  },

  findWorkMsgNoticeByMessageId({ messageId }, { user }) {
    const notice = notices.get(messageId)
    const [receipt] = receipts.where({ messageId: notice.messageId, userId: user.userId }).all
    if (!receipt && !isSender(notice, user))
      throw denied()
    return receipt ? withReceipt(withCounts(notice), receipt) : withCounts(notice)
  },

  findWorkMsgDetailList({ messageId }, { user }) {
    const all = receipts.where({ messageId })
    if (!isSender(notices.get(messageId), user))
      return { resultsList: all.where({ userId: user.userId }).all }
    // Hide the recipients' phone numbers if the sender is a villager. Villagers can send notices, because a reply is
    // stored as a notice.
    return { resultsList: user.isCadre ? all.all : all.all.map(concealed) }
  },

  updateWorkMsgDetail({ detailId, messageId, readStatus, collect, confirm }, { user }) {
    validIf(messageId?.value === ownReceipt(detailId, user).messageId?.value)
    return receipts.save({ detailId, readStatus, collect, confirm })
  },
  updateWorkMsgDetailReadStatusById({ detailId }, { user }) {
    ownReceipt(detailId, user)
    return receipts.save({ detailId, readStatus: true })
  },

  /** Stores a reply as a new notice to the sender of the original one. */
  addWorkMsgAnswer({ messageId, answerComment }, { user }) {
    const notice = notices.get(messageId)
    if (!receipts.where({ messageId, userId: user.userId }).all.length)
      throw denied()
    if (!answerComment.trim())
      throw new Failure(3, '请输入回复内容')
    const sender = notice.createUserId!
    send(
      {
        messageType: 'notice_type',
        messageTitle: `回复：${notice.messageTitle}`,
        messageComment: answerComment,
        confirmType: '1',
      },
      user,
      [sender.value],
    )
    return { messageId, answerComment, fromUserId: { value: user.userId }, toUserId: sender }
  },
})
