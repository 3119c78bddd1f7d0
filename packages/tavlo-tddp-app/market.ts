import type { TddpLandDemandDto, TddpSupplyInfoDto } from '@proto/tddp'
import { offerState, wishState } from '@codes/tddp'
import { createOnce, findIfLost, holdsSent, isDone } from '@kit/data'
import { timestampToTime } from '@kit/format'
import { messageOf } from '@kit/messages'
import { pages } from '@kit/pages'
import { dictLabel } from '@packages/tavlo-core-app/dictionary'
import { useUserStore } from '@packages/tavlo-oauth-app/stores/user'
import { StatusResponse, TddpLandDemand, TddpSupplyInfo } from '@proto/tddp'
import { StringValue } from '@proto/types'
import { TddpAppPromiseClient } from './clients'

export type Offer = TddpSupplyInfoDto.AsObject
export type Wish = TddpLandDemandDto.AsObject

export const pageSize = 20
/**
 * Values of `type` in a request for offers. `published`: the user's own offers. `askedFor`: offers of other users for
 * which this user has applied.
 */
export const whoseOffers = { published: '1', askedFor: '2' } as const
export const home = '/packages/tavlo-tddp-app/pages/index'

export function openOffer({ landSupplyId }: Offer) {
  return pages.open('/packages/tavlo-tddp-app/pages/villager/ForRentDetail', { id: landSupplyId })
}
export function openWish({ landDemandId }: Wish) {
  return pages.open('/packages/tavlo-tddp-app/pages/villager/TenantDetail', { id: landDemandId })
}

export const offerTitle = ({ area, acreNum, transferYears }: Offer) => `${area} ${acreNum}亩 ${transferYears}年`
/** The name of the village in which somebody wishes to rent land. Some servers return its code instead. */
export const villageOf = ({ area }: Wish) => dictLabel('testVillage', area) || area
export const wishTitle = (wish: Wish) => `${villageOf(wish)} ${wish.landArea}亩 ${wish.transferYears}年`
export const publishedAt = ({ createDate }: Offer | Wish) => timestampToTime(createDate?.seconds)

const done = () => StatusResponse.from({ code: '200' })

/** Returns undefined for an unknown id, for which the service returns an empty record. */
export async function findOffer(id: string) {
  const offer = (await TddpAppPromiseClient.findTddpSupplyInfoById(StringValue.of(id))).toObject()
  return offer.landSupplyId || offer.area ? offer : undefined
}

export async function findWish(id: string) {
  const wish = (await TddpAppPromiseClient.findTddpLandDemandById(StringValue.of(id))).toObject()
  return wish.landDemandId || wish.area ? wish : undefined
}

/**
 * Creates a function `publishOnce(record, send)` that publishes an offer of land, or a wish to rent land, only once.
 * After a lost reply, it looks for the record among the user's own records, which `findOwn` loads.
 */
export function createPublishOnce<Row extends Offer | Wish>(findOwn: (sent: Partial<Row>) => Promise<Row[]>) {
  return createOnce(
    async (sent: Partial<Row>, since) => (await findOwn(sent)).filter(holdsSent(sent, since)).map(() => true),
    done,
    { isFinal: true },
  )
}

function sendWishState(landDemandId: string, landState: string) {
  return TddpAppPromiseClient.updateTddpLandDemand(TddpLandDemand.from({ landDemandId, landState }))
}

/** Changes the state of the user's own wish to rent land. */
export function moveWish(id: string, state: string) {
  return findIfLost(sendWishState(id, state), async () =>
    (await findWish(id))?.landState === state ? done() : undefined)
}

export function leaseOut({ landSupplyId }: Offer) {
  const request = TddpSupplyInfo.from({ landSupplyId, landState: offerState.leased })
  return findIfLost(TddpAppPromiseClient.updateTddpSupplyInfo(request), async () =>
    (await findOffer(landSupplyId))?.landState === offerState.leased ? done() : undefined)
}

/**
 * Answers another user's wish to rent land. Loads the wish first, because somebody may have answered it already: some
 * servers accept a second answer, which could undo a lease.
 */
export async function answerWish(id: string) {
  const isAnswered = (wish?: Wish) => wish?.landState === wishState.answered || wish?.landState === wishState.agreed
  const isOwnAnswer = (wish?: Wish) => isAnswered(wish) && wish?.receiveUserId === useUserStore().user?.userId
  // This call only reads. Rethrow its error as a plain one: otherwise the app would warn the user that their answer may
  // have been stored.
  const wish = await findWish(id).catch(error => Promise.reject(new Error(messageOf(error, ''))))
  if (isAnswered(wish))
    return isOwnAnswer(wish) ? done() : StatusResponse.from({ message: '该需求已有人回应' })
  // After a lost reply, also check who has answered: somebody else may have been faster.
  return findIfLost(sendWishState(id, wishState.answered), async () =>
    isOwnAnswer(await findWish(id)) ? done() : undefined)
}

/**
 * Throws if the service has refused the change: "操作失败，请联系出租方（…）", with the service's message in brackets. `party` is
 * whom the user should call.
 */
export function assertMoved(reply: StatusResponse, party = '出租方') {
  const reason = messageOf(reply.getMessage(), '')
  if (!isDone(reply))
    throw new Error(`操作失败，请联系${party}${reason && `（${reason}）`}`)
}
