/*
 * Runs the exchange of homes: offers, wishes of people who look for a home, and the lease records
 * that follow a deal. Offers and wishes take the same path: `postedBy` sets the author,
 * `ownPosting` admits only the author to later changes, and `nextState` checks the move to another
 * state. A lease record points to its posting by `relationId`, and replies about the posting
 * include the record's id and dates. The deal has to be made through `roomState` before its lease
 * can be stored.
 */
import type { FlsRecord } from '@proto/fls'
import type { User } from '../users'
import { offerFlag, offerState, whoseOffers, whoseWishes, wishFlag, wishState } from '@codes/fls'
import { FlsHomeDemandDto, FlsRecordDto, FlsSupplyInfoDto } from '@proto/fls'
import { flsService } from '@proto/fls/service'
import { dateText, daysAgo } from '../clock'
import { Failure } from '../failure'
import { complete, nextState, ownPosting, postedBy, seedPostings, shownPosting } from '../postings'
import { done, serve } from '../serve'
import { pageOf, table } from '../table'
import { accountOf } from '../users'
import { housePicture } from './house-picture'

const houses = [
  '砖瓦平房，坐北朝南，水电齐全，离村小学三百米',
  '前年翻新的正房，有暖气和卫生间，带家具',
  '临街门面房，可住人也可开小卖部，门口能停车',
  '老宅整套出租，安静向阳，适合养老',
  '二层小楼的一层，通了天然气和宽带',
]
const needs = ['孩子在镇上读书，想租离学校近的房子', '一家三口长租，要有暖气', '果园干活的工人住，租到秋收', '想租来存放农机和粮食，路要好走']

/**
 * The states must include `let`, because `leases` builds its seed record from the first offer in
 * that state and fails without one.
 */
export const offers = table('houseOffers', FlsSupplyInfoDto, () =>
  seedPostings([...Object.values(offerState), offerState.let], ({ common, state, address }, index) => {
    // Index 5 gives 3 rooms, 66 + 12.5 = 78.5 for the area, a price of 300 + 100 = 400, no yard
    // and three pictures, with the looks 5, 6 and 7.
    const roomNum = 2 + index % 4
    const hasYard = index % 3 !== 2
    return {
      ...common,
      address,
      roomNum,
      roomState: state,
      roomArea: roomNum * 22 + index % 7 * 2.5,
      roomPrice: roomNum * 100 + index % 3 * 50,
      haveYard: hasYard ? offerFlag.yes : offerFlag.no,
      roomDetails: houses[index % houses.length],
      roomImage: Array.from({ length: 1 + index % 3 }, (_, view) => housePicture(index + view, hasYard)).join(','),
    }
  }))

/**
 * Index 4 gives 2 rooms, an area of 65 and a wish for a yard.
 */
export const wishes = table('houseWishes', FlsHomeDemandDto, () =>
  seedPostings(Object.values(wishState), ({ common, state }, index) => ({
    ...common,
    roomState: state,
    roomNum: 1 + index % 3,
    roomArea: 40 + index % 3 * 25,
    haveYard: index % 3 ? wishFlag.yes : wishFlag.no,
    roomDetails: needs[index % needs.length],
  })))

export const leases = table('leaseRecords', FlsRecordDto, () => {
  // Starting from an offer that is already let keeps the seed data within the rule that `addLease`
  // enforces.
  const offer = offers.where({ roomState: offerState.let }).all[0]!
  const { homeSupplyId, village, roomNum, roomArea, roomPrice, haveYard } = offer
  const tenant = accountOf('村民（二）')
  // A negative number of days lies ahead, so this lease began 20 days ago and ends in 400 days.
  // The slice keeps the date and drops the time.
  const [startDate, endDate] = [20, -400].map(days => dateText(daysAgo(days).seconds).slice(0, 10))
  const terms = { startDate, endDate, isRemind: offerFlag.yes, remark: '押一付三' }
  const house = { relationId: homeSupplyId, village, roomNum, roomArea, roomPrice, haveYard }
  return [
    { ...house, ...terms, ...postedBy(accountOf('test4')), issueName: tenant.realName, issuePhone: tenant.mobilePhone },
  ]
})

/** An open offer can end with a deal ("1") or be withdrawn ("2"). The same goes for `wishes`, with the same codes. */
const moves = { [offerState.open]: [offerState.let, offerState.withdrawn] }

