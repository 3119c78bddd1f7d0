/**
 * Codes of the work messages, and the texts that the app shows for them. Each comment names the field that
 * contains the codes.
 */
type Texts = Record<string, string>

/**
 * WorkMsgNotice.messageType. The dictionary "message_type" contains all types of notices. Listed here are the two types
 * for which the form for a new notice has a special label for the title, such as "会议名称" for a meeting.
 */
export const noticeType = { meeting: 'meet_type', activity: 'active_type' } as const

/** WorkMsgNotice.confirmType */
export const confirmType = { ordinary: '1', signature: '2' } as const
export const confirmTypeText: Texts = { 1: '普通确认', 2: '签字确认' }

/** WorkMsgNoticeReq.isFinish */
export const noticeFilterText: Texts = { 0: '全部', 1: '未完成', 2: '已完成' }

/** `collect`: whether the recipient has saved the notice as a favourite */
export const collected = { yes: '1', no: '0' } as const

/** WorkMsgLeave.leaveType */
export const leaveTypeText: Texts = { 1: '病假', 2: '事假', 3: '婚假', 4: '产假', 5: '丧假' }

/** WorkMsgLeave.status */
export const leaveState = { pending: 1, approved: 2, rejected: 3, revoked: 4 } as const
export const leaveStateText: Texts = { 1: '审核中', 2: '审批通过', 3: '审批驳回', 4: '已撤销' }
