// What the review page and the project detail both read of an item.
import type { XyItemAuditFile } from '@proto/xyloan/staff-query'
import { useLoaded } from '@kit/data'
import { StringValue } from '@proto/types'
import { XyItemAuditReq } from '@proto/xyloan/review'
import { xyloanExtraClient } from '../../clients'

export type Review = XyItemAuditFile.AsObject

/** Nothing is asked without an item: a service may take an empty id for "any". */
const useOfItem = <Reply>(itemId: string, fetch: () => Promise<Reply>, beside = true) => useLoaded(async () => itemId ? fetch() : undefined, { beside })

export const useBaseInfo = (itemId: string) => useOfItem(itemId, () => xyloanExtraClient.getItemBaseInfo(StringValue.of(itemId)))

/** A review goes with the application's date. */
export const useCredit = (itemId: string) => useOfItem(itemId, () => xyloanExtraClient.getAddCredit(StringValue.of(itemId)), false)

export const useReviews = (itemId: string) => useOfItem(itemId, () => xyloanExtraClient.findXyItemAuditList(XyItemAuditReq.from({ itemId })))

/** An application that was sent back passes a step more than once: the last time counts. */
export const lastReview = (reviews: Review[], step: string) => reviews.filter(review => review.results?.auditType === step).pop()
