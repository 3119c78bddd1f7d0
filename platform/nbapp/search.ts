/*
 * Finds subsidy records by a quick search, by a paged search with ranges, or for one person. All
 * three handlers filter the same shared records and pass each result through `seenBy` with the
 * signed-in user before they add the texts for display. For `myBonusDetail`, `personOf` first
 * settles whose identity number may be looked up.
 */
import type { MyBonusDetailReq } from '@proto/nbapp'
import type { User } from '../users'
import { nbAppService } from '@proto/nbapp/service'
import { placeName } from '../county'
import { identities } from '../identities'
import { serve } from '../serve'
import { pageOf } from '../table'
import { isSameHousehold, villagerOf, villagers } from '../zara/villagers'
import { isFoundBy, seenBy } from './access'
import { allRecords, DEFAULT_YEAR, farmersIn, farmsIn, isIssued, MU, muText, yuanText } from './records'

/** The maximum number of results of `nbBonusSearch`, which has no pages. */
const MOST = 100

/** Whether a figure is in one of the selected ranges, such as "0", "300元以下", "300-600元" or "5000元以上". */
function isInRanges(ticks: string, figure: number) {
  // An empty selection accepts every figure. Otherwise one matching range is enough.
  return !ticks || ticks.split(',').some((tick) => {
    // "300-600元" gives 300 and 600, and a lone "0" leaves `to` undefined.
    const [from, to] = (tick.match(/\d+/g) ?? []).map(Number) as [number, number]
    if (tick.endsWith('以下'))
      return figure < from
    // The lower bound belongs to a range and the upper one does not, so 600 falls in "600元以上" but
    // not in "300-600元". A single number has to match exactly.
    return tick.endsWith('以上') ? figure >= from : to ? figure >= from && figure < to : figure === from
  })
}

/**
 * Returns the identity number of the person that a request is about: the user, a member of their household or,
 * for cadres, anybody in their area. Household members are found by name, because the app does not know their
 * identity numbers.
 */
function personOf({ realName, idCard }: MyBonusDetailReq.AsObject, user: User) {
  const own = identities.peek(user.userId)?.idCard
  // A request that names nobody, or gives the user's own number, needs no search among the
  // villagers.
  if ((!realName && !idCard) || idCard === own)
    return own
  const self = villagerOf(user)
  // The name must match in both cases, and a number counts only in an area that the user looks
  // after. Without a match the result is undefined.
  return villagers.all.find(other => other.realName === realName
    && (isSameHousehold(other, self) || (other.paperNumber === idCard && user.looksAfter(other.area))))?.paperNumber
}

export default serve(nbAppService, {
  nbBonusSearch({ searchMessage, areaCode }, { user }) {
    // Years are compared as text, which works because they all have four digits. This leaves out
    // 2019.
    const found = allRecords().filter(record =>
      record.year >= DEFAULT_YEAR && record.area.startsWith(areaCode) && isFoundBy(searchMessage, record),
    )
    return {
      resultsList: found.slice(0, MOST).map(record => ({
        ...seenBy(user, record),
        bonusType: record.bonusName,
        bankMessage: record.bankType,
        area: placeName(record.area),
        areaCode: record.area,
        bonusMoney: yuanText(record.money),
      })),
    }
  },

  nbSeniorSearch(req, { user }) {
    const scope = { year: DEFAULT_YEAR, area: req.areaCode }
    // No selection means both kinds. Farmers come before farms in the result.
    const kinds = req.object ? req.object.split(',') : ['农户', '农场']
    const found = [
      ...kinds.includes('农户') ? farmersIn(scope) : [],
      ...kinds.includes('农场') ? farmsIn(scope) : [],
    ].filter(record =>
      isFoundBy(req.searchText, record)
      && isInRanges(req.bonusMoney, record.money / 100)
      && isInRanges(req.bonusArea, record.subsidyArea / MU),
    )
    // The page size of 10 must agree with the divisor in `pageCount`: 21 results give 3 pages.
    const { resultsList, curPage } = pageOf(found, { curPage: req.curPage, pageSize: 10 })
    return {
      curPage,
      count: found.length,
      pageCount: Math.ceil(found.length / 10),
      resultsList: resultsList.map(record => ({
        ...seenBy(user, record),
        realName: record.farm?.farmName ?? record.realName,
        bankMessage: record.bankType,
        bonusArea: muText(record.subsidyArea),
        bonusMoney: yuanText(record.money),
        area: placeName(record.area),
        areaCode: record.area,
      })),
    }
  },

  myBonusDetail(req, { user }) {
    const idCard = personOf(req, user)
    // An undefined `idCard` matches no record, so the list is then empty. For `state`, "1" selects
    // issued records, "2" those in any other state, and "" or "0" all of them.
    const found = allRecords().filter(record => record.idCard === idCard
      && (!req.year || record.year === req.year)
      && ['', '全部', record.bonusName].includes(req.bonusType)
      && ['', '0', isIssued(record) ? '1' : '2'].includes(req.state))
    return {
      resultsList: found.map(record => ({
        ...seenBy(user, record),
        date: record.modifyDate,
        areaCode: record.area,
        bankName: record.bankType,
        money: yuanText(record.money),
      })),
    }
  },
})
