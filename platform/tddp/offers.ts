/*
 * Keeps the offers of land for rent and answers the service calls that list, publish, close and
 * total them. An offer starts open; its owner can turn an open or asked one into a leased or
 * cancelled one, and a newer offer for the same parcel cancels an open one. A lease that has run
 * out keeps its leased state, so whether it still runs is worked out from its start and its number
 * of years. That result decides both whether a parcel can be offered again and what rent it brings
 * this year.
 */
import type { Parcel } from '../zara/land'
import { offerState } from '@codes/tddp'
import { TddpSupplyInfoDto } from '@proto/tddp'
import { tddpService } from '@proto/tddp/service'
import Big from 'big.js'
import { cast } from '../cast'
import { at, DAY, daysAgo, now } from '../clock'
import { areaName, isPilot, pilotVillages } from '../county'
import { picture } from '../files'
import { people } from '../people'
import { postedBy } from '../postings'
import { randomFrom } from '../random'
import { done, serve } from '../serve'
import { printAtStart, setSettings } from '../settings'
import { table } from '../table'
import { accountOf } from '../users'
import { areaOf, parcels } from '../zara/land'
import { villagerOf } from '../zara/villagers'

setSettings({ referenceVillage: pilotVillages[0]!.name })
printAtStart(
  site => `Land that test4 has asked for: ${site}/#/packages/tavlo-tddp-app/pages/villager/userCenter/myLike`,
)

/**
 * The message has no such field, so the table adds it. It must use the same unit as `now()`, from
 * which `yearsBegun` subtracts it.
 */
interface Lease { leasedAt?: number }
type Offer = TddpSupplyInfoDto.AsObject & Lease

/**
 * This is an ordinary reply, not an exception: a caller must return it, or the call goes on.
 */
export const refused = (message: string) => ({ code: '400', message })

const holderOf = (parcel: Parcel) => people.find(({ paperNumber }) => paperNumber === parcel.idCard)

/** Creates many open offers, and some in other states with the first villager (test4) as the owner or the tenant. */
function seeds() {
  // The offers share this generator, so an extra draw or a changed order also changes the values
  // of later offers.
  const random = randomFrom(231)
  // The parcel must have a holder in `people`. The drawn minutes make the offer up to five hours
  // older than `days`. `more` comes last, so it can override any field.
  const offer = (parcel: Parcel, days: number, more: Partial<Offer> = {}): Partial<Offer> => {
    const { userId, realName, mobilePhone } = holderOf(parcel)!
    return {
      landId: parcel.landlId!.value,
      area: areaName(parcel.area),
      acreNum: areaOf(parcel),
      transferYears: random.between(2, 10),
      unitPrice: random.between(50, 85) * 10,
      issueName: realName,
      issuePhone: mobilePhone,
      createUserId: userId,
      createUserName: realName,
      createDate: daysAgo(days + random.between(0, 300) / 1440),
      landImage: [parcel.landName, `${parcel.landName}${parcel.landType}`].map(picture).join(','),
      landState: offerState.open,
      ...more,
    }
  }
  const [first, second] = [accountOf('test4'), accountOf('村民（二）')]
  const takenBy = ({ userId, realName }: typeof first) => ({ receiveUserId: userId, receiveUserName: realName })
  const own = parcels.all.filter(parcel => holderOf(parcel)?.userId === first.userId)
  // Only parcels held by users outside the cast remain, so these offers do not mix with those of
  // the known accounts. `filter` returns a new array, so sorting leaves the order of `parcels`
  // alone.
  const others = parcels.all
    .filter(parcel =>
      isPilot(parcel.area)
      && !parcel.isChange
      && holderOf(parcel)?.userId
      && !cast.some(({ person }) => person === holderOf(parcel)),
    )
    .sort((a, b) => a.landName.localeCompare(b.landName))
  // The first two of `others` are taken by test4, so the open offers start at index 2: up to 45 of
  // them, 1 to 45 days old. The order matters to code that picks an offer by its position.
  return [
    offer(own[0]!, 420, { landState: offerState.leased, leasedAt: daysAgo(400).seconds, ...takenBy(second) }),
    offer(own[1]!, 200, { landState: offerState.cancelled }),
    offer(own[1]!, 30, { landState: offerState.asked, ...takenBy(second) }),
    offer(others[0]!, 90, { landState: offerState.leased, leasedAt: daysAgo(80).seconds, ...takenBy(first) }),
    offer(others[1]!, 20, { landState: offerState.asked, ...takenBy(first) }),
    ...others.slice(2, 47).map((parcel, index) => offer(parcel, index + 1)),
  ]
}