/**
 * Returns undefined fields if there is no lease, which `addLease` uses as its test. Offers and
 * wishes are both looked up by `relationId`, and one record at most is expected for each.
 */
function leaseOf(relationId: string) {
  const { recordId, startDate, endDate } = leases.where({ relationId }).all[0] ?? {}
  return { recordId, startDate, endDate }
}

function shownOffer(user: User, offer: FlsSupplyInfoDto.AsObject) {
  return { ...shownPosting(offer, offer.roomState, user), ...leaseOf(offer.homeSupplyId) }
}
function shownWish(user: User, wish: FlsHomeDemandDto.AsObject) {
  return { ...shownPosting(wish, wish.roomState, user), ...leaseOf(wish.homeDemandId) }
}

/**
 * Stores the lease of an offer or a wish; the caller works out `isDeal`, because each kind has its
 * own state constants. The author and `recordId` come after the fields of the request, so values
 * sent for them are not used.
 */
function addLease(req: FlsRecord.AsObject, isDeal: boolean, user: User) {
  if (!isDeal)
    throw new Failure(9, '成交后才能记录')
  if (leaseOf(req.relationId).recordId)
    throw new Failure(6, '已经记录过了，请勿重复记录')
  return done(leases.add({ ...complete(req, 'issueName', 'startDate', 'endDate'), ...postedBy(user), recordId: '' }))
}

export default serve(flsService, {
  // Only this method counts the pages in the request from 0. In the reply it counts them from 1, like all others.
  findFlsSupplyInfoPage(req, { user }) {
    // Any type other than `own` lists the offers of all users. The wishes below do the reverse.
    const rows = req.type === whoseOffers.own ? offers.where({ createUserId: user.userId }) : offers
    return pageOf(
      rows.find(req, { roomState: 'equal' }, '-createDate').map(offer => shownOffer(user, offer)),
      { ...req, curPage: req.curPage + 1 },
    )
  },

  findFlsSupplyInfoById: ({ value }, { user }) => shownOffer(user, offers.get(value)),

  addFlsSupplyInfo: (req, { user }) => done(offers.add({
    ...complete(req, 'village', 'issuePhone'),
    ...postedBy(user),
    homeSupplyId: '',
    roomState: offerState.open,
  })),

  // Uses only the id and the new state from the request. `ownPosting` runs first, so a stranger is
  // refused before the move is judged. An open offer may go from "0" to "1", but going back fails
  // with code 9.
  updateFlsSupplyInfo: ({ homeSupplyId, roomState }, { user }) => done(offers.save({
    homeSupplyId,
    roomState: nextState(moves, ownPosting(offers, homeSupplyId, user).roomState, roomState),
  })),

  findFlsHomeDemandPage(req, { user }) {
    // Any type other than `all` lists only the caller's own wishes.
    const rows = req.type === whoseWishes.all ? wishes : wishes.where({ createUserId: user.userId })
    return pageOf(rows.find(req, { roomState: 'equal' }, '-createDate').map(wish => shownWish(user, wish)), req)
  },

  findFlsHomeDemandById: ({ value }, { user }) => shownWish(user, wishes.get(value)),

  saveFlsHomeDemand: (req, { user }) =>
    done(wishes.add({ ...complete(req, 'village', 'issuePhone'), ...postedBy(user), homeDemandId: '' })),

  updateFlsHomeDemand: ({ homeDemandId, roomState }, { user }) => done(wishes.save({
    homeDemandId,
    roomState: nextState(moves, ownPosting(wishes, homeDemandId, user).roomState, roomState),
  })),

  // The id is looked up among the offers here and among the wishes in `saveFlsRecord`, so the two
  // calls are not interchangeable.
  addFlsRecord: (req, { user }) =>
    addLease(req, ownPosting(offers, req.relationId, user).roomState === offerState.let, user),
  saveFlsRecord: (req, { user }) =>
    addLease(req, ownPosting(wishes, req.relationId, user).roomState === wishState.rented, user),
  // `ownPosting` also works for leases, because `postedBy` gave them an author. The tenant named
  // in a record is not its author and cannot open it this way.
  findFlsRecordById: ({ value }, { user }) => ownPosting(leases, value, user),
})
