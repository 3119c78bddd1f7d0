import { storedOnce } from '@kit/stored-once'
import { Empty } from '@proto/xyloan/application'
import { xyloanActivitiClient } from './clients'

/** For what nobody can take back: a decision, a payment, a drawdown. Where its reply was lost, `isDone` looks. */
export function doneOnce<Form>(isDone: (sent: Form) => Promise<boolean>) {
  return storedOnce(async (sent: Form) => await isDone(sent) || undefined, { done: new Empty() })
}

/** It has gone from the list of the user's open tasks. */
export async function isTaskDone(taskId?: string) {
  const { tasklistList } = (await xyloanActivitiClient.getTodoList(new Empty())).toObject()
  return !tasklistList.some(({ id }) => id === taskId)
}
