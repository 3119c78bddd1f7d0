/*
 * Serves the villages' cooperatives and lets authorised users update them. Reads pass each row
 * through `shownTo`, which decides by the row's area whether the user sees it in full. Updates go
 * through `keptBy` for permission, then check the input, and only then write to the row.
 */
import type { User } from '../users'
import { CollectiveEconomyDto } from '@proto/collective'
import { collectiveService } from '@proto/collective/service'
import { isPilot, placeName, villageId, villages } from '../county'
import { Failure } from '../failure'
import { picture } from '../files'
import { maskNumber } from '../identity-number'
import { people } from '../people'
import { concealed } from '../privacy'
import { randomFrom } from '../random'
import { serve } from '../serve'
import { pageOf, table } from '../table'

/**
 * Takes whole yuan, because it simply appends the decimals: 35000 becomes "35000.00".
 */
const yuan = (amount: number) => ({ value: `${amount}.00` })

/** The villages' cooperatives. The last village has none: for it the app shows "暂无合作社信息". */
export const cooperatives = table('cooperatives', CollectiveEconomyDto, () =>
  villages.slice(0, -1).map(({ code, name }, index) => {
    // The manager is the first head of a household in the village, so each village listed here
    // needs one in the register.
    const manager = people.find(person => person.area === code && person.relationShip === '01')!
    const income = randomFrom(24 + index).between(12, 90) * 10000
    // The remainder keeps the month between 1 and 9, so the fixed "0" is right. Index 6 gives
    // 2017-07-18, and its `term` ends ten years later, on 2027-07-18.
    const establishDate = `${2016 + index % 5}-0${1 + index % 9}-18`
    return {
      villageId: villageId(code),
      area: code,
      collectiveName: `${name}股份经济合作社`,
      collectiveCode: code,
      creditCode: `N2${code}${String(index).padStart(4, '0')}`,
      economyManager: manager.realName,
      corporateIdCard: maskNumber(manager.paperNumber),
      corporatePhone: manager.mobilePhone,
      economyType: '股份经济合作社',
      income: yuan(income),
      villageAssetsIncome: yuan(Math.round(income * 0.3)),
      establishDate: `${establishDate} 00:00:00`,
      totalAmount: yuan(income * 6),
      isShares: true,
      cooperationScope: '土地流转、农机服务、农产品购销',
      businessScale: `本社位于${placeName(code)}，由全体村民以集体资产折股组成，主要经营${['苹果冷藏和销售', '土地托管和农机服务', '杂粮加工'][index % 3]}，收益按股分红。`,
      bankName: '农商银行',
      bankCard: `6230${String(880000000000 + index * 104729).padStart(15, '0')}`,
      state: '在业',
      term: `${establishDate}&${2026 + index % 5}${establishDate.slice(4)}`,
      moneySource: '财政补贴',
      manageGroup: 'Wenlo县农业农村局',
      picUrl: picture(`${name}合作社`),
    }
  }))

export const pilotCooperatives = () => cooperatives.all.filter(({ collectiveCode }) => isPilot(collectiveCode))

/** Hides the manager's private numbers and the bank account from everybody but the village's cadres. */
function shownTo(user: User, row: CollectiveEconomyDto.AsObject) {
  return user.looksAfter(row.collectiveCode) ? row : concealed(row)
}

/** Returns a cooperative. Refuses the call if the user may not change the cooperative and its list of shareholders. */
export function keptBy(user: User, id = '') {
  // The general permission is checked before the lookup. The area can be checked only afterwards,
  // because it comes from the row.
  user.need('qelt:stock:add')
  const cooperative = cooperatives.get(id)
  user.within(cooperative.collectiveCode)
  return cooperative
}

export default serve(collectiveService, {
  // Rows are concealed one by one, since a user may look after some of the villages on a page and
  // not others.
  findCollectiveEconomyList: (req, { user }) => pageOf(cooperatives.all.map(row => shownTo(user, row)), req),
  findCollectiveEconomyById: ({ value }, { user }) => shownTo(user, cooperatives.get(value)),

  updateCollectiveEconomy(req, { user }) {
    const { collectiveName, establishDate, economyManager, state, creditCode, moneySource, businessScale } = req
    const cooperative = keptBy(user, req.collectiveId?.value)
    // An amount with an empty value counts as not given. It skips the number check below, and the
    // assignment then clears the stored figure.
    const [income, villageAssetsIncome] = [req.income, req.villageAssetsIncome]
      .map(amount => amount?.value ? amount : undefined)
    if (!collectiveName.trim())
      throw new Failure(3, '请输入合作社名称')
    // Accepts "-12.5" and "300", but refuses "1,000" and "12.".
    if ([income, villageAssetsIncome].some(amount => amount && !/^-?\d+(?:\.\d+)?$/.test(amount.value)))
      throw new Failure(3, '收入应为数字')
    // Changes the row in place without a `save`, so it depends on `get` returning the table's own
    // row. All checks must stay above it, or a refused request would leave a half-made change. The
    // fields are listed one by one so that a request can't alter others, such as `collectiveCode`,
    // which decides who may edit.
    Object.assign(cooperative, {
      collectiveName,
      establishDate,
      economyManager,
      state,
      creditCode,
      term: req.termDate,
      moneySource,
      businessScale,
      income,
      villageAssetsIncome,
    })
  },
})
