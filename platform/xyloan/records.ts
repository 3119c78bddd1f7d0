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

/** What a task is about: always an item, and the records of its stage. */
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
  /** The one user who may complete it; without one, anybody in the step's role. */
  assignee?: string
  /** Whose action opened it. */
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

/** Names what fills all these tables at once, when the first of them is read. */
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

export const tableOf = <Type extends Message>(name: string, type: MessageType<Type>) => new LoanTable(name, type, []) as Table<ReturnType<Type['toObject']> & object>

export const items = tableOf('loanItems', XyItemDto)
export const subjects = tableOf('loanSubjects', XySubjectDto)
export const itemFiles = tableOf('loanFiles', XyItemFileDto)
export const audits = tableOf('loanAudits', XyItemAuditDto)
export const wishes = tableOf('loanWishes', XyItemBankDto)
export const payments = tableOf('loanPayments', XyItemPayDto)
/** The drawdowns. */
export const loans = tableOf('loans', XyItemLoanDto)
export const plans = tableOf('loanPlans', XyItemRefundDto)
export const instalments = tableOf('loanInstalments', XyItemRefundHistoryDto)
export const surveys = tableOf('loanSurveys', XyItemAfterSurveyDto)
/** Not a table of its message, whose first field is not its id. */
export const releases = new LoanTable<Partial<XyItemProtectDto.AsObject>>('loanReleases', undefined, [])
export const tasks = new LoanTable<Task>('loanTasks', undefined, [])
export const appraisals = new LoanTable<Appraisal>('loanAppraisals', undefined, [])

export const subjectOf = ({ itemId }: Item) => subjects.where({ itemId }).all[0]
/** Oldest first. */
export const loansOf = ({ itemId }: Item) => loans.where({ itemId }).all
export const openTasksOf = ({ itemId }: Item) => tasks.where({ itemId }).all.filter(task => !task.doneBy)
