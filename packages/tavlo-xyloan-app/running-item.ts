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

const none = { itemId: '', subjectId: '' }

/** Of the user's own application, empty without one. A store that holds only one of them is new after a reload, or at the item of a task. */
export async function ownIds() {
  // What a read looks at after a wait is not followed: ids that are noted here make no other question of it.
  await Promise.resolve()
  const { itemId, subjectId } = useXyloanStore()
  if (itemId && subjectId)
    return { itemId, subjectId }
  const { xyItem, xySubject } = await enterRunningItem()
  return xyItem ? { itemId: xyItem.itemId?.value ?? '', subjectId: xySubject?.subjectId?.value ?? '' } : none
}

export const noApplication = '暂无进行中的贷款申请'
