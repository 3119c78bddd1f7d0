/*
 * Keeps the shareholders of the pilot villages' cooperatives and answers the calls that list,
 * total, add and change them. The table is seeded from the villagers, and totals and ratios are
 * computed from its rows on each call, so a change shows at once. Whole records leave through
 * `shownTo`, which decides for each one whether private numbers are concealed. Changes first pass
 * `keptBy`, which ties the user to the cooperative, and then `holding`, which checks the numbers
 * and the period.
 */
import type { CollectiveShare } from '@proto/collective'
import type { User } from '../users'
import { residence } from '@codes/zara'
import { CollectiveShareDto } from '@proto/collective'
import { collectiveService } from '@proto/collective/service'
import { areaName, pilotVillages } from '../county'
import { Failure } from '../failure'
import { identities, villagerNamed } from '../identities'
import { people } from '../people'
import { concealed } from '../privacy'
import { serve } from '../serve'
import { printAtStart } from '../settings'
import { pageOf, table } from '../table'
import { cooperatives, keptBy, pilotCooperatives } from './cooperatives'

/** The value of one share in yuan, for each pilot village. */
const prices = [102.73, 404.9, 219, 406.12, 86.53, 55.5]

/**
 * The shares of each villager in their village's cooperative. Everybody who is registered there and at least 8 years
 * old has some, older people more.
 */
export const shares = table('shares', CollectiveShareDto, () => pilotVillages.flatMap(({ code }, village) => {
  // Prices are matched to `pilotVillages` by position. A further pilot village needs a further
  // price here, or its `shareCapital` becomes "NaN", and it needs a cooperative with its code, or
  // seeding fails.
  const price = prices[village]!
  const cooperative = cooperatives.all.find(({ collectiveCode }) => collectiveCode === code)!
  return people
    .filter(person => person.area === code && person.isCancellation === residence.registered && person.age >= 8)
    .map((person) => {
      // A person aged 43 gets 5 + 4 = 9 shares, split into 5.85 for population and 3.15 for age.
      // At a price of 102.73 the capital is 924.57. Those aged 8 or 9 get 5 shares.
      const count = 5 + Math.floor(person.age / 10)
      return {
        collectiveId: cooperative.collectiveId,
        collectiveName: cooperative.collectiveName,
        realName: person.realName,
        idCard: person.paperNumber,
        familyNo: person.familyNo,
        populationShares: (count * 0.65).toFixed(2),
        groupedAgeShares: (count * 0.35).toFixed(2),
        totalShares: String(count),
        perShareAmount: { value: String(price) },
        shareCapital: (count * price).toFixed(2),
        date: '2019-01-01&2048-12-31',
      }
    })
}))

/**
 * Takes the plain id, while rows hold it wrapped in an object with `value`. An id without shares
 * gives an empty list.
 */
const sharesOf = (id: string) => shares.all.filter(({ collectiveId }) => collectiveId?.value === id)
function sum(
  rows: CollectiveShareDto.AsObject[],
  field: 'totalShares' | 'shareCapital' | 'populationShares' | 'groupedAgeShares',
) {
  // The stored fields are decimal strings, so without `Number` the `+` would join them as text.
  return rows.reduce((sum, row) => sum + Number(row[field]), 0)
}

/**
 * Computes the figures of one cooperative from its rows. `holderCount` counts households by
 * distinct `familyNo`, so a family with three shareholders adds 1 there and 3 to `personCount`.
 */
function totals(id: string) {
  const cooperative = cooperatives.get(id)
  const rows = sharesOf(id)
  // `shareMoney` is the average value of a share, weighted by holdings: 9 and 5 shares worth
  // 924.57 and 513.65 give 1438.22 / 14 = 102.73. Without any shares it is 0, because 0 / 0 would
  // be NaN.
  const [shareCount, shareMoneySum] = [sum(rows, 'totalShares'), sum(rows, 'shareCapital')]
  return {
    holderCount: new Set(rows.map(({ familyNo }) => familyNo)).size,
    personCount: rows.length,
    shareCount: Math.round(shareCount),
    shareMoney: shareCount ? Math.round(shareMoneySum / shareCount * 100) / 100 : 0,
    shareMoneySum: Math.round(shareMoneySum * 100) / 100,
    name: areaName(cooperative.collectiveCode),
    collectiveId: id,
  }
}

/**
 * Refuses users who may not list a cooperative's shareholders. Town heads may also list those in other towns, because
 * the overview of the county links to these lists.
 */
function needOverview(user: User, collectiveId = '') {
  // Town heads skip only the check of the area below. This permission is required of them too.
  user.need('qelt:person_manager:menu')
  const { collectiveCode } = cooperatives.get(collectiveId)
  if (!user.is('towns'))
    user.within(collectiveCode)
}

/**
 * A user without an identity on record owns no shares, because undefined equals no identity
 * number.
 */
const isOwn = (user: User, idCard: string) => idCard === identities.peek(user.userId)?.idCard

/** Hides the private numbers in a record from everybody but the shareholder and the cadres of their village. */
function shownTo(user: User, share: CollectiveShareDto.AsObject) {
  // The name is spread last, so that a renamed cooperative shows its present name and not the copy
  // stored with the share.
  const { collectiveName, collectiveCode } = cooperatives.get(share.collectiveId)
  return { ...isOwn(user, share.idCard) || user.looksAfter(collectiveCode) ? share : concealed(share), collectiveName }
}

