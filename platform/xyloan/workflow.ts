// The workflow of a loan. `steps` is a table of all steps: who completes them, the possible results, and what follows.
// `start` creates the tasks of a step; `complete` completes a task and starts the next step.
import type { User } from '../users'
import type { Item, Matter, Task } from './records'
import { premiumProcess, itemState as state, taskKey } from '@codes/xyloan'
import { at, now } from '../clock'
import { allowIf, Failure } from '../failure'
import { freshId } from '../ids'
import { bankRoles, isBanker } from './access'
import { appraisals, items, openTasksOf, tasks } from './records'

/** The keys of all steps. `taskKey` lacks the step in which the applicant pays the premium. */
export const key = { ...taskKey, pay: 'userTask_pay' } as const
export type Key = typeof key[keyof typeof key]

/**
 * A group of steps that the list 已办事项 shows as one entry, such as 贷款审批. `of` is the task's field with the id of the
 * record that the steps are about.
 */
interface Process { key: string, name: string, of: keyof Matter }

const application: Process = { key: 'xyloan_apply', name: '贷款审批', of: 'itemId' }
const premium: Process = { key: premiumProcess, name: '缴纳保费', of: 'payId' }
const drawdown: Process = { key: 'xyloan_draw', name: '支用放款', of: 'loanId' }
const release: Process = { key: 'xyloan_remove', name: '解保', of: 'protectId' }
const survey: Process = { key: 'xyloan_after', name: '保后调查', of: 'afterId' }

/** What happens after a result: the new state of the loan application, and the next step. */
interface Outcome { state?: string, next?: Key }

interface Step {
  name: string
  process: Process
  /** The task's field with the id that the app needs to open the task (`businesskey`). By default, `process.of`. */
  about?: keyof Matter
  /**
   * Who completes the step. A role: any user with this role can complete the task, but bank staff only for applications
   * to their own bank. A function: each user that it returns gets a task.
   */
  holder: string | ((item: Item) => string[])
  results: Record<string, Outcome>
}

const applicant = (item: Item) => [item.userId!.value]
const judges = (item: Item) => appraisals.get(item.itemId).judgeIds
const approver = (item: Item) => [appraisals.get(item.itemId).approverId]

const reject = { state: state.sentBack }
const refuse = { state: state.refused }

/* eslint-disable style/max-len -- one row a line */
const steps: Record<Key, Step> = {
  [key.infoAudit]: { name: '信息审核', process: application, holder: 'accountant', results: { agree: { state: state.inApproval, next: key.discuss }, reject } },
  [key.discuss]: { name: '发起评议', process: application, holder: 'accountant', results: { agree: { next: key.judge } } },
  [key.judge]: { name: '村民评议', process: application, holder: judges, results: { agree: { next: key.villageApproval } } },
  [key.villageApproval]: { name: '村长/村支书审核', process: application, holder: approver, results: { agree: { next: key.bankFirst }, reject, refuse } },
  [key.bankFirst]: { name: '银行初审', process: application, holder: 'bankFirst', results: { agree: { next: key.bankRecheck }, reject, refuse } },
  [key.bankRecheck]: { name: '银行复审', process: application, holder: 'bankRecheck', results: { agree: { next: key.bankApproval }, reject, refuse } },
  [key.bankApproval]: { name: '银行审批', process: application, holder: 'bankApproval', results: { agree: { next: key.guaranteeFirst }, refuse } },
  [key.guaranteeFirst]: { name: 'Brenmark担保初审', process: application, holder: 'guaranteeFirst', results: { agree: { next: key.guaranteeApproval }, reject, refuse } },
  [key.guaranteeApproval]: { name: 'Brenmark担保审批', process: application, holder: 'guaranteeApproval', results: { agree: { state: state.approved, next: key.pay }, refuse } },

  [key.pay]: { name: '缴纳保费', process: premium, holder: applicant, results: { agree: { state: state.premiumReported, next: key.check } } },
  [key.check]: { name: '核保', process: drawdown, about: 'payId', holder: 'guaranteeCheck', results: { agree: { state: state.premiumAccepted, next: key.confirm }, reject: { state: state.premiumSentBack, next: key.pay } } },
  [key.confirm]: { name: '出具确认函', process: drawdown, about: 'payId', holder: 'guaranteeCheck', results: { agree: { state: state.disbursing, next: key.loan } } },
  [key.loan]: { name: '银行放款', process: drawdown, holder: 'bankLoan', results: { agree: { state: state.disbursed }, reject: { next: key.loan } } },

  [key.bankUpload]: { name: '银行解保审核', process: release, holder: 'bankLoan', results: { agree: { next: key.guaranteeRemove }, reject: {} } },
  [key.guaranteeRemove]: { name: '担保解保审核', process: release, holder: 'guaranteeCheck', results: { agree: {}, reject: {} } },

  [key.afterGuarantee]: { name: '保后审核', process: survey, holder: 'guaranteeApproval', results: { agree: {}, reject: {} } },
}
/* eslint-enable style/max-len */

export const stepOf = (task: Task) => steps[task.key as Key]

/** Whether the user may complete the task. */
export function holds(user: User, task: Task) {
  const { holder } = stepOf(task)
  if (typeof holder !== 'string')
    return task.assignee === user.userId
  return bankRoles.includes(holder) ? isBanker(user, items.get(task.itemId), [holder]) : user.is(holder)
}

/** Whether the user may complete an open task of the loan application in one of these steps. */
export function holdsTaskOn(user: User, item: Item, keys: string[]) {
  return openTasksOf(item).some(task => keys.includes(task.key) && holds(user, task))
}

/** Starts a step: creates one task, or one for each of the users that its `holder` function returns. */
export function start(user: User, step: Key, { itemId, payId, loanId, protectId, afterId }: Matter) {
  const { holder } = steps[step]
  for (const assignee of typeof holder === 'string' ? [undefined] : holder(items.get(itemId))) {
    tasks.add({
      taskId: freshId(),
      key: step,
      assignee,
      openedBy: user.userId,
      openedAt: now(),
      itemId,
      payId,
      loanId,
      protectId,
      afterId,
    })
  }
}

/**
 * Returns the task. Refuses the call if the task belongs to none of these steps, if the user may not complete it, or if
 * it is already done.
 */
export function heldTask(user: User, taskId: string, keys: string[]) {
  const task = tasks.get(taskId)
  allowIf(keys.includes(task.key) && holds(user, task))
  if (task.doneBy)
    throw new Failure(9, '该任务已处理')
  return task
}

interface Decision {
  taskId: string
  /** The task must belong to one of these steps, otherwise the call is refused. */
  keys: string[]
  result?: string
}

/**
 * Completes a task. After the last task of a step, starts the next step. `record` stores the data of the request.
 * `record` must check everything before it changes anything: if it throws, the task stays open, but changes already
 * made would remain.
 */
export function complete(
  user: User,
  { taskId, keys, result = 'agree' }: Decision,
  record: (task: Task, item: Item) => void,
) {
  const task = heldTask(user, taskId, keys)
  const item = items.get(task.itemId)
  const { results, holder } = stepOf(task)
  if (!Object.hasOwn(results, result))
    throw new Failure(3, '请选择审核结果')
  record(task, item)
  Object.assign(task, { doneBy: user.userId, doneAt: now() })

  const waitsForOthers = typeof holder !== 'string' && openTasksOf(item).some(other => other.key === task.key)
  if (waitsForOthers)
    return {}
  const { state = item.itemState, next } = results[result]!
  Object.assign(item, { itemState: state, updateDate: at() })
  if (next)
    start(user, next, task)
  return {}
}
