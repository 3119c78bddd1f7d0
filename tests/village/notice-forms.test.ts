/*
 * Describes four village forms, from sending a notice to excusing oneself from a meeting, and
 * hands them to `testForms`, which gets the user, page, steps, button, service method and message
 * of success for each case. Some routes are functions: they look up or change the stored receipts
 * and requests when called, not when the cases are declared. The villager `test4` answers and
 * asks, while `test3` sends and decides.
 */
import { leaveState } from '@codes/message'
import { leaves } from '@platform/message/leave'
import { notices, receipts } from '@platform/message/notices'
import { accountOf } from '@platform/users'
import { choose, chooseDate, fill, press, sees } from '../app'
import { testForms } from '../form-troubles'

const folder = '/pages/government/villageManage/noticeGid'

/**
 * Finds a meeting to which the villager is invited, and deletes all requests to be excused from it, so that the villager can send one.
 * Returns the id of the meeting's notice.
 */
function noticeWithoutLeave() {
  // An `activeType` on the notice is what marks it as a meeting here. Without such a receipt for
  // `test4`, the destructuring throws.
  const { messageId } = receipts.all.find(({ userId, messageId }) => userId === accountOf('test4').userId && notices.get(messageId).activeType)!
  const id = notices.get(messageId).messageId!.value
  // The filter does not look at who made a request, so those of other villagers for this meeting
  // go too.
  leaves.delete(leaves.all.filter(leave => leave.messageId?.value === id).map(({ leaveId }) => leaveId))
  return id
}

/**
 * A function, because the pending request must be looked up at the time of use: other cases add,
 * delete and decide requests.
 */
const pending = () => leaves.all.find(({ status }) => status === leaveState.pending)!
const approval = () => `${folder}/leave/approval?id=${pending().messageId!.value}`

testForms({
  'a notice': {
    as: 'test3',
    route: `${folder}/noticeRelease/noticeRelease`,
    async fill(page) {
      await choose(page, '收件人')
      await page.getByRole('checkbox', { name: '种植能手' }).click()
      await press(page, '保存')
      await choose(page, '通知类型', '会议通知')
      await choose(page, '会议类型', '村民代表大会')
      await chooseDate(page, '会议时间', '2050')
      await fill(page, { 会议名称: '讨论修路方案', 内容: '请每户来一人。', 地点: '村委会二楼' })
    },
    send: '确认',
    method: 'addWorkMsgNotice',
    done: '发送通知成功',
    isFinal: true,
  },
  'an answer to a notice': {
    as: 'test4',
    route: () => `${folder}/collectNoticedetail/collectNoticedetail?id=${noticeWithoutLeave()}`,
    async fill(page) {
      await press(page, '回复')
      await fill(page, { '请输入您的意见！': '准时到。' })
    },
    send: '提 交',
    method: 'addWorkMsgAnswer',
    done: '回复成功',
    isFinal: true,
    cannotVerify: true,
  },
  'a request to be excused from a meeting': {
    as: 'test4',
    route: () => `${folder}/leave/leave?id=${noticeWithoutLeave()}`,
    async fill(page) {
      await choose(page, '请假类型', '事假')
      await chooseDate(page, '开始时间')
      await chooseDate(page, '结束时间', '2050')
      await fill(page, { 请假事由: '带孩子看病' })
    },
    send: '确认',
    method: 'addWorkMsgLeave',
    done: '提交请假成功',
    isFinal: true,
  },
  'the withdrawal of a request to be excused': {
    as: 'test4',
    route() {
      const id = noticeWithoutLeave()
      // The page offers a withdrawal for a pending request of the signed-in user, so one is stored
      // under the id of `test4`.
      leaves.add({ messageId: { value: id }, status: leaveState.pending, createUserId: { value: accountOf('test4').userId } })
      return `${folder}/leave/leave?id=${id}`
    },
    // There is nothing to type. This waits until the stored request is shown. The first button of
    // `send` then asks, and the second confirms.
    fill: page => sees(page, '撤销请假'),
    send: ['撤销请假', '确定'],
    method: 'updateWorkMsgLeave',
    done: '撤销成功',
    isFinal: true,
  },
  'the rejection of a request to be excused': {
    as: 'test3',
    route: approval,
    async fill(page) {
      // Several requests may be pending, and each has its own button, so the first is taken.
      await page.getByRole('button', { name: '驳回' }).first().click()
      await page.getByPlaceholder('请输入驳回原因！').fill('人手不够')
    },
    send: '提 交',
    method: 'updateWorkMsgLeave',
    done: '审批成功',
    isFinal: true,
  },
})
