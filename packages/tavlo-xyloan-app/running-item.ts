import { itemState } from '@codes/xyloan'
import { Empty } from '@proto/xyloan/application'
import { xyloanExtraClient } from './clients'
import { useXyloanStore } from './stores/xyloan'

/** Loads the signed-in user's unfinished loan application. If there is none, the reply has no `xyItem`. */
export async function findRunningItem() {
  return (await xyloanExtraClient.getRuntimeItem(new Empty())).toObject()
}

/** Whether the applicant can still change the application: it has not been submitted yet, or has been sent back. */
export const canBeEdited = (item: { itemState: string }) => ['', itemState.sentBack].includes(item.itemState)

/** Whether the applicant must pay the premium: the application has been approved, or the last payment was sent back. */
export function awaitsPremium(item: { itemState: string }) {
  return item.itemState === itemState.approved || item.itemState === itemState.premiumSentBack
}

/** Like `findRunningItem`, but also stores the ids of the application, for the pages that open next. */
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

/**
 * Returns the ids of the user's own application, empty if there is none. Takes them from the store, or loads them if
 * one is missing there, for example after a reload of the app.
 */
export async function ownIds() {
  // Read the store only after an `await`, so that `useLoaded` does not track it. Otherwise, once the ids have been
  // stored, the next reload would clear the shown data.
  await Promise.resolve()
  const { itemId, subjectId } = useXyloanStore()
  if (itemId && subjectId)
    return { itemId, subjectId }
  const { xyItem, xySubject } = await enterRunningItem()
  return xyItem ? { itemId: xyItem.itemId?.value ?? '', subjectId: xySubject?.subjectId?.value ?? '' } : none
}

export const noApplication = '暂无进行中的贷款申请'
