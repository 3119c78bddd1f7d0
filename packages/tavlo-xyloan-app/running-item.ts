import { Empty } from '@proto/xyloan/application'
import { xyloanExtraClient } from './clients'
import { useXyloanStore } from './stores/xyloan'

/** Loads the signed-in user's unfinished application. If there is none, the reply has no `xyItem`. */
export async function findRunningItem() {
  return (await xyloanExtraClient.getRuntimeItem(new Empty())).toObject()
}

/** Also stores the ids of that application, for the pages that open next. */
export async function enterRunningItem() {
  const running = await findRunningItem()
  const store = useXyloanStore()
  if (running.xyItem)
    store.setItemId(running.xyItem.itemId?.value ?? '')
  if (running.xySubject)
    store.setSubjectId(running.xySubject.subjectId?.value ?? '')
  return running
}

const none = { itemId: '', subjectId: '' }

/** The ids of the user's own application, empty if there is none. They are loaded unless the store holds both: after a reload it is empty, and a staff task sets only `itemId`. */
export async function ownIds() {
  // `useLoaded` tracks what its `fetch` reads before the first `await`. Without this one, storing the ids would count as another query, and clear the shown data.
  await Promise.resolve()
  const { itemId, subjectId } = useXyloanStore()
  if (itemId && subjectId)
    return { itemId, subjectId }
  const { xyItem, xySubject } = await enterRunningItem()
  return xyItem ? { itemId: xyItem.itemId?.value ?? '', subjectId: xySubject?.subjectId?.value ?? '' } : none
}

export const noApplication = '暂无进行中的贷款申请'
