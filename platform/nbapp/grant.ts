/*
 * Reports how far the yearly payout has come, with one handler for each step from the creation of
 * the subsidy to the feedback of the bank. The dates of the steps are fixed days in the requested
 * year, while the progress is worked out anew from the states of the farmers' records at each
 * call. Most handlers come from `step`; the ones with tables add rows from `byArea`, where
 * `isCity` chooses the grouping.
 */
import type { SubsidyRecord } from './records'
import { grouping, recordState } from '@codes/nbapp'
import { nbAppService } from '@proto/nbapp/service'
import { areaName, PROVINCE } from '../county'
import { serve } from '../serve'
import { DEFAULT_YEAR, farmersIn, isIssued, money, MU, percent, subsidyArea, sum, yuanText } from './records'
import { byArea, payout } from './statistics'

interface Period { year: string, area: string }

/**
 * The keys are lengths of area codes: the first 6 characters of a village's code are its county.
 * `progress` uses the same number to cut the code and to name the level.
 */
const levelNames = { 4: '市', 6: '县', 9: '乡镇', 12: '村' }
type Level = keyof typeof levelNames
type Test = (record: SubsidyRecord) => boolean

const isCollected: Test = ({ state }) => state !== recordState.collecting
/**
 * Builds on `isCollected`, so a record that passes here has passed the earlier test too.
 */
const isAudited: Test = record => isCollected(record) && record.state !== recordState.inReview
/**
 * An empty year falls back to `DEFAULT_YEAR`.
 */
const dateOf = ({ year }: Period, day: string) => `${year || DEFAULT_YEAR}-${day}`

/**
 * Counts the areas of this level that have finished a step of the payout. An area has finished when at least 95% of its
 * records pass `test`.
 */
function progress(req: Period, level: Level, test: Test) {
  const parts = new Map<string, SubsidyRecord[]>()
  for (const record of farmersIn(req)) {
    const code = record.area.slice(0, level)
    // Stores a new list for a code seen for the first time and puts the old one back otherwise, so
    // that `get` finds a list in either case.
    parts.set(code, parts.get(code) ?? []).get(code)!.push(record)
  }
  // Of 20 records 19 are enough, since 20 * 0.95 = 19. Of 10 records all must pass, because 9 is
  // less than 9.5; one open record thus holds back any area with fewer than 20.
  const finish = [...parts.values()].filter(rows => rows.filter(test).length >= rows.length * 0.95).length
  return {
    areaType: levelNames[level],
    finish,
    unfinish: parts.size - finish,
    count: parts.size,
    ratio: percent(finish, parts.size),
  }
}

/**
 * Returns a handler for a step on the given month and day. Without levels its list is empty, and
 * the reply is in effect just the date.
 */
function step(day: string, levels: Level[] = [], test = isAudited) {
  return (req: Period) => ({ date: dateOf(req, day), listList: levels.map(level => progress(req, level, test)) })
}

/**
 * A record that is still being collected or in review counts towards the amount due but not
 * towards the amount released, so it lowers the ratio.
 */
function releases(req: Period, isCity: string, day: string) {
  return byArea({ ...req, isCity }).map(({ areaCode, areaName, rows }) => {
    const [due, released] = [sum(rows, money), sum(rows.filter(isAudited), money)]
    return {
      area: areaCode,
      areaName,
      xdYffamt: yuanText(due),
      xdAmt: yuanText(released),
      xdRatio: percent(released, due),
      fundDate: dateOf(req, day),
    }
  })
}

export default serve(nbAppService, {
  createBonus: step('01-02'),
  searchFile: step('01-03'),
  createNotice: step('01-04'),
  // Calls the handler from `step` at once with the same request and adds the table of counties to
  // its reply. The table counts records by the same test as the progress list.
  djTable: req => ({
    ...step('01-08', [6, 9, 12], isCollected)(req),
    xzsblistList: byArea({ ...req, isCity: grouping.counties }).map(({ areaCode, areaName, rows }) => ({
      area: areaCode,
      areaName,
      ybhs: rows.length,
      wchs: rows.filter(isCollected).length,
      gdSubsidyArea: (sum(rows, subsidyArea) / MU).toFixed(2),
      bonusMoney: yuanText(sum(rows, money)),
    })),
  }),
  qcTable: step('01-12', [9, 12], isCollected),
  publicTable: step('01-15', [9, 12]),
  townReport: step('01-22', [9]),
  countyReview: step('01-25', [6]),
  countyReport: step('01-28', [6]),
  cityReview: step('02-10', [4]),
  cityReport: step('02-14', [4]),
  provinceReview: step('03-02', [4]),
  fundPlan: step('03-20', [6]),
  fundDownload: step('04-08', [4, 6]),
  provinceRelease: req => ({ ...step('04-08', [4])(req), xdlistList: releases(req, grouping.cities, '04-08') }),
  // Written out instead of using `step`, because the progress list has another name in this reply.
  // The same goes for `pushBank`.
  cityRelease: req => ({
    date: dateOf(req, '04-22'),
    finishlistList: [progress(req, 6, isAudited)],
    xdlistList: releases(req, grouping.counties, '04-22'),
  }),
  countyRelease: step('05-11', [9]),
  pushBank: req => ({
    date: dateOf(req, '06-05'),
    finlistList: [progress(req, 6, isAudited)],
    xdlistList: releases(req, grouping.counties, '06-05'),
  }),
  // Looks at money that has been paid out, by way of `payout`, whereas the release steps above
  // look at the state of the review.
  feedBack: req => ({
    date: dateOf(req, '08-28'),
    fklistList: byArea({ ...req, isCity: grouping.counties }).map(({ areaCode, areaName, rows }) => {
      const { due, issued, people, paidPeople, moneyRatio, peopleRatio } = payout(rows)
      const households = { finishHs: String(paidPeople), unHs: String(people - paidPeople), hsRatio: peopleRatio }
      return {
        area: areaCode,
        areaName,
        countMoney: yuanText(due),
        finishMoney: yuanText(issued),
        unMoney: yuanText(due - issued),
        moneyRatio,
        ...households,
      }
    }),
  }),

  getOneSpeed(req) {
    const rows = farmersIn(req)
    const { due, issued, people, paidPeople, moneyRatio, peopleRatio } = payout(rows)
    // Counts the records past review, whether or not their money has arrived. The people who were
    // paid come from `payout`.
    const sent = rows.filter(isAudited).length
    // `date` is the last of the issue dates in text order, and undefined as long as nothing has
    // been issued.
    return {
      areaName: areaName(req.area || PROVINCE),
      date: rows.filter(isIssued).map(({ issueDate }) => issueDate).sort().at(-1),
      money: yuanText(due),
      issueMoney: yuanText(issued),
      surplusMoney: yuanText(due - issued),
      moneyRatio,
      registerPeople: String(people),
      issuePeople: String(sent),
      issueSuccessPeople: String(paidPeople),
      surplusPeople: String(people - paidPeople),
      lockPeople: String(people - sent),
      peopleRatio,
    }
  },
})
