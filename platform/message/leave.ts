import type { User } from '../users'
import { leaveState, leaveTypeText } from '@codes/message'
import { WorkMsgLeaveDto } from '@proto/message/leave'
import { messageService } from '@proto/message/service'
import { DAY, now } from '../clock'
import { villages } from '../county'
import { denied, Failure, validIf } from '../failure'
import { serve } from '../serve'
import { table } from '../table'
import { isSender, notices, receipts } from './notices'
import { pastNotices } from './past-notices'

const { pending, approved, rejected, revoked } = leaveState

/**
 * Users' requests not to attend a meeting or activity (请假). The seed data has one for every third meeting or activity
 * of the first village.
 */
export const leaves = table('leaves', WorkMsgLeaveDto, () =>
  pastNotices()
    .filter(notice => notice.area === villages[0]!.code && notice.activeType)
    .flatMap(({ messageId, activeDate, createUserId }, index) => {
      const applicant = receipts.where({ messageId }).all[index % 4]
      if (!applicant || index % 3)
        return []
      const status = activeDate!.seconds > now() ? pending : [approved, rejected, revoked][index % 9 / 3]
      const asked = { seconds: Math.min(activeDate!.seconds - 2 * DAY, now() - DAY / 8), nanos: 0 }
      return {
        messageId,
        leaveType: String(index % 2 + 1),
        leaveComment: index % 2 ? '家中有事，需外出办理。' : '感冒发烧，需在家休息。',
        startDate: activeDate,
        endDate: { seconds: activeDate!.seconds + DAY / 3, nanos: 0 },
        status,
        createUserId: { value: applicant.userId },
        createRealName: applicant.realName,
        approvalUserId: status === pending ? undefined : createUserId,
        createDate: asked,
        modifyDate: asked,
        returnReason: status === rejected ? '本次会议需要全员参加' : '',
      }
    }))

/** The user's own requests for leave, and those of the people whom the user has invited to a meeting or activity. */
function visibleTo(user: User) {
  return leaves.where(leave =>
    leave.createUserId?.value === user.userId || isSender(notices.get(leave.messageId), user))
}

export default serve(messageService, {
  addWorkMsgLeave({ messageId, leaveType, leaveComment, startDate, endDate }, { user }) {
    if (!receipts.where({ messageId, userId: user.userId }).all.length)
      throw denied()
    const refusal = !(leaveType in leaveTypeText)
      ? '请选择请假类型'
      : !startDate?.seconds || !endDate?.seconds
          ? '请选择请假时间'
          : endDate.seconds <= startDate.seconds
            ? '结束时间要晚于开始时间'
            : leaves.where({ messageId, status: pending, createUserId: { value: user.userId } }).all.length
              && '您已提交过请假，请等待审核'
    if (refusal)
      throw new Failure(3, refusal)
    return leaves.add({
      messageId,
      leaveType,
      leaveComment,
      startDate,
      endDate,
      status: pending,
      createUserId: { value: user.userId },
      createRealName: user.realName,
    })
  },

  /**
   * Approves, rejects or revokes a pending request not to attend a meeting or activity. Only the sender of the notice
   * can approve or reject, and only the applicant can revoke.
   */
  updateWorkMsgLeave({ leaveId, messageId, status, returnReason }, { user }) {
    const leave = leaves.get(leaveId)
    validIf(messageId?.value === leave.messageId?.value)
    const isDecision = status === approved || status === rejected
    if (!isDecision && status !== revoked)
      throw new Failure(3, '请假状态不正确')
    if (isDecision ? !isSender(notices.get(leave.messageId), user) : leave.createUserId?.value !== user.userId)
      throw denied()
    if (leave.status !== pending)
      throw new Failure(9, '该请假已处理')
    return leaves.save({
      leaveId,
      status,
      // Store a reason only with a rejection. With an approval, the app may send one typed for another applicant.
      returnReason: status === rejected ? returnReason : '',
      ...isDecision && { approvalUserId: { value: user.userId } },
    })
  },

  findWorkMsgLeaveList: (req, { user }) =>
    visibleTo(user).list(req, { messageId: 'equal', createUserId: 'equal', status: 'equal' }, '-createDate'),
  findWorkMsgLeavePage: (req, { user }) =>
    visibleTo(user).page(req, { messageId: 'equal', createUserId: 'equal', status: 'equal' }, '-createDate'),
})
