/*
 * Checks who may send, see, answer and confirm notices, and how requests for leave are decided.
 * Most tests begin with `sendOne`, in which `test3`, the village head, writes to `test4`, and then
 * make calls as one of the two or as an outsider. Refusals are told apart by their code: 7 for a
 * user without the right, 3 for unacceptable input, and 9 for a request that has already been
 * dealt with.
 */
import { MessagePromiseClient, WorkMeetBaseReq, WorkMsgAnswer, WorkMsgDetail, WorkMsgDetailReq, WorkMsgLeave, WorkMsgLeaveReq, WorkMsgNotice, WorkMsgNoticeReq } from '@proto/message'
import { Timestamp, UUIDValue } from '@proto/types'
import { afterAll, beforeEach, expect, it } from 'vitest'
import { startPlatform } from '../testing'
import { accounts } from '../users'
import { groups, membersOf } from '../zara/person-groups'

const { platform, as, close } = await startPlatform()
const by = (name: string) => as(name, MessagePromiseClient)
const idOf = (name: string) => accounts.all.find(account => account.userName === name)!.userId

beforeEach(platform.reset)
afterAll(close)

/**
 * Builds a notice that is valid except for its recipients, which the caller chooses. The meeting
 * is 1e8 ms, about 28 hours, ahead, so it has not started yet.
 */
function draft(...users: string[]) {
  return new WorkMsgNotice()
    .setMessageType('meet_type')
    .setActiveType('101')
    .setMessageTitle('换届会议')
    .setMessageComment('请按时参加')
    .setActiveDate(Timestamp.of(Date.now() + 1e8))
    .setActiceAddress('村委会')
    .setUsersList(users.map(UUIDValue.of))
}

/** Sends a notice from the village head to one villager. Returns it as the villager receives it. */
async function sendOne() {
  await by('test3').addWorkMsgNotice(draft(idOf('test4')))
  // Pages are sorted by latest change, so the first row is the notice just sent, ahead of the seed
  // data. The comparison of ids below confirms that both users got the same one.
  const [sent] = (await by('test3').findWorkMsgNoticePage(new WorkMsgNoticeReq())).toObject().resultsList
  const [received] = (await by('test4').findWorkMsgNoticeReceivePage(new WorkMsgNoticeReq())).toObject().resultsList
  expect(received!.messageId).toEqual(sent!.messageId)
  return received!
}

it('sends a notice only once to a recipient who is chosen directly and as a member of a group', async () => {
  // The group must lie in the sender's own village, or the call would be refused.
  const group = groups.all.find(({ area }) => area === '990121100201')!
  const members = membersOf(group).map(member => member.userId)
  // The first member is addressed twice, directly and through the group.
  await by('test3').addWorkMsgNotice(draft(members[0]!, idOf('test4')).addGroups(UUIDValue.of(group.groupId!.value)))
  const [notice] = (await by('test3').findWorkMsgNoticePage(new WorkMsgNoticeReq())).toObject().resultsList
  // The expected total comes from a set too, because `test4` may also belong to the group.
  // `messageArea` repeats the address in the draft, and `activeName` is looked up from the code
  // '101'.
  expect(notice).toMatchObject({ messageArea: '村委会', activeName: '支部党员大会', total: new Set([...members, idOf('test4')]).size, read: 0, confirm: 0 })
})

it('refuses notices without permission, without recipients, or to people in another village', async () => {
  await expect(by('test4').addWorkMsgNotice(draft(idOf('test3')))).rejects.toMatchObject({ code: 7 })
  await expect(by('test3').addWorkMsgNotice(draft())).rejects.toMatchObject({ code: 3 })
  // A resident of the neighbouring village, whose code differs only in the last digit.
  const stranger = accounts.all.find(({ areaCode }) => areaCode === '990121100202')!.userId
  await expect(by('test3').addWorkMsgNotice(draft(stranger))).rejects.toMatchObject({ code: 7 })
})

it('lets only the recipient confirm a notice, mark it as read or save it as a favourite', async () => {
  const { messageId, detailId, status } = await sendOne()
  // For a recipient, `status` says whether the notice has been read.
  expect(status).toBe(false)
  const receipt = () => WorkMsgDetail.from({ messageId, detailId })
  // Even the sender of the notice may not confirm it on behalf of the recipient.
  await expect(by('test3').updateWorkMsgDetail(receipt().setConfirm(true))).rejects.toMatchObject({ code: 7 })
  await by('test4').updateWorkMsgDetail(receipt().setConfirm(true).setCollect('1'))
  // This call sets only `readStatus`. The confirmation and the favourite from the call before must
  // survive it.
  const read = await by('test4').updateWorkMsgDetail(receipt().setReadStatus(true))
  expect(read.toObject()).toMatchObject({ readStatus: true, collect: '1', confirm: true })
  const collected = await by('test4').findWorkMsgNoticeReceivePage(new WorkMsgNoticeReq().setCollect('1'))
  expect(collected.toObject().resultsList.map(notice => notice.messageId)).toEqual([messageId])
})