/** Converts the form's request to stored fields. A missing number becomes 0, a missing date keeps its stored value. */
function holding(req: CollectiveShare.AsObject, formerPeriod = '&') {
  const fields = ['populationShares', 'groupedAgeShares', 'totalShares', 'shareCapital'] as const
  // One bad field refuses the whole request. `Number.isFinite` also rejects NaN and infinity.
  if (!fields.every(field => Number.isFinite(req[field]) && req[field] >= 0))
    throw new Failure(3, '股份和股金应为不小于0的数字')
  // The default "&" splits into two empty dates, for a new share without a period. If
  // "2019-01-01&2048-12-31" is stored and only the end 2030-06-30 is sent, the result is
  // "2019-01-01&2030-06-30".
  const [formerStart, formerEnd] = formerPeriod.split('&')
  const [start, end] = [(req.shareStartTime || formerStart)!, req.shareEndTime || formerEnd]
  // Comparing the dates as text works only while they are written as year, month and day with
  // leading zeros. Without an end the period is open and not checked; equal dates pass.
  if (end && start > end)
    throw new Failure(3, '持股结束时间不能早于开始时间')
  return { ...Object.fromEntries(fields.map(field => [field, String(req[field])])), date: `${start}&${end}` }
}

printAtStart((site) => {
  const forms = `${site}/#/pages/cooperation/villageProfile/stockManage/editPage`
  const { shareId, collectiveId } = shares.all[0]!
  return [
    `Edit a shareholder (test3): ${forms}/editStockManage?editId=${shareId!.value}`,
    `Edit a cooperative (test3): ${forms}/editVillage?id=${collectiveId!.value}`,
    `Edit the cooperatives' introduction (test1): ${forms}/editProfile`,
  ].join('\n')
})

export default serve(collectiveService, {
  findVillageMessage: () => ({
    resultList: pilotCooperatives().map(({ collectiveId }) => totals(collectiveId!.value)),
  }),
  findOneVillageMessage: ({ value }) => ({ resultList: [totals(value)] }),

  findShareRatio({ value }) {
    const rows = sharesOf(value)
    const [population, age] = [sum(rows, 'populationShares'), sum(rows, 'groupedAgeShares')]
    // Without shares the division below would give NaN, so the reply stays empty.
    if (!population && !age)
      return {}
    // Only one ratio is rounded and the other is the rest, so that both add up to 100. With age
    // shares of 1 in 3 this is 333, which gives 33.3 and 66.7.
    const perMille = Math.round(age / (population + age) * 1000)
    return {
      resultList: [
        { shareName: '劳龄股', shareRatio: String(perMille / 10) },
        { shareName: '人口股', shareRatio: String((1000 - perMille) / 10) },
      ],
    }
  },

  // Picks four fields and leaves out the identity number, so these rows need no `shownTo`.
  findPersonList({ value }, { user }) {
    needOverview(user, value)
    return {
      resultList: sharesOf(value).map(({ shareId, realName, totalShares, shareCapital }) => ({
        shareId: shareId?.value,
        realName,
        totalShares,
        shareCapital,
      })),
    }
  },

  findCollectiveSharePage(req, { user }) {
    needOverview(user, req.collectiveId?.value)
    return pageOf(
      shares.find(req, { collectiveId: 'equal', realName: 'contains' }, '-').map(share => shownTo(user, share)),
      req,
    )
  },

  findCollectiveShareById({ value }, { user }) {
    const share = shares.get(value)
    // The share has to be loaded first, because only its `idCard` tells whether the caller owns
    // it. Owners need no permission.
    if (!isOwn(user, share.idCard))
      needOverview(user, share.collectiveId?.value)
    return shownTo(user, share)
  },

  /** Finds shares by identity number: the caller's own, or for cadres also those of people in their area. */
  findCollectiveShareByModel({ value }, { user }) {
    const isOther = !!value && !isOwn(user, value)
    if (isOther)
      user.need('qelt:person_manager:menu')
    // For somebody else's number, a match outside the caller's area is passed over. The reply is
    // then the same empty one as for a person without shares.
    const share = shares.all.find(({ idCard, collectiveId }) =>
      idCard === value && (!isOther || user.looksAfter(cooperatives.get(collectiveId).collectiveCode)),
    )
    return share ? shownTo(user, share) : {}
  },

  saveCollectiveShare(req, { user }) {
    const { collectiveId, collectiveName, collectiveCode } = keptBy(user, req.collectiveId?.value)
    const person = villagerNamed(req.realName, req.idCard)
    // This also covers the case that `villagerNamed` finds nobody, since undefined differs from
    // the code.
    if (person?.area !== collectiveCode)
      throw new Failure(3, '请选择本村的村民')
    // Compares identity numbers, because two villagers can have the same name. The check is
    // limited to this cooperative.
    if (shares.where({ collectiveId, idCard: person.paperNumber }).all.length)
      throw new Failure(6, '该村民已是本合作社的股民')
    // Name, number and family come from the villager's record, not from the request. `holding`
    // runs before `add`, so refused numbers leave the table as it was.
    shares.add({
      collectiveId,
      collectiveName,
      realName: person.realName,
      idCard: person.paperNumber,
      familyNo: person.familyNo,
      ...holding(req),
    })
  },

  updateCollectiveShare(req, { user }) {
    const share = shares.get(req.shareId)
    // The cooperative is read from the stored share, so the `collectiveId` in the request has no
    // influence. Of the request, only the four numbers and the period are taken over.
    keptBy(user, share.collectiveId?.value)
    Object.assign(share, holding(req, share.date))
  },
})
