/*
 * Computes the subsidy figures of the nbapp service from the records that `farmersIn` finds for a
 * year and an area. Most replies are built in the same way: `byArea` splits the scope into smaller
 * areas, `payout` or `sum` reduces their records to numbers, and the handler turns these into
 * text. Until then money stays in fen and land in fractions of a mu (`MU` to one mu), so sums and
 * comparisons come before rounding to display units. Nothing is cached, so each request reads the
 * records again.
 */
import type { Measure, Scope, SubsidyRecord } from './records'
import { grouping, sorting } from '@codes/nbapp'
import { nbAppService } from '@proto/nbapp/service'
import { areaName, areas, areasBelow, PROVINCE } from '../county'
import { serve } from '../serve'
import { pageOf } from '../table'
import { seenBy } from './access'
import {
  confirmArea,
  farmersIn,
  intoArea,
  isIssued,
  money,
  MU,
  muText,
  outArea,
  percent,
  subsidyArea,
  sum,
  yuanText,
} from './records'

/**
 * Groups the farmers' subsidy records by the areas one level below `area`, for example a county's by town. For a
 * province, `isCity` chooses between cities and counties.
 */
export function byArea({ year, area, isCity = grouping.cities }: Scope & { isCity?: string }) {
  // An empty area stands for the whole province.
  const code = area || PROVINCE
  // `isCity` counts only for the whole province. For a smaller area it is ignored, and the next
  // level down is used.
  const parts = code === PROVINCE && isCity === grouping.counties
    ? areas.filter(({ code }) => code.length === 6)
    : areasBelow(code)
  // Areas without records are dropped, so callers get no empty `rows`, but the list itself can be
  // empty.
  return parts
    .map(({ code, name }) => ({ areaCode: code, areaName: name, rows: farmersIn({ year, area: code }) }))
    .filter(({ rows }) => rows.length)
}

/**
 * Returns the given array itself if there is nothing to sort, otherwise a sorted copy. A sort
 * value other than ascending means descending: for measures 300 and 500 the difference -200
 * becomes 200, which puts 500 first. Rows with equal measures keep their order.
 */
export function sorted<Row>(rows: Row[], sort: string, measure: (row: Row) => number) {
  return sort === sorting.none || !sort
    ? rows
    : rows.toSorted((a, b) => (measure(a) - measure(b)) * (sort === sorting.ascending ? 1 : -1))
}

/**
 * The year is text, so "2021" is turned into a number and back to get "2020".
 */
const lastYearMoney = (year: string, area: string) => sum(farmersIn({ year: String(Number(year) - 1), area }), money)
/**
 * `yuanText` expects fen, so dividing first makes its result read in units of 10,000 yuan:
 * 123,456,789 fen become 12,346 and then 123.46.
 */
const tenThousandYuan = (fen: number) => yuanText(Math.round(fen / 10_000))
/**
 * Starts from 0, which is therefore the result for an empty list.
 */
const most = (rows: SubsidyRecord[], measure: Measure) => rows.reduce((most, row) => Math.max(most, measure(row)), 0)
/**
 * Returns 0 for an empty list, where the division would give NaN. The result is rounded to whole
 * fen or whole land units.
 */
const mean = (rows: SubsidyRecord[], measure: Measure) => rows.length ? Math.round(sum(rows, measure) / rows.length) : 0
const twoPlaces = (area: number) => (area / MU).toFixed(2)
/**
 * Adds both directions instead of offsetting them: 3 mu taken over and 2 mu given away count as 5.
 */
const transferred: Measure = record => intoArea(record) + outArea(record)

/**
 * Adds up the subsidies in these records: all of them (`due`, for `people` households), and those already paid
 * (`issued`, for `paidPeople` households).
 */
