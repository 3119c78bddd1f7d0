import type { TodoTask } from '@proto/xyloan/workflow'
import { taskKey } from '@codes/xyloan'
import { pages } from '@kit/pages'
import { useXyloanStore } from '../../stores/xyloan'

type Task = TodoTask.AsObject

interface Action {
  text: string
  route: string
  /** The page's query in addition to `taskId`. */
  query?: (task: Task) => Record<string, string>
  /** Puts the ids that the page needs into the store. */
  commit?: (task: Task) => void
}

/** Stores the id of the task's application. Clears `subjectId`, which belongs to the user's own application. */
function setItem(task: Task, itemId = task.businesskey) {
  useXyloanStore().setItemId(itemId)
  useXyloanStore().setSubjectId('')
}

const setPayment = (task: Task) => useXyloanStore().setPayId(task.businesskey)
const ofRelease = (task: Task) => ({ protectId: task.businesskey })

const review: Action = {
  text: '审核',
  route: './review',
  query: task => ({ taskType: task.taskdefinitionkey }),
  commit: setItem,
}

const actions: Record<string, Action | undefined> = {
  [taskKey.infoAudit]: review,
  [taskKey.villageApproval]: review,
  [taskKey.bankFirst]: review,
  [taskKey.bankRecheck]: review,
  [taskKey.bankApproval]: review,
  [taskKey.guaranteeFirst]: review,
  [taskKey.guaranteeApproval]: review,
  [taskKey.discuss]: { text: '发起评议', route: './startComment', commit: setItem },
  [taskKey.judge]: { text: '评议', route: './comment', query: ({ subjectName }) => ({ subjectName }), commit: setItem },
  [taskKey.check]: { text: '核保', route: './checkPremium', commit: setPayment },
  [taskKey.confirm]: { text: '出具确认函', route: './confirmation', commit: setPayment },
  [taskKey.loan]: {
    text: '放款',
    route: './loans',
    query: task => ({ loanId: task.businesskey }),
    commit: task => setItem(task, task.processinstname),
  },
  [taskKey.bankUpload]: { text: '解保', route: './uploadProof', query: ofRelease },
  [taskKey.guaranteeRemove]: { text: '解保', route: './removeGuarantee', query: ofRelease },
  [taskKey.afterGuarantee]: {
    text: '保后审核',
    route: '../guarantee/survey',
    query: task => ({ status: '审核', afterId: task.businesskey }),
  },
}

/** The text of a task's button. Undefined if the app has no page for the task. */
export const actionText = (task: Task) => actions[task.taskdefinitionkey]?.text

let opened: { taskId: string, itemId: string, payId: string, createdAt?: number } | undefined

export function openTask(task: Task) {
  const { route, query, commit } = actions[task.taskdefinitionkey]!
  commit?.(task)
  opened = { ...useXyloanStore().$state, taskId: task.id, createdAt: task.createtime?.seconds }
  pages.open(route, { taskId: task.id, ...query?.(task) })
}

/**
 * Returns the id of the application or payment to which the task belongs. The id was noted when the task was opened:
 * the store may hold another one by now, because the user can open their own application in the meantime. Returns ""
 * after a reload of the app.
 */
export function idLeftFor(taskId: string | undefined, name: 'itemId' | 'payId') {
  return opened && opened.taskId === taskId ? opened[name] : ''
}

/**
 * From when on a stored decision can belong to the opened task. An equal one from before the task was created is of an
 * earlier round: the application was sent back and submitted again.
 */
export const sinceOpened = (since: number) => Math.max(since, opened?.createdAt ?? 0)
