import type { Message, MessageType } from '@proto/runtime'
import type { XyItemCommentRecord } from '@proto/xyloan/appraisal'
import type { XyItemProtectDto } from '@proto/xyloan/guarantee-release'
import { XyItemBankDto } from '@proto/xyloan/bank-interest'
import { XyItemLoanDto } from '@proto/xyloan/drawdown'
import { XyItemFileDto } from '@proto/xyloan/item-file'
import { XyItemDto } from '@proto/xyloan/loan-item'
import { XyItemAfterSurveyDto } from '@proto/xyloan/post-guarantee-survey'
import { XyItemPayDto } from '@proto/xyloan/premium'
import { XyItemRefundDto, XyItemRefundHistoryDto } from '@proto/xyloan/repayment'
import { XyItemAuditDto } from '@proto/xyloan/review'
import { XySubjectDto } from '@proto/xyloan/subject'
import { onReset } from '../reset'
import { Table } from '../table'

export type Item = XyItemDto.AsObject
export type Loan = XyItemLoanDto.AsObject
export type Id = { value: string } | undefined

/** The ids of the records that a task is about: always a loan application (`itemId`), others depending on the step. */
export interface Matter {
  itemId?: Id
  payId?: Id
  loanId?: Id
  protectId?: Id
  afterId?: Id
}

export interface Task extends Matter {
  taskId: string
  key: string
  /**
   * The only user who may complete the task. If it is empty, every user in the step's role may, but bank staff only
   * for their own bank.
   */
  assignee?: string
  /** The id of the user whose action created the task. */
  openedBy: string
  openedAt: number
  doneBy?: string
  doneAt?: number
}

interface Appraisal {
  itemId?: Id
  topic: string
  judgeIds: string[]
  approverId: string
  answers: XyItemCommentRecord.AsObject[]
}

let seed = () => {}
let isSeeded = false
onReset(() => isSeeded = false)

/** Sets the function that creates the seed data of all loan tables. `fill` is called when one of them is first read. */
export function seedLoansWith(fill: () => void) {
  seed = fill
}

export class LoanTable<Row extends object> extends Table<Row> {
  override get all() {
    if (!isSeeded) {
      isSeeded = true
      seed()
    }
    return super.all
  }
}

export function tableOf<Type extends Message>(name: string, type: MessageType<Type>) {
  return new LoanTable(name, type, []) as Table<ReturnType<Type['toObject']> & object>
}

export const items = tableOf('loanItems', XyItemDto)
export const subjects = tableOf('loanSubjects', XySubjectDto)
export const itemFiles = tableOf('loanFiles', XyItemFileDto)
export const audits = tableOf('loanAudits', XyItemAuditDto)
export const wishes = tableOf('loanWishes', XyItemBankDto)
export const payments = tableOf('loanPayments', XyItemPayDto)
/** The drawdowns (支用). Each is a loan of its own within the credit line of an application. */
export const loans = tableOf('loans', XyItemLoanDto)
export const plans = tableOf('loanPlans', XyItemRefundDto)
export const instalments = tableOf('loanInstalments', XyItemRefundHistoryDto)
export const surveys = tableOf('loanSurveys', XyItemAfterSurveyDto)
/**
 * The id of a release is `protectId`. No message type is given, because the table would use the type's first field,
 * `loanId`, as the id.
 */
export const releases = new LoanTable<Partial<XyItemProtectDto.AsObject>>('loanReleases', undefined, [])
export const tasks = new LoanTable<Task>('loanTasks', undefined, [])
export const appraisals = new LoanTable<Appraisal>('loanAppraisals', undefined, [])

export const subjectOf = ({ itemId }: Item) => subjects.where({ itemId }).all[0]!
/** The loans of an application, the oldest first. */
export const loansOf = ({ itemId }: Item) => loans.where({ itemId }).all
export const openTasksOf = ({ itemId }: Item) => tasks.where({ itemId }).all.filter(task => !task.doneBy)
