/*
 * Serves requests for land: lists and fetches them, stores new ones, moves them from state to
 * state and deletes them. The handlers share the `wishes` table, whose sample rows are built from
 * the accounts. A request starts open, another user answers it, and its author then agrees or sets
 * it back to open. Once agreed, it can be neither changed nor deleted here.
 */
import type { Account } from '../users'
import { wishState } from '@codes/tddp'
import { TddpLandDemandDto } from '@proto/tddp'
import { tddpService } from '@proto/tddp/service'
import { cast } from '../cast'
import { at, daysAgo } from '../clock'
import { areaName, pilotVillages } from '../county'
import { postedBy } from '../postings'
import { randomFrom } from '../random'
import { done, serve } from '../serve'
import { table } from '../table'
import { accountOf, accounts } from '../users'
import { refused } from './offers'

const plans = [
  '想连片种植玉米，要求地势平坦，农机能进地。',
  '计划建蔬菜大棚，需要水浇地，离公路近一些。',
  '种植黄芪、党参等中药材，旱地即可。\n租金可一年一付。',
  '发展苹果园，希望是向阳的坡地，有水源更好。',
  '种植马铃薯，沙壤土最好，价格可以商量。',
]

function answeredBy({ userId, realName }: Pick<Account, 'userId' | 'realName'>) {
  return { receiveUserId: userId, receiveUserName: realName }
}

/** Requests for land. Most are open; the second villager has one that somebody has answered, and one that is agreed. */
export const wishes = table('land wishes', TddpLandDemandDto, () => {
  // All rows draw from this one generator, so an extra or reordered draw changes the values that
  // come after it.
  const random = randomFrom(232)
  // `days` is the age of the request. The drawn minutes, 300 / 1440 of a day at most, add up to
  // five hours to it.
  const wish = ({ userId, realName, mobilePhone }: Account, days: number) => ({
    area: random.pick(pilotVillages).name,
    transferYears: random.between(2, 15),
    landArea: random.between(1, 16) * 5,
    issueName: realName,
    issuePhone: mobilePhone,
    titleLable: random.pick(['高价', '急租']),
    requirementDescription: random.pick(plans),
    landState: wishState.open,
    createDate: daysAgo(days + random.between(0, 300) / 1440),
    createUserId: userId,
    createUserName: realName,
  })
  // The first two of these accounts answer the requests of the second villager, so at least two
  // must exist. Those at index 2 to 44 post one request each, aged 1, 2, 3 and so on days.
  const others = accounts.all.filter(({ userId, mobilePhone }) =>
    mobilePhone && !cast.some(({ person }) => person.userId === userId),
  )
  return [
    { ...wish(accountOf('村民（二）'), 120), landState: wishState.agreed, ...answeredBy(others[0]!) },
    { ...wish(accountOf('村民（二）'), 6), landState: wishState.answered, ...answeredBy(others[1]!) },
    ...others.slice(2, 45).map((account, index) => wish(account, index + 1)),
  ]
})

export default serve(tddpService, {
  findTddpLandDemandPage: (req, { user }) => wishes
    .where(req.type === 'index' ? {} : { createUserId: user.userId })
    .page(req, { landState: 'equal' }, '-createDate'),

  findTddpLandDemandById: ({ value }) => wishes.get(value),

  /**
   * Stores a request for land. The app sends the village's code in `area`. The record gets the village's name instead,
   * as in offers of land.
   */
  saveTddpLandDemand(req, { user }) {
    const area = areaName(req.area)
    if (!area)
      return refused('请选择需求区域')
    // NaN fails `figure > 0` and infinity fails `isFinite`, so both are refused like zero and
    // negative figures.
    if (![req.transferYears, req.landArea].every(figure => figure > 0 && Number.isFinite(figure)))
      return refused('流转年限和需求面积应大于0')
    // The fields after `...req` win over what the app sent, so a new request starts open whatever
    // state it names.
    return done(
      wishes.add({ ...req, ...postedBy(user), landDemandId: '', area, issueDate: at(), landState: wishState.open }),
      '发布成功',
    )
  },

  /** Anybody but the author can answer an open request. The author can then accept the answer or reopen the request. */
  updateTddpLandDemand({ landDemandId, landState }, { user }) {
    const wish = wishes.get(landDemandId)
    const isOwn = wish.createUserId === user.userId
    // Joins the stored and the requested state, so that each permitted step is one comparison. A
    // second answer arrives as answered to answered, matches no step and is refused.
    const move = `${wish.landState}>${landState}`
    if (!isOwn && move === `${wishState.open}>${wishState.answered}`)
      return done(Object.assign(wish, { landState }, answeredBy({ ...user, realName: user.realName || user.nickName })))
    if (isOwn && move === `${wishState.answered}>${wishState.agreed}`)
      return done(Object.assign(wish, { landState }))
    // Reopening also empties the receiver fields, or the open request would still name the person
    // who answered.
    if (isOwn && move === `${wishState.answered}>${wishState.open}`)
      return done(Object.assign(wish, { landState }, answeredBy({ userId: '', realName: '' })))
    return refused(!isOwn && wish.landState !== wishState.open ? '该需求已有人回应' : '该需求当前不能这样修改')
  },

  deleteTddpLandDemand({ value }, { user }) {
    const wish = wishes.get(value)
    if (wish.createUserId !== user.userId)
      return refused('只能删除本人发布的信息')
    return wish.landState === wishState.agreed ? refused('已确认的需求不能删除') : done(wishes.delete(value))
  },
})