export function payout(rows: SubsidyRecord[]) {
  // The paid records are a subset of `rows`, so both ratios compare a part with its whole, the
  // part being the first argument of `percent`.
  const paid = rows.filter(isIssued)
  const [due, issued] = [sum(rows, money), sum(paid, money)]
  return {
    due,
    issued,
    people: rows.length,
    paidPeople: paid.length,
    moneyRatio: percent(issued, due),
    peopleRatio: percent(paid.length, rows.length),
  }
}

/**
 * Counts the households in five ranges of `measure`, each `width` wide; the last has no upper limit. The counts are in
 * units of 10,000.
 */
function bands(rows: SubsidyRecord[], measure: Measure, width: number, name: string) {
  // A value on a boundary belongs to the higher range. With a width of 20,000, 20,000 falls into
  // range 1 (B), 45,000 into 2 (C), and 120,000 would be 6 but is capped at 4 (E).
  const count = (band: number) => rows.filter(row => Math.min(4, Math.floor(measure(row) / width)) === band).length
  // The quotient is not rounded, so small counts survive: 25 households become "0.0025".
  return Object.fromEntries(Array.from('ABCDE', (letter, band) => [name + letter, String(count(band) / 10_000)]))
}

/**
 * The province's counties, ranked by when they reported their subsidy data. Most of them are invented for this list,
 * because `areas` has only a few.
 */
function reports(year: string) {
  // Ten first characters times nine second ones give 90 names.
  const others = [...'安平永清长乐新宁广德'].flatMap(first => Array.from('山川泉原林湖城阳河', second => `${first}${second}县`))
  const cities = areasBelow(PROVINCE)
  // The invented counties are dealt out to the cities in turn. The city's code must come first,
  // because the city is later looked up by the first four characters. The suffix runs from 30 to
  // 89 and then starts again.
  const counties = others.map((name, index) => ({
    code: `${cities[index % cities.length]!.code}${30 + index % 60}`,
    name,
  }))
  // Puts the counties from `areas` at indexes 2, 23, 44 and so on. This must happen before the
  // next step, which derives rank and date from the position.
  areas.filter(({ code }) => code.length === 6).forEach((county, index) => counties.splice(2 + index * 21, 0, county))
  // Four counties report per day from 4 January, at 10:30, 12:30, 14:30 and 16:30. Index 5, for
  // example, gets rank 6 and 5 January, 12:30.
  return counties.map(({ code, name }, index) => ({
    code,
    ranking: String(index + 1),
    city: name,
    country: areaName(code.slice(0, 4)),
    date: `${year || '2020'}-01-${String(4 + Math.floor(index / 4)).padStart(2, '0')} ${10 + index % 4 * 2}:30`,
  }))
}

