import type { Task } from './records'
import { xyloanActivitiService } from '@proto/xyloan/service'
import { at } from '../clock'
import { allowIf } from '../failure'
import { serve } from '../serve'
import { items, tasks } from './records'
import { holds, key, stepOf } from './workflow'

function runOf(task: Task) {
  const { process } = stepOf(task)
  return `${process.key}:${task[process.of]?.value}`
}

/** The fields that the replies of `getTodoList` and `getDoneList` have in common. */
function entryOf(task: Task) {
  const { name, process, about = process.of } = stepOf(task)
  const { subjectName, applyAmount } = items.get(task.itemId)
  return {
    name,
    subjectName,
    applyAmount,
    businesskey: task[about]?.value,
    processinstanceid: runOf(task),
    processdefinitionkey: process.key,
  }
}

const isPremium = (task: Task) => Number(task.key === key.pay)

export default serve(xyloanActivitiService, {
  /** Only checks the user's role: the workflow is defined in workflow.ts and needs no deployment. */
  deployResource(_, { user }) {
    allowIf(user.is('admin', 'administrator'))
    return {}
  },

  /**
   * The user's open tasks, the latest first. Tasks to pay a premium come before all others, because the page 额度记录 looks
   * only at the first task.
   */
  getTodoList: (_, { user }) => ({
    tasklistList: tasks.where(task => !task.doneBy && holds(user, task))
      .find({}, {}, '-openedAt')
      .sort((a, b) => isPremium(b) - isPremium(a))
      .map(task => ({
        ...entryOf(task),
        id: task.taskId,
        taskdefinitionkey: task.key,
        processinstname: task.itemId?.value,
        assignee: task.assignee,
        createtime: at(task.openedAt),
      })),
  }),

  getDoneList(_, { user }) {
    const runs = new Set(
      tasks
        .where(task => [task.openedBy, task.doneBy].includes(user.userId))
        .find({}, {}, '-openedAt')
        .map(runOf),
    )
    return {
      procinstlistList: Array.from(runs, (id) => {
        const run = tasks.all.filter(task => runOf(task) === id)
        const endtime = run.every(task => task.doneBy) ? at(run.at(-1)!.doneAt) : undefined
        return {
          ...entryOf(run[0]!),
          id,
          processdefname: stepOf(run[0]!).process.name,
          starttime: at(run[0]!.openedAt),
          endtime,
        }
      }),
    }
  },
})