/**
 * Passing the function itself delays the seeds until the table is first read, and runs them again
 * after a reset.
 */
export const offers = table<TddpSupplyInfoDto, Lease>('land offers', TddpSupplyInfoDto, seeds)

/**
 * Counts the year in progress, with 365 days to a year: 0 days give 1, 400 days give 2. Without a
 * start, the result is 1.
 */
const yearsBegun = ({ leasedAt = now() }: Offer) => Math.floor((now() - leasedAt) / (365 * DAY)) + 1
/**
 * A two-year lease runs up to day 729; on day 730 a third year begins and it has ended.
 */
const isRunning = (offer: Offer) => offer.landState === offerState.leased && yearsBegun(offer) <= offer.transferYears
const isWaiting = ({ landState }: Offer) => landState === offerState.open || landState === offerState.asked

export default serve(tddpService, {
  findTddpSupplyInfoPage(req, { user: { userId } }) {
    // Type 1 selects the user's own offers, type 2 those the user has taken. Any other type gives
    // an empty condition, which every row passes.
    const whose = { 1: { createUserId: userId }, 2: { receiveUserId: userId } }[req.type] ?? {}
    return offers.where(whose).page(req, { landId: 'equal', landState: 'equal' }, '-createDate')
  },

  findTddpSupplyInfoById: ({ value }) => offers.get(value),

  addTddpSupplyInfo({ landId, transferYears, unitPrice, issueName, issuePhone, landImage }, { user }) {
    const parcel = parcels.peek(landId)
    // `peek` returns undefined for an unknown parcel, so that case gets this refusal instead of
    // "not found".
    if (!parcel || parcel.idCard !== villagerOf(user)?.paperNumber)
      return refused('只能出租登记在本人名下的地块')
    const earlier = offers.where({ landId }).all
    // A lease that has run out does not block a new offer. All checks come before the first
    // change, so a refused request leaves the earlier offer open.
    if (earlier.some(offer => offer.landState === offerState.asked || isRunning(offer)))
      return refused('该地块已有人申请或已出租')
    // The negated form also refuses NaN, for which both comparisons are false.
    if (!(transferYears >= 1 && transferYears <= 30))
      return refused('流转年限应在1到30年之间')
    if (!(unitPrice > 0 && Number.isFinite(unitPrice)))
      return refused('单价应大于0')
    // The app has no page to change an offer, so a new one replaces it.
    earlier
      .filter(offer => offer.landState === offerState.open)
      .forEach(offer => offer.landState = offerState.cancelled)
    // Area and size come from the registered parcel, not from the request.
    return done(offers.add({
      ...{ landId, transferYears, unitPrice, issueName, issuePhone, landImage },
      area: areaName(parcel.area),
      acreNum: areaOf(parcel),
      ...postedBy(user),
      issueDate: at(),
      landState: offerState.open,
    }), '发布成功')
  },

  updateTddpSupplyInfo({ landSupplyId, landState }, { user }) {
    const offer = offers.get(landSupplyId)
    if (offer.createUserId !== user.userId)
      return refused('只能修改本人发布的信息')
    // Both the stored and the requested state count: asking to reopen an offer is refused too,
    // even if it is still open.
    if (!isWaiting(offer) || (landState !== offerState.leased && landState !== offerState.cancelled))
      return refused('该地块已出租或已取消')
    // If nobody has applied in the app, the tenant's name is unknown: enter the village's cooperative instead.
    const lease = landState === offerState.leased && {
      leasedAt: now(),
      receiveUserName: offer.receiveUserName || `${offer.area}合作社`,
    }
    // When cancelling, `lease` is false and spreads to nothing, so no start date is stored.
    return done(offers.save({ landSupplyId, landState, ...lease }))
  },

  findPersonalIncome(_, { user }) {
    const leases = offers.where({ createUserId: user.userId, landState: offerState.leased }).all
    // Big keeps the sum exact until the one rounding at the end. Without leases the result is
    // "0.00".
    const rents = (years: (lease: Offer) => number) => leases
      .reduce((sum, lease) => sum.plus(new Big(lease.acreNum).times(lease.unitPrice).times(years(lease))), new Big(0))
      .toFixed(2)
    // A begun year counts in full, but never more years than agreed. The second sum takes one
    // year's rent from each lease that still runs.
    return {
      income: rents(lease => Math.min(yearsBegun(lease), lease.transferYears)),
      yearIncome: rents(lease => isRunning(lease) ? 1 : 0),
    }
  },
})
