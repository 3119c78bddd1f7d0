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

/** Of the user's own application, empty without one. A store without a subject is new after a reload, or at the item of a task. */
export async function ownIds() {
  const { itemId, subjectId } = useXyloanStore()
  if (subjectId)
    return { itemId, subjectId }
  const { xyItem, xySubject } = await enterRunningItem()
  return { itemId: xyItem?.itemId?.value ?? '', subjectId: xySubject?.subjectId?.value ?? '' }
}

export const noApplication = '暂无进行中的贷款申请'
