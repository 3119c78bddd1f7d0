/*
 * Plays the users of the loan process by calling the service methods directly with ready-made
 * requests. `decide` takes the first open task, `answerTo` looks up its `key` in `answers` to get
 * a method name and a request, and `call` runs them as the account from `holderOf`. The requests
 * draw on the current application and loan, so they depend on what earlier steps have stored.
 * `repay` works outside the tasks and needs a loan with a repayment plan.
 */
import type { Given, PlainOf, Service } from '@proto/runtime'
import type { Account } from '../users'
import type { Item, Loan, Task } from './records'
import { Buffer } from 'node:buffer'
import { loanFile } from '@codes/xyloan'
import { xyloanActivitiService, xyloanExtraService } from '@proto/xyloan/service'
import { cast } from '../cast'
import { dateText } from '../clock'
import { files } from '../files'
import { stableId } from '../ids'
import { ownMethod } from '../serve'
import { accountOf, accounts, userOf } from '../users'
import { big } from './money'
import { instalments, loans, openTasksOf, plans } from './records'
import { addMonths } from './schedule'
import { holds, key } from './workflow'

/** Calls a service method directly, without HTTP, as this user. */
export function call<S extends Service, Name extends keyof S['methods'] & string>(
  who: Account,
  service: S,
  name: Name,
  request: Given<PlainOf<S['methods'][Name]['request']>>,
) {
  const method = ownMethod(`/${service.name}/${name}`)!
  // The round trip through the message type turns shorthand, such as the string '0' for
  // `moreAmount`, into the `{ value }` objects that the handlers expect. A `Failure` thrown by the
  // handler reaches the caller.
  method.handler(method.request.from(request).toObject(), { user: userOf(who) })
}

/** Creates sample documents of these kinds, as an `XyFiles` message. */
export function papers(...kinds: { category: string, text: string }[]) {
  const listList = kinds.map(({ category, text }) => {
    const fileId = stableId('paper', category)
    // The font shrinks so that the title fits in about 360 of the 400 units, if a character is as
    // wide as it is high: 6 characters get the maximum of 52, 12 get 30.
    const sheet = `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 400 400" font-family="sans-serif" text-anchor="middle">
<path fill="#f6f3ea" d="M0 0h400v400H0z"/><text x="200" y="90" font-size="${Math.min(52, 360 / text.length)}" fill="#333">${text}</text>
<path stroke="#b9b5a8" stroke-width="10" d="M50 150h300M50 190h300M50 230h300M50 270h150"/>
<circle cx="290" cy="310" r="52" fill="none" stroke="#d33" stroke-width="6"/><text x="290" y="322" font-size="34" fill="#d33">样张</text></svg>`
    if (!files.peek(fileId))
      files.add({ fileId, fileName: `${text}.svg`, contentType: 'image/svg+xml', body: Buffer.from(sheet) })
    return { fileCategory: category, fileUrl: fileId, fileName: text }
  })
  return { listList }
}

/** Today, or the same day some months later, in the format in which the app sends dates. */
export const dayIn = (months = 0) => ({ seconds: addMonths(Date.parse(dateText().slice(0, 10)), months) })

export const applicantOf = (item: Item) => accounts.get(item.userId)

/** Returns a user who may complete the task. */
export function holderOf(task: Task) {
  // A named assignee wins, since nobody else may complete the task. Otherwise the first cast
  // member for whom `holds` is true is taken. If there is none, the result is undefined despite
  // the type.
  return accounts.peek(task.assignee)
    ?? cast.map(part => accounts.get(part.person.userId)).find(account => holds(userOf(account), task))!
}

type Methods = typeof xyloanActivitiService.methods
type Answer = {
  [Name in keyof Methods]: [method: Name, request: Given<PlainOf<Methods[Name]['request']>>]
}[keyof Methods]

/**
 * `loan` is undefined until the premium has been paid, although the type says otherwise. Only the
 * confirmation and payout answers read it.
 */
