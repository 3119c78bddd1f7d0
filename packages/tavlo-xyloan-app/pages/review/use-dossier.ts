// What the review page and the project detail both read of an item.
import type { XyItemAuditFile } from '@proto/xyloan/staff-query'
import { usePage } from '@kit/pages'
import { useLoaded } from '@kit/use-loaded'
import { StringValue } from '@proto/types'
import { XyItemAuditReq } from '@proto/xyloan/review'
import { xyloanExtraClient } from '../../clients'
import { useXyloanStore } from '../../stores/xyloan'

export type Review = XyItemAuditFile.AsObject

/** Leaves the applicant in the store, where his forms look for him. */
export function selectApplicant(itemId: string, subjectId = '') {
  useXyloanStore().setItemId(itemId)
  useXyloanStore().setSubjectId(subjectId)
}

/** Nothing is asked without an item: a service may take an empty id for "any". */
const useOfItem = <Reply>(itemId: string, fetch: () => Promise<Reply>) => useLoaded(async () => itemId ? fetch() : undefined)

export function useBaseInfo(itemId: string) {
  const { shown } = usePage()
  return useOfItem(itemId, async () => {
    const info = (await xyloanExtraClient.getItemBaseInfo(StringValue.of(itemId))).toObject()
    // The user may be at another item by now.
    if (shown.value)
      selectApplicant(itemId, info.xySubject?.subjectId?.value)
    return info
  })
}

export const useCredit = (itemId: string) => useOfItem(itemId, () => xyloanExtraClient.getAddCredit(StringValue.of(itemId)))

export const useReviews = (itemId: string) => useOfItem(itemId, () => xyloanExtraClient.findXyItemAuditList(XyItemAuditReq.from({ itemId })))

/** An application that was sent back passes a step more than once: the last time counts. */
export const lastReview = (reviews: Review[], step: string) => reviews.filter(review => review.results?.auditType === step).pop()
