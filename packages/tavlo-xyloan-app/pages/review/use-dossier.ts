// The data of an application that the review page and the project page both load.
import type { XyItemAuditFile } from '@proto/xyloan/staff-query'
import { useLoaded } from '@kit/data'
import { StringValue } from '@proto/types'
import { XyItemAuditReq } from '@proto/xyloan/review'
import { xyloanExtraClient } from '../../clients'

export type Review = XyItemAuditFile.AsObject

/** Sends no request if the id is empty, because a service might then return any application. */
function useOfItem<Reply>(itemId: string, fetch: () => Promise<Reply>, beside = true) {
  return useLoaded(async () => itemId ? fetch() : undefined, { beside })
}

export function useBaseInfo(itemId: string) {
  return useOfItem(itemId, () => xyloanExtraClient.getItemBaseInfo(StringValue.of(itemId)))
}

/**
 * The review form sends the application's date, which is in these data. If the data have changed since the user saw
 * them, the form must not be sent, so `beside` is false.
 */
export function useCredit(itemId: string) {
  return useOfItem(itemId, () => xyloanExtraClient.getAddCredit(StringValue.of(itemId)), false)
}

export function useReviews(itemId: string) {
  return useOfItem(itemId, () => xyloanExtraClient.findXyItemAuditList(XyItemAuditReq.from({ itemId })))
}

const dateOf = ({ results }: Review) => results?.auditDate?.seconds ?? 0

/** The latest review of a step. There may be several, in any order, if the application was sent back. */
export function lastReview(reviews: Review[], step: string) {
  return reviews
    .filter(review => review.results?.auditType === step)
    .sort((one, other) => dateOf(one) - dateOf(other))
    .pop()
}
