import { storedOnce } from '@kit/data'
import { Empty } from '@proto/xyloan/application'
import { xyloanActivitiClient } from './clients'

/** For what nobody can take back: a decision, a payment, a drawdown. Where its reply was lost, `isDone` looks. Only a drawdown can be followed by another. */
export function doneOnce<Form>(isDone: (sent: Form) => Promise<boolean>, { single = true } = {}) {
  return storedOnce(async (sent: Form) => await isDone(sent) || undefined, { done: new Empty(), single })
}

/** It has gone from the list of the user's open tasks. */
export async function isTaskDone(taskId?: string) {
  const { tasklistList } = (await xyloanActivitiClient.getTodoList(new Empty())).toObject()
  return !tasklistList.some(({ id }) => id === taskId)
}