it('shows a notice and its read receipts only to its sender and recipients', async () => {
  const id = (await sendOne()).messageId!.value
  const stranger = '13900000007'
  // Asking for the notice itself is an error for an outsider, while the list of receipts is merely
  // narrowed to the caller's own, which leaves it empty.
  await expect(by(stranger).findWorkMsgNoticeByMessageId(new WorkMsgNoticeReq().setMessageId(id))).rejects.toMatchObject({ code: 7 })
  expect((await by(stranger).findWorkMsgDetailList(new WorkMsgDetailReq().setMessageId(UUIDValue.of(id)))).getResultsList()).toEqual([])
  expect((await by('test3').findWorkMsgDetailList(new WorkMsgDetailReq().setMessageId(UUIDValue.of(id)))).getResultsList()).toHaveLength(1)
})

it('delivers a reply to the sender of the notice', async () => {
  const { messageId } = await sendOne()
  await by('test4').addWorkMsgAnswer(new WorkMsgAnswer().setMessageId(UUIDValue.of(messageId!.value)).setAnswerComment('需要带身份证吗'))
  // A reply is stored as a notice of its own, so `test3` finds it among the notices received.
  const [reply] = (await by('test3').findWorkMsgNoticeReceivePage(new WorkMsgNoticeReq())).toObject().resultsList
  expect(reply).toMatchObject({ messageTitle: '回复：换届会议', messageComment: '需要带身份证吗' })
})

it('lets only the organiser of a meeting decide on a pending request for leave, and only the applicant revoke it', async () => {
  const messageId = UUIDValue.of((await sendOne()).messageId!.value)
  // A valid request, from which each refusal below departs in one field. It returns a new message
  // each time, so those changes do not carry over.
  const request = () => new WorkMsgLeave().setMessageId(messageId).setLeaveType('2').setStartDate(Timestamp.of('2030-01-01 08:00')).setEndDate(Timestamp.of('2030-01-01 18:00'))
  await expect(by('test4').addWorkMsgLeave(request().setLeaveType(''))).rejects.toMatchObject({ message: '请选择请假类型' })
  await expect(by('test4').addWorkMsgLeave(request().clearEndDate())).rejects.toMatchObject({ message: '请选择请假时间' })
  await expect(by('test4').addWorkMsgLeave(request().setEndDate(Timestamp.of('2029-01-01 08:00')))).rejects.toMatchObject({ message: '结束时间要晚于开始时间' })
  await by('test4').addWorkMsgLeave(request())
  // The same request is refused now because the first one is still pending.
  await expect(by('test4').addWorkMsgLeave(request())).rejects.toMatchObject({ code: 3 })

  // Status 1 is pending. In the changes below, 2 approves, 3 rejects and 4 revokes.
  const [leave] = (await by('test3').findWorkMsgLeavePage(new WorkMsgLeaveReq().setMessageId(messageId).setStatus(1))).getResultsList()
  const change = (status: number) => new WorkMsgLeave().setMessageId(messageId).setLeaveId(leave!.getLeaveId()).setStatus(status)
  // The applicant cannot approve, an outsider cannot approve, and the organiser cannot revoke. The
  // request is still pending throughout, so only the caller's role can be the reason.
  await expect(by('test4').updateWorkMsgLeave(change(2))).rejects.toMatchObject({ code: 7 })
  await expect(by('test1').updateWorkMsgLeave(change(2))).rejects.toMatchObject({ code: 7 })
  await expect(by('test3').updateWorkMsgLeave(change(4))).rejects.toMatchObject({ code: 7 })
  await by('test3').updateWorkMsgLeave(change(3).setReturnReason('需要到场'))
  // The applicant would have the right to revoke, so code 9 rather than 7 shows that the finished
  // decision stands in the way.
  await expect(by('test4').updateWorkMsgLeave(change(4))).rejects.toMatchObject({ code: 9 })

  const own = await by('test4').findWorkMsgLeaveList(new WorkMsgLeaveReq().setMessageId(messageId).setCreateUserId(UUIDValue.of(idOf('test4'))))
  expect(own.toObject().resultsList).toMatchObject([{ status: 3, returnReason: '需要到场' }])
})

// The statistics select notices by area and the list selects them by sender. The numbers agree
// only as long as the village head has sent all of the village's notices of this kind.
it('shows the same number of meetings in the statistics of a village and in the village head\'s list of notices', async () => {
  const { resultsList } = (await by('test3').findWorkMeetBaseList(new WorkMeetBaseReq().setArea('990121100201'))).toObject()
  const committee = resultsList.find(({ meetCode }) => meetCode === '102')!
  // Uses the record count, since the rows returned may be just one page. `isFinish` is '0' for all
  // meetings, '1' for those still to come and '2' for those that have started.
  const pageOf = async (isFinish: string) => (await by('test3').findWorkMsgNoticePage(new WorkMsgNoticeReq().setActiveType('102').setIsFinish(isFinish))).getRecordCount()
  // Without a past meeting in the seed data, the comparison for '2' would pass with 0 on both
  // sides.
  expect(committee.actNum).toBeGreaterThan(0)
  expect(await pageOf('2')).toBe(committee.actNum)
  expect(await pageOf('0')).toBe(committee.shoudNum)
  expect(await pageOf('1')).toBe(committee.shoudNum - committee.actNum)
})
