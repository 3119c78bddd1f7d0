/*
 * Lets cadres send messages to the organisations of an area and follow who has read them.
 * `organsOf` derives the organisations from the area code, and both the check in `sendMessage` and
 * the names in `detailOf` depend on it. `post` fixes the receivers when a message is created, for
 * the seed messages as well as for new ones. After that only `readers` changes, when a receiver
 * opens the message.
 */
import type { MessageReq } from '@proto/nbapp'
import type { User } from '../users'
import { subsidyRole } from '@codes/nbapp'
import { nbAppService } from '@proto/nbapp/service'
import { dateText, daysAgo } from '../clock'
import { areaName, COUNTY, placeName, PROVINCE } from '../county'
import { allowIf, Failure } from '../failure'
import { picture } from '../files'
import { freshId, stableId } from '../ids'
import { serve } from '../serve'
import { table } from '../table'
import { accounts, userOf } from '../users'

const types = ['工作通知', '补贴发放', '信息核对', '其他']
/**
 * Keyed by the length of the area code. An area with a name but a code of another length would
 * make `organsOf` throw.
 */
const organNames: Record<number, string[]> = {
  2: ['财政厅', '农业农村厅'],
  4: ['财政局', '农业农村局'],
  6: ['农业农村局', '财政局'],
  9: ['农业推广站', '财政所'],
  12: ['村民委员会'],
}

/**
 * An unknown area has no organisations, so `sendMessage` refuses any message to it. The ids depend
 * on the code and the name alone and are therefore the same at each call, which lets a stored
 * `messageTo` be found again later.
 */
function organsOf(code: string) {
  return areaName(code)
    ? organNames[code.length]!.map(name => ({
        organId: stableId('organ', code, name),
        organName: areaName(code) + name,
      }))
    : []
}

interface Message extends MessageReq.AsObject {
  messageId: string
  senderId: string
  date: string
  receivers: string[]
  /**
   * The user ids of those receivers who have opened the message, each at most once.
   */
  readers: string[]
}

/** Creates a message to an organisation. The receivers are the cadres who are responsible for its area. */
function post(messageId: string, senderId: string, date: string, req: MessageReq.AsObject): Message {
  // The area must be equal: cadres of the towns below a county don't receive the county's
  // messages. The list is not worked out again, so a cadre who joins later doesn't see older
  // messages.
  const receivers = accounts.all
    .map(userOf)
    .filter(user => user.isCadre && user.area === req.messageArea)
    .map(({ userId }) => userId)
  return { messageId, ...req, senderId, date: date.slice(0, 16), receivers, readers: [] }
}

/**
 * The seed messages run from the oldest to the newest, 9, 7, 5 and 3 days old, to match the order
 * in which new ones are added. The lists below rely on this when they reverse the table.
 */
export const messages = table<Message>('subsidyMessages', () => ([
  [subsidyRole.leader, COUNTY, '关于加快耕地地力补贴发放进度的通知', '请各县于本月底前完成资金兑付，并将发放情况报省财政厅。', picture('发放进度通报')],
  [subsidyRole.leader, COUNTY, '请核对未发放农户的银行账号', '部分农户因账号有误未能到账，请逐户核对后重新推送。', ''],
  [subsidyRole.auditor, PROVINCE, '补贴面积核对情况汇报', '我县补贴面积已核对完毕，个别农户的流转面积正在复核。', ''],
  [subsidyRole.auditor, `${COUNTY}100`, '请通知农户核实补贴信息', '请通知尚未上报的农户尽快核实确权面积并上报。', ''],
] as const).map(([role, messageArea, messageTitle, messageContent, messageFile], index) => {
  // The sender is the first account with the role, so there must be at least one.
  const { userId } = accounts.all.find(({ roles }) => roles.includes(role))!
  const req = {
    messageArea,
    messageTo: organsOf(messageArea)[0]!.organId,
    messageType: types[index % 3]!,
    messageTitle,
    messageContent,
    messageFile,
  }
  return post(stableId('subsidyMessage', index), userId, dateText(daysAgo(9 - index * 2).seconds), req)
}))

/**
 * Replaces the codes and ids of a stored message by names for display. It expects an organisation
 * that `organsOf` still returns for the area; `sendMessage` checks this before it stores anything.
 */
function detailOf(message: Message) {
  return {
    ...message,
    messageArea: placeName(message.messageArea) || areaName(message.messageArea),
    messageTo: organsOf(message.messageArea).find(({ organId }) => organId === message.messageTo)!.organName,
    messageAuthor: accounts.get(message.senderId).realName,
    messageDate: message.date,
    sendDetail: `已发送${message.receivers.length}人，已读${message.readers.length}人`,
    filelistList: message.messageFile.split(',').filter(Boolean).map(fileUrl => ({ fileUrl })),
  }
}

const isSender = (user: User) => (message: Message) => message.senderId === user.userId
const isReceiver = (user: User) => (message: Message) => message.receivers.includes(user.userId)

export default serve(nbAppService, {
  findMessageTypeList: () => ({ listList: types.map(name => ({ name })) }),
  findOrganList: ({ areaCode }) => ({ listList: organsOf(areaCode) }),

  sendMessage(req, { user }) {
    allowIf(user.isCadre)
    // Ties the organisation to the area, because the request carries both and `detailOf` later
    // looks up the one in the other.
    if (!organsOf(req.messageArea).some(({ organId }) => organId === req.messageTo))
      throw new Failure(3, '接收对象不在接收范围内')
    if (!types.includes(req.messageType) || !req.messageTitle.trim() || !req.messageContent.trim())
      throw new Failure(3, '请填写完整的消息')
    messages.add(post(freshId(), user.userId, dateText(), req))
    return { success: true }
  },

  getSendedMessage: (_, { user }) => ({
    listList: messages.all
      .filter(isSender(user))
      .reverse()
      .map(message => ({ ...message, sendCount: message.receivers.length, readCount: message.readers.length })),
  }),

  getAcceptMessage(_, { user }) {
    // `filter` makes a new array, so `reverse` puts the newest message first without turning the
    // table itself around.
    const listList = messages.all
      .filter(isReceiver(user))
      .reverse()
      .map(message => ({ ...message, read: message.readers.includes(user.userId) }))
    return { listList, unreadCount: listList.filter(({ read }) => !read).length }
  },

  getSendedMesDetail({ messageId }, { user }) {
    const message = messages.get(messageId)
    // Knowing a message's id is not enough: the sender alone gets this view, and
    // `getAcceptMesDetail` is for the receivers.
    allowIf(isSender(user)(message))
    return detailOf(message)
  },

  getAcceptMesDetail({ messageId }, { user }) {
    const message = messages.get(messageId)
    allowIf(isReceiver(user)(message))
    // The set keeps a second visit from counting twice. It comes before `detailOf` so that the
    // number of readers in the reply includes this one.
    message.readers = [...new Set([...message.readers, user.userId])]
    return detailOf(message)
  },
})