export default serve(nbAppService, {
  getAllCodeStatistics(req) {
    const rows = farmersIn(req)
    return {
      gdConfirmAreaCount: Math.round(sum(rows, confirmArea) / MU),
      gdSubsidyAreaCount: Math.round(sum(rows, subsidyArea) / MU),
      bonusMoneyCount: Math.round(sum(rows, money) / 100),
      lastYearBonusMoney: Math.round(lastYearMoney(req.year, req.area) / 100),
    }
  },

  /** Returns land in units of 10,000 mu and money in units of 10,000 yuan, because the chart 区划统计 labels them so. */
  getCodeStatistics: req => ({
    resultsList: sorted(byArea(req), req.sort, ({ rows }) => sum(rows, money)).map(({ rows, ...area }) => ({
      ...area,
      gdConfirmAreaCount: Math.round(sum(rows, confirmArea) / MU / 10_000),
      gdSubsidyAreaCount: Math.round(sum(rows, subsidyArea) / MU / 10_000),
      bonusMoneyCount: Math.round(sum(rows, money) / 100 / 10_000),
    })),
  }),

  getCodeStatisticsByArea(req) {
    // The totals come from all records and not from the rounded rows, so rounding errors do not
    // add up. Last year's total also includes areas that have no row because they have no records
    // this year.
    const all = farmersIn(req)
    return {
      resultsList: byArea(req).map(({ rows, ...area }) => ({
        ...area,
        gdConfirmAreaCount: twoPlaces(sum(rows, confirmArea)),
        gdSubsidyAreaCount: twoPlaces(sum(rows, subsidyArea)),
        bonusMoneyCount: yuanText(sum(rows, money)),
        lastYearBonusMoney: yuanText(lastYearMoney(req.year, area.areaCode)),
      })),
      name: '合计',
      confirmAreaSum: twoPlaces(sum(all, confirmArea)),
      subsidyAreaSum: twoPlaces(sum(all, subsidyArea)),
      bonusMoneySum: yuanText(sum(all, money)),
      lastYearBonusSum: yuanText(lastYearMoney(req.year, req.area)),
    }
  },

  // Each record passes through `seenBy`, which decides what this user gets to see of it. The
  // fields after the spread replace those of the same name.
  getPersonStatic(req, { user }) {
    // The page size must match the divisor in `pageCount`: 23 records make 3 pages.
    const { resultsList, curPage, recordCount } = pageOf(farmersIn(req), { curPage: req.pageNum, pageSize: 10 })
    return {
      curPage,
      pageCount: Math.ceil(recordCount / 10),
      personStaticResList: resultsList.map(record => ({
        ...seenBy(user, record),
        areaCode: record.area,
        gdConfirmArea: muText(confirmArea(record)),
        gdSubsidyArea: muText(record.subsidyArea),
        bonusMoney: yuanText(record.money),
        gdChangeIntoArea: muText(intoArea(record)),
        gdChangeOutArea: muText(outArea(record)),
      })),
    }
  },

  getIssueMax(req) {
    // An area with a 12-character code is not split further and is the only candidate. For the
    // whole province, counties compete rather than cities.
    const parts = req.area.length === 12
      ? [{ areaName: areaName(req.area), rows: farmersIn(req) }]
      : byArea({ ...req, isCity: grouping.counties })
    const [first] = sorted(
      parts.map(({ rows, areaName }) => ({ areaName, ...payout(rows) })),
      sorting.descending,
      ({ issued }) => issued,
    )
    // `first` is undefined if no area below has records. A 12-character area without records still
    // gives an entry, with zero amounts.
    return first
      ? { areaName: first.areaName, issuedMoney: yuanText(first.issued), issuedPeople: String(first.paidPeople) }
      : {}
  },

  getBonusDetailStatic(req) {
    const rows = farmersIn(req)
    const { due, issued, people, paidPeople, moneyRatio, peopleRatio } = payout(rows)
    // The first six characters of an area code identify the county, so records from several of its
    // towns count once.
    const counties = (rows: SubsidyRecord[]) => new Set(rows.map(({ area }) => area.slice(0, 6))).size
    return {
      issuePeopleCount: String(people),
      issueMoneyCount: yuanText(due),
      issuedPeopleCount: String(paidPeople),
      issuedMoneyCount: yuanText(issued),
      issueMoneyRatio: moneyRatio,
      issuePeopleRatio: peopleRatio,
      countryCount: counties(rows),
      issueCountryCount: counties(rows.filter(isIssued)),
      bankCount: new Set(rows.map(({ bankType }) => bankType)).size,
    }
  },

  getBankStatic(req) {
    const paid = farmersIn(req).filter(isIssued)
    const bankNames = new Set(paid.map(({ bankType }) => bankType))
    // Amounts stay numeric here, because they are ranked by exact fen before being rounded to
    // units of 10,000 yuan.
    const banks = Array.from(bankNames, bankName => ({
      bankName,
      fen: sum(paid.filter(({ bankType }) => bankType === bankName), money),
    }))
    return {
      bankStaticResList: sorted(banks, sorting.descending, ({ fen }) => fen).map(({ bankName, fen }) => ({
        bankName,
        moneyCount: tenThousandYuan(fen),
      })),
    }
  },

  /**
   * Returns for each area the sum of the subsidies, and how much of it has been paid. `issState` "1" counts only paid
   * subsidies, "2" only unpaid ones.
   */
  getBonusDetail(req) {
    // Codes of up to four characters, the province and its cities, get units of 10,000 yuan;
    // smaller areas get yuan.
    const moneyText = req.area.length > 4 ? yuanText : tenThousandYuan
    // With "1" the sum due equals the sum paid, and with "2" the sum paid is 0. Any other value
    // keeps all records.
    const figuresOf = (rows: SubsidyRecord[]) =>
      payout(rows.filter(row => req.issState === '1' ? isIssued(row) : req.issState !== '2' || !isIssued(row)))
    const all = figuresOf(farmersIn(req))
    return {
      bonusDetailResList: byArea(req).map(({ rows, ...area }) => {
        // The filter runs after `byArea`, so an area stays in the list with zeros even if none of
        // its records match.
        const { due, issued, people, paidPeople, moneyRatio, peopleRatio } = figuresOf(rows)
        return {
          ...area,
          moneyCount: moneyText(due),
          issueMoneyCount: moneyText(issued),
          moneyRatio,
          peopleCount: people,
          issuePeopleCount: paidPeople,
          peopleRatio,
        }
      }),
      name: '合计',
      moneySum: moneyText(all.due),
      issueMoneySum: moneyText(all.issued),
      moneyRatioAvg: all.moneyRatio,
      peopleSum: String(all.people),
      issuePeopleSum: String(all.paidPeople),
      peopleRatioAvg: all.peopleRatio,
    }
  },

  getPersonDetailStatic(req) {
    const rows = farmersIn(req)
    // Also used to find the record behind `detailId`: the first one with this amount, or none if
    // there are no records.
    const mostMoney = most(rows, money)
    return {
      averageArea: twoPlaces(mean(rows, subsidyArea)),
      averageMoney: yuanText(mean(rows, money)),
      maxGdSubsidyArea: twoPlaces(most(rows, subsidyArea)),
      maxBonusMoney: yuanText(mostMoney),
      gdChangeIntoAreaCount: twoPlaces(sum(rows, intoArea)),
      gdChangeOutAreaCount: twoPlaces(sum(rows, outArea)),
      detailId: rows.find(row => row.money === mostMoney)?.detailId,
    }
  },

  getPersonDetail: req => ({
    personDetailResList: byArea(req).map(({ rows, ...area }) => ({
      ...area,
      avgGdSubsidyArea: twoPlaces(mean(rows, subsidyArea)),
      avgMoneyCount: yuanText(mean(rows, money)),
      avgChangeArea: twoPlaces(mean(rows, transferred)),
      maxGdSubsidyArea: twoPlaces(most(rows, subsidyArea)),
      maxMoneyCount: yuanText(most(rows, money)),
      maxChangeArea: twoPlaces(most(rows, transferred)),
    })),
  }),

  // The money ranges are 200 yuan wide, the last starting at 800 yuan; the land ranges are 5 mu
  // wide, the last starting at 20 mu. Each household appears once in either set.
  getFarmerStatic: req => ({
    ...bands(farmersIn(req), money, 200 * 100, 'moneyPeople'),
    ...bands(farmersIn(req), subsidyArea, 5 * MU, 'areaPeople'),
  }),

  // Ranking 0 selects all reports, 1 the first 40, 2 the next 40 and 3 the rest; index 45 gives
  // floor(1.125) + 1 = 2. The index is the position in the whole province's list, even if an area
  // is chosen. Longer area codes are cut to their county, and an empty one matches everything.
  getReportCondition: ({ year, areaCode, ranking }) => ({
    listList: reports(year).filter((report, index) =>
      report.code.startsWith(areaCode.slice(0, 6))
      && [0, Math.min(3, Math.floor(index / 40) + 1)].includes(Number(ranking)),
    ),
  }),
})
