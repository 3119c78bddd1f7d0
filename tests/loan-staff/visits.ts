/*
 * Describes how to reach each staff page: the account to sign in with, the page and the tap that
 * lead there, or the query of its address. Ids and names are looked up inside functions, so the
 * seeded records are read when a visit is made and not when the module loads.
 */
import type { Stage } from '@platform/xyloan/seeds'
import type { Page } from 'playwright-core'
import type { Visit, Visits } from '../visits'
import { loanFile } from '@codes/xyloan'
import { loansOf, openTasksOf, surveys } from '@platform/xyloan/records'
import { seeded } from '@platform/xyloan/seeds'
import { openTask, staffPages, taskList } from './staff'

const item = () => ({ itemId: seeded('drawnTwice').item.itemId!.value })
/**
 * Takes the first of the application's drawdowns, so both ids in the query belong together.
 */
const loan = () => ({ ...item(), loanId: loansOf(seeded('drawnTwice').item)[0]!.loanId!.value })

/**
 * For pages that are reached through a task: the account given in `as` must have the task of
 * `stage` in its list.
 */
const fromList = (as: string, stage: Stage): Visit => ({ as, from: taskList, tap: (page: Page) => openTask(page, seeded(stage).item.subjectName) })

/**
 * `satisfies` checks the entries against `Visits` but keeps their exact type.
 */
export default {
  [taskList]: { as: 'guaranteeCheck' },
  [`${staffPages}/review/review`]: fromList('农信社审批', 'bankApproval'),
  [`${staffPages}/review/startComment`]: fromList('accountant', 'discuss'),
  [`${staffPages}/review/comment`]: fromList('judge', 'judge'),
  [`${staffPages}/review/checkPremium`]: fromList('guaranteeCheck', 'check'),
  [`${staffPages}/review/repayment`]: { from: `${staffPages}/review/checkPremium`, query: () => ({ taskId: openTasksOf(seeded('check').item)[0]!.taskId }) },
  [`${staffPages}/review/confirmation`]: fromList('guaranteeCheck', 'confirm'),
  [`${staffPages}/review/loans`]: fromList('农信社放款', 'loan'),
  [`${staffPages}/review/uploadProof`]: fromList('农信社放款', 'bankUpload'),
  [`${staffPages}/review/removeGuarantee`]: fromList('guaranteeCheck', 'guaranteeRemove'),
  [`${staffPages}/review/taskpool`]: { as: 'Harlu商银行初审' },
  [`${staffPages}/review/projectDtl`]: { query: item },
  [`${staffPages}/review/iouList`]: { query: item },
  [`${staffPages}/review/repaymentRecord`]: { as: '农信社放款', query: loan },
  [`${staffPages}/guarantee/detail`]: { query: loan },
  [`${staffPages}/guarantee/survey`]: { query: () => ({ status: '01', afterId: surveys.where({ afterState: '01' }).all[0]!.afterId!.value }) },
  [`${staffPages}/guarantee/uploadPic`]: { query: () => ({ ...item(), category: loanFile.confirmation.category, title: loanFile.confirmation.text }) },
} satisfies Visits
