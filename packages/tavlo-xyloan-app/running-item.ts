import { Empty } from '@proto/xyloan/application'
import { xyloanExtraClient } from './clients'
import { useXyloanStore } from './stores/xyloan'

/** The signed-in user's unfinished application: without one the reply has no `xyItem`. */
export async function findRunningItem() {
  return (await xyloanExtraClient.getRuntimeItem(new Empty())).toObject()
}

/** The same, and the pages that follow are at it. */
export async function enterRunningItem() {
  const running = await findRunningItem()
  const store = useXyloanStore()
  if (running.xyItem)
    store.setItemId(running.xyItem.itemId?.value ?? '')
  if (running.xySubject)
    store.setSubjectId(running.xySubject.subjectId?.value ?? '')
  return running
}

/** An id of the store. A reloaded app has lost it and finds it again; it stays empty for a user without an application. */
export async function currentId(name: 'itemId' | 'subjectId') {
  const store = useXyloanStore()
  if (!store[name])
    await enterRunningItem()
  return store[name]
}

export const noApplication = '暂无进行中的贷款申请'
