/*
 * Handles the review of a loan application, from handing it in through the staff's audits to the
 * villagers' appraisal. Most steps go through review, which completes the workflow task, stores
 * granted amounts in the application and adds an audit record with its files. The appraisal is a
 * separate record for each application: launchComment creates it, saveCommentRecord adds answers,
 * getCommentResult counts them and examineStart removes it when the application is handed in
 * again.
 */
import type { XyFiles } from '@proto/xyloan/application'
import type { XyItemCommentRecord } from '@proto/xyloan/appraisal'
import type { XyItemAudit } from '@proto/xyloan/review'
import type { User } from '../users'
import type { Item, Task } from './records'
import { auditResult, itemState, verdictText } from '@codes/xyloan'
import { xyloanActivitiService, xyloanExtraService } from '@proto/xyloan/service'
import { banks } from '../cast'
import { at } from '../clock'
import { allowIf, Failure } from '../failure'
import { serve } from '../serve'
import { accounts } from '../users'
import { editableItem, readableItem, villageRoles } from './access'
import { addFiles, filesOf } from './files'
import { amountIn, cents, decimal, numberIn } from './money'
import { appraisals, audits, payments } from './records'
import { complete, key, start, stepOf } from './workflow'

type Audit = Partial<XyItemAudit.AsObject>

/**
 * Rejects a missing term, 0 and negative numbers alike.
 */
function termIn(months: number | undefined, name: string) {
  if (!months || months < 0)
    throw new Failure(3, `请输入${name}`)
  return months
}

function grantCredit(
  { bankApprovalAmount, bankLoanRate, bankLifeTime, bankLifeStartDate, bankLifeEndDate }: Audit,
  item: Item,
) {
  // A missing end date counts as 0 and so fails, as does an end equal to the start.
  if (!bankLifeStartDate?.seconds || (bankLifeEndDate?.seconds ?? 0) <= bankLifeStartDate.seconds)
    throw new Failure(3, '授信结束日期必须晚于开始日期')
  // The checks run while this object is being built, before anything is assigned, so a rejected
  // value leaves the application unchanged.
  Object.assign(item, {
    bankApprovalAmount: decimal(amountIn(bankApprovalAmount, '授信金额')),
    bankLoanRate: decimal(numberIn(bankLoanRate, '贷款利率', 4)),
    bankLifeTime: termIn(bankLifeTime, '授信期限'),
    bankLifeStartDate,
    bankLifeEndDate,
  })
}

function grantGuarantee(audit: Audit, item: Item, task: Task) {
  const amount = amountIn(audit.assureApprovalAmount, '担保金额')
  const rate = numberIn(audit.assureRate, '担保费率', 4)
  // The rate is a percentage: 50000 at 1.5 gives a receivable fee of 750. The total and the usable
  // amount both start at the full guaranteed amount.
  Object.assign(item, {
    assureApprovalAmount: decimal(amount),
    assureRate: decimal(rate),
    assureLifeTime: termIn(audit.assureLifeTime, '担保期限'),
    assureReceivableAmount: cents(amount.times(rate).div(100)),
    assureDate: at(),
    totalAmount: decimal(amount),
    usableAmount: decimal(amount),
  })
  // Must follow the assignment above, because the payment record copies the new assureRate. The
  // payId is put on the task, where later steps can read it.
  task.payId = payments.add({ itemId: item.itemId, loanRate: item.assureRate }).payId
}

/** The steps that approve an amount, each with the function that stores the amount in the loan application. */
const grants: Record<string, typeof grantGuarantee> = {
  [key.bankApproval]: grantCredit,
  [key.guaranteeApproval]: grantGuarantee,
}

/**
 * Removes the empty decimals and dates that the app sends for fields that are not on the reviewer's form, so that
 * they are not stored.
 */
function withoutEmpty(audit: Audit): Audit {
  // Null counts as an empty object and is dropped, as are { value: '' } and { seconds: 0 }. A
  // decimal of '0' stays, because that string is truthy, and plain strings, numbers and booleans
  // stay even when empty, 0 or false.
  return Object.fromEntries(
    Object.entries(audit).filter(([, value]) => typeof value !== 'object' || Object.values(value ?? {}).some(Boolean)),
  )
}

function review(user: User, taskId: string, keys: string[], audit: Audit, files?: XyFiles.AsObject) {
  return complete(user, { taskId, keys, result: audit.auditResult ?? '' }, (task, item) => {
    // Steps without an entry in grants approve no amount and pass through. This comes before the
    // record is added, so a rejected amount leaves no audit behind.
    if (audit.auditResult === auditResult.agree)
      grants[task.key]?.(audit, item, task)
    // The reviewer's input is spread first, so the fields below it win: the client cannot set the
    // step, the date or the reviewer's identity. The undefined auditId discards any id sent along,
    // and the one returned by add is used for the files.
    const { auditId } = audits.add({
      ...withoutEmpty(audit),
      auditId: undefined,
      itemId: item.itemId,
      auditType: task.key,
      surveyResult: stepOf(task).name,
      startDate: item.applyDate,
      auditDate: at(),
      auditUserId: { value: user.userId },
      auditUsername: user.realName,
    })
    addFiles({ item, id: auditId, user }, files)
  })
}