interface Step { task: Task, taskId: string, item: Item, loan: Loan, result: string }

const checklist = { infoFull: true, subjectAdmissionMatch: true, creditMatch: true }
const comments: Record<string, string> = { agree: '情况属实，同意办理', reject: '资料不全，请补充后重新提交', refuse: '征信有问题' }

/**
 * `findings` may be `false`, as in the approval steps after a rejection. Spreading `false` adds
 * nothing, so the audit then holds just the result and the comment.
 */
function audit({ taskId, result }: Step, findings = {}, attached = papers()): Answer {
  return [
    'allAudit',
    { taskId, files: attached, audit: { auditResult: result, auditComment: comments[result], ...findings } },
  ]
}

const verdict = ({ taskId, result }: Step) => ({ taskId, result, comment: comments[result] })
const judges = () => accounts.all.filter(account => account.roles.includes('judge')).map(account => account.userId)

/** The usual request with which each step is completed. */
const answers: Record<string, (step: Step) => Answer> = {
  [key.infoAudit]: step => ['accountantAudit', verdict(step)],
  [key.discuss]: ({ taskId, item }) => ['launchComment', {
    taskId,
    commentName: `${item.subjectName}担保项目评议`,
    commentUserIdList: judges(),
    approval: accountOf('villageApproval').userId,
  }],
  [key.judge]({ task, taskId }) {
    // The last judge has doubts, whatever result was asked for. With three judges, the appraisal
    // gets two answers of '00' and one of '01'.
    const hasDoubts = task.assignee === judges().at(-1)
    const record = {
      haveWorkingCapacity: true,
      haveSupport: !hasDoubts,
      operatingCapacity: hasDoubts ? '一般' : '好',
      plantCapacity: '好',
      haveAgree: hasDoubts ? '01' : '00',
      commentReason: '为人踏实，经营多年',
    }
    return ['saveCommentRecord', { taskId, record }]
  },
  [key.villageApproval]: step => audit(step),
  [key.bankFirst]: step =>
    audit(
      step,
      { ...checklist, riskControl: true, otherCondition: '近三年无逾期记录' },
      papers(loanFile.creditReport, loanFile.investigationReport, loanFile.recommendation),
    ),
  [key.bankRecheck]: step =>
    audit(step, { examineResult: '未发现问题', examineResultImpl: '无需整改', loanMatch: true, riskMatch: true }),
  [key.bankApproval]: (step) => {
    const { applyAmount, lifeTime } = step.item
    return audit(
      step,
      step.result === 'agree' && {
        bankApprovalAmount: applyAmount,
        bankLoanRate: '4.35',
        bankLifeTime: lifeTime,
        bankLifeStartDate: dayIn(),
        bankLifeEndDate: dayIn(lifeTime),
      },
    )
  },
  [key.guaranteeFirst]: step =>
    audit(
      step,
      { ...checklist, counterGuaranteeFit: true, otherCondition: '已实地查看经营场所' },
      papers(loanFile.counterGuaranteeContract),
    ),
  [key.guaranteeApproval]: step =>
    audit(
      step,
      step.result === 'agree' && {
        assureApprovalAmount: step.item.bankApprovalAmount,
        assureRate: '1.1',
        assureLifeTime: step.item.lifeTime,
      },
    ),
  // Draws half of the total, which leaves room for a later drawdown: 100000 gives '50000.00'.
  // `toFixed(2)` is needed because `numberIn` refuses more than two decimals, which halving an odd
  // number of cents would produce.
  [key.pay]: ({ taskId, item }) => ['doPay', {
    taskId,
    pay: {
      paidInAmount: item.assureReceivableAmount,
      createDate: dayIn(),
      drawOnAmount: big(item.totalAmount).div(2).toFixed(2),
      creditCardNumber: '6230990000000012345',
    },
    files: papers(loanFile.payment),
  }],
  [key.check]: ({ taskId, item, result }) => ['doCheckPay', {
    taskId,
    pay: {
      checkAmount: item.assureReceivableAmount,
      moreAmount: '0',
      checkResult: result,
      checkComment: result === 'agree' ? '保费已到账' : '未查到这笔保费',
    },
    files: papers(loanFile.feeReceipt),
  }],
  [key.confirm]: ({ taskId, loan }) => ['issuedConfirmation', {
    taskId,
    loanConfirmAmount: loan.drawOnAmount,
    files: papers(loanFile.confirmation, loanFile.entrustedGuarantee, loanFile.counterGuarantee),
  }],
  // The codes are those of the request, which `doBankLoan` translates back to the result. A payout
  // needs a `lifeTime` of at least one month, because `disburse` refuses an end date equal to the
  // start.
  [key.loan]: ({ taskId, item, loan, result }) => ['doBankLoan', {
    taskId,
    loan: {
      loanAmount: loan.loanConfirmAmount,
      loanDate: dayIn(),
      inputDate: dayIn(),
      loanStartDate: dayIn(),
      loanEndDate: dayIn(item.lifeTime),
      loanOpState: result === 'agree' ? '00' : '01',
      loanComment: comments[result],
    },
    files: papers(loanFile.guaranteeContract, loanFile.loanContract),
  }],
  [key.bankUpload]: step => ['bankStartRemove', { audit: verdict(step), files: papers(loanFile.settlement) }],
  [key.guaranteeRemove]: step => ['removeAudit', {
    audit: verdict(step),
    protect: { protectType: '00', haveDutyCred: true, protectDate: dayIn() },
    files: papers(loanFile.settlement),
  }],
  [key.afterGuarantee]: ({ task, taskId, result }) => ['approveAfterSurvey', {
    taskId,
    surveyfiles: {
      survey: {
        reviewUsername: holderOf(task).realName,
        confirmRiskLevel: '正常',
        surveyreviewdate: dayIn(),
        reviewresult: result,
        reviewComment: comments[result],
      },
    },
  }],
}

/** Returns the method and the request with which a task is usually completed. */
export function answerTo(item: Item, task: Task, result = 'agree') {
  return answers[task.key]!({ task, taskId: task.taskId, item, loan: loans.peek(task.loanId)!, result })
}

/** Completes the oldest open task of a loan application, as a user who may do so. */
export function decide(item: Item, result = 'agree') {
  // Throws if no task is open, so callers must check first, as `agreeUntil` does.
  const task = openTasksOf(item)[0]!
  const [method, request] = answerTo(item, task, result)
  call(holderOf(task), xyloanActivitiService, method, request)
}

/** Completes tasks with "agree" until the given step is open. Without a step, until no task is open. */
export function agreeUntil(item: Item, step?: string, betweenSteps = () => {}) {
  // The open tasks are read anew each time, because completing one can open the next. Only the
  // oldest is compared with `step`. `betweenSteps` runs before each completion, and not at all if
  // `step` is already first.
  while (openTasksOf(item).length && openTasksOf(item)[0]!.key !== step) {
    betweenSteps()
    decide(item)
  }
}

/** Uploads the applicant's proofs of payment for the next `count` unpaid instalments of a loan, or for all of them. */
export function repay(item: Item, { loanId }: Loan, count?: number) {
  // Throws if the loan has no plan yet, since `disburse` makes it at the payout.
  const { refundId } = plans.where({ loanId }).all[0]!
  const unpaid = instalments.where({ refundId }).all.filter(instalment => !instalment.haveProofMonth)
  // With 12 instalments of which the first 3 have a proof, a `count` of 2 covers the fourth and
  // fifth. Without `count`, `slice` returns the whole list, while 0 uploads nothing.
  for (const { historyId } of unpaid.slice(0, count))
    call(applicantOf(item), xyloanExtraService, 'uploadRefundProve', { historyId, files: papers(loanFile.repayment) })
}