const holdersOf = (role: string) => accounts.all.filter(account => account.roles.includes(role))
const isIn = (role: string, userId: string) => holdersOf(role).some(account => account.userId === userId)

serve(xyloanActivitiService, {
  examineStart({ value }, { user }) {
    const item = editableItem(user, value)
    // Refuse an application without a bank, because nobody could complete the bank's tasks.
    if (!banks.some(bank => bank.id === item.loanBank))
      throw new Failure(9, '请先在申请信息中选择贷款银行')
    // Otherwise the answers given in an earlier round would still be counted by getCommentResult.
    appraisals.delete(item.itemId)
    Object.assign(item, { itemState: itemState.handedIn, applyDate: at(), updateDate: at() })
    start(user, key.infoAudit, { itemId: item.itemId })
    return {}
  },

  accountantAudit: ({ taskId, result, comment }, { user }) =>
    review(user, taskId, [key.infoAudit], { auditResult: result, auditComment: comment }),

  allAudit({ taskId, audit = {}, files }, { user }) {
    // The steps that may be answered here. The first audit, the discussion and the judges' answers
    // have their own methods.
    const keys = [
      key.villageApproval,
      key.bankFirst,
      key.bankRecheck,
      key.bankApproval,
      key.guaranteeFirst,
      key.guaranteeApproval,
    ]
    return review(user, taskId, keys, audit, files)
  },

  findUsersByRoleName({ value }, { user }) {
    // Limited to the two roles from which launchComment accepts people.
    allowIf(user.is(...villageRoles) && ['judge', 'villageApproval'].includes(value))
    return {
      userdtolistList: holdersOf(value).map(({ userId, realName, mobilePhone }) => ({ userId, realName, mobilePhone })),
    }
  },

  launchComment: ({ taskId, commentName, commentUserIdList, approval }, { user }) =>
    complete(user, { taskId, keys: [key.discuss] }, ({ itemId }) => {
      // A judge who was picked twice is kept once.
      const judgeIds = [...new Set(commentUserIdList.map(id => id.value))]
      if (!judgeIds.length || !judgeIds.every(id => isIn('judge', id)))
        throw new Failure(3, '请选择参加评议人员')
      if (!approval || !isIn('villageApproval', approval.value))
        throw new Failure(3, '请选择最终审批人')
      appraisals.add({ itemId, topic: commentName, judgeIds, approverId: approval.value, answers: [] })
    }),

  saveCommentRecord: ({ taskId, record }, { user }) => complete(user, { taskId, keys: [key.judge] }, ({ itemId }) => {
    if (!record || !Object.hasOwn(verdictText, record.haveAgree))
      throw new Failure(3, '请选择是否同意')
    // The user id comes last, so an answer is stored under the caller's name whatever the record
    // says.
    appraisals.get(itemId).answers.push({ ...record, commentUserId: { value: user.userId } })
  }),
})

serve(xyloanExtraService, {
  /** The reviews of an application, the oldest first. */
  findXyItemAuditList: (req, { user }) => ({
    listList: audits
      .where({ itemId: readableItem(user, req.itemId).itemId })
      .all
      .map(audit => ({ results: audit, files: filesOf(audit.auditId) })),
  }),

  getCommentResult({ value }, { user }) {
    // An application whose appraisal has not been launched yet has no record, and all its counts
    // are 0.
    const answers = appraisals.peek(readableItem(user, value).itemId)?.answers ?? []
    // Compares strictly: yes-or-no questions are counted with the default true, the others by the
    // exact text of the answer.
    const count = (question: keyof XyItemCommentRecord.AsObject, answer: string | boolean = true) =>
      answers.filter(one => one[question] === answer).length
    // The order fixes the positions in the two capacity lists: index 0 counts '好', index 2 counts
    // '差'.
    const grades = ['好', '一般', '差']
    return {
      gambleDrug: count('haveGambleDrug'),
      idle: count('haveIdle'),
      support: count('haveSupport'),
      longWorkOut: count('haveLongWorkOut'),
      workingCapacity: count('haveWorkingCapacity'),
      operatingCapacityList: grades.map(grade => count('operatingCapacity', grade)),
      plantCapacityList: grades.map(grade => count('plantCapacity', grade)),
      agree: count('haveAgree', '00'),
      reject: count('haveAgree', '01'),
      refuse: count('haveAgree', '02'),
    }
  },
})
