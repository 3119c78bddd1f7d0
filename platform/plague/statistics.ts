/*
 * Computes the figures and the lists of waiting reports that cadres see for their area. Each call
 * first turns the requested code into a permitted area with cadreArea and works only with that
 * result. The numbers are counted anew for each call from clock-ins, registers, movements and
 * reports, and nothing is stored here. waitingIn feeds both the summary by kind and the list of
 * the latest reports, so the two agree on what is still waiting.
 */
import type { YqDataTotalReq } from '@proto/plague'
import type { Call } from '../serve'
import type { MoveKind } from './presence'
import { personKind, unread, vaccinationResultText } from '@codes/plague'
import { plagueService } from '@proto/plague/service'
import { areaName, areasBelow } from '../county'
import { serve } from '../serve'
import { printAtStart } from '../settings'
import { accounts } from '../users'
import { abnormalIn, notClockedIn } from './clock-ins'
import { watchedIn } from './persons'
import { movedIn, presentIn, registeredIn, residentsOf } from './presence'
import { openLogs } from './report-log'
import { cadreArea, startOfDay } from './rules'
import { supervisionIn } from './supervision'
import { awaitingReview } from './vaccination'

printAtStart(site => `Sample of a vaccination archive, which no page links to: ${site}/#/pages/epidemic/reportType`)

/** The name and phone number of a village's or town's head, or of the first person in its register if it has none. */
function headOf(area: string) {
  const role = area.length === 12 ? 'villagehead' : 'towns'
  // Takes the first account that matches. An area larger than a town has no role of its own here,
  // so it gets the first town head whose code starts with it.
  const head = accounts.all.find(account => account.roles[0] === role && account.areaCode.startsWith(area))
    ?? registeredIn(area)[0]
  return { headName: head?.realName, mobilePhone: head?.mobilePhone }
}

/**
 * Counts returns and visits but not leaves. A `daysAgo` of 1 gives yesterday's figure.
 */
function arrivals(area: string, daysAgo = 0) {
  return movedIn(area, 'back', daysAgo).length + movedIn(area, 'visit', daysAgo).length
}
/**
 * The sum of the two numbers that findSpecialAttentionNum returns separately: 2 abnormal clock-ins
 * and 1 special person give 3.
 */
const focusNum = (area: string) => abnormalIn(area).length + watchedIn(area, personKind.special).length
const monitored = (area: string) => watchedIn(area, personKind.monitored)

function overview(req: YqDataTotalReq.AsObject, { user }: Call) {
  const area = cadreArea(user, req.areaCode)
  // yestodaykeyNum takes the people who are monitored now and keeps those whose record is from
  // before today, so anybody who has left that list since yesterday is missing from it.
  return {
    areaCode: area,
    areaName: areaName(area),
    moveNum: arrivals(area),
    focusNum: focusNum(area),
    townNum: presentIn(area).length,
    keypersonNum: monitored(area).length,
    resultsList: areasBelow(area).map(({ code, name }) => ({
      ...headOf(code),
      areaName: name,
      villageNum: presentIn(code).length,
      moveNum: arrivals(code),
      yestodaymoveNum: arrivals(code, 1),
      errorNum: abnormalIn(code).length,
      yestodayerrorNum: abnormalIn(code, 1).length,
      keyNum: monitored(code).length,
      yestodaykeyNum: monitored(code).filter(person => person.createDate!.seconds < startOfDay()).length,
    })),
  }
}

/**
 * The reports in an area that its cadres have not handled yet, by kind. Keep the order of the kinds: the app's
 * noticeMenu.vue finds the icon and the page of each kind by its position.
 */
function waitingIn(area: string) {
  const logs = (kind: MoveKind) =>
    openLogs(area, kind).map(log => ({ date: log.createDate!, text: `${log.personName} ${log.reason}` }))
  // Object.entries keeps the order in which these keys are written, and findReportList sends each
  // position as orderSort.
  return Object.entries({
    监督: supervisionIn(area)
      .filter(report => report.reportState === unread)
      .map(report => ({ date: report.createDate!, text: report.questionContent })),
    返村: logs('back'),
    离村: logs('leave'),
    来访: logs('visit'),
    疫苗接种: awaitingReview(area).map(report => ({
      date: report.createDate!,
      text: `${report.realName} ${vaccinationResultText[report.inoculationResult]}`,
    })),
  })
}

export default serve(plagueService, {
  findTownDto: overview,
  findCountyDto: overview,

  findYqDataTotalByReq(req, { user }) {
    const area = cadreArea(user, req.areaCode)
    return {
      areaCode: area,
      leaderName: headOf(area).headName,
      noclockNum: notClockedIn(area).length,
      focusNum: focusNum(area),
      filesPersonNum: registeredIn(area).length,
      intensiveNum: monitored(area).length,
      inVillageNum: presentIn(area).length,
      liveNum: residentsOf(area).length,
      todayBackNum: movedIn(area, 'back').length,
      todayLeaveNum: movedIn(area, 'leave').length,
      todayVisitNum: movedIn(area, 'visit').length,
    }
  },

  findSpecialAttentionNum({ value }, { user }) {
    const area = cadreArea(user, value)
    return { noCorrectNum: abnormalIn(area).length, specialAttentionNum: watchedIn(area, personKind.special).length }
  },

  // For complaints and movement reports, the first entry is the latest, because supervisionIn and
  // openLogs sort that way. A kind with nothing waiting still gets a row, with recordNum 0 and no
  // lastDate, so the positions hold.
  findReportList: (req, { user }) => ({
    resultsList: waitingIn(cadreArea(user, req.areaCode)).map(([kind, reports], orderSort) => ({
      recordName: `${kind}上报`,
      recordNum: reports.length,
      lastDate: reports[0]?.date,
      orderSort,
    })),
  }),

  findReportTopList(req, { user }) {
    const all = waitingIn(cadreArea(user, req.areaCode)).flatMap(([reportName, reports]) =>
      reports.map(({ date, text }) => ({ date, reportName, reportContent: text })),
    )
    // The reports arrive grouped by kind, so they need one common order before the cut to five.
    // flatMap made a new array, so sorting in place changes no other list.
    return { resultsList: all.sort((a, b) => b.date.seconds - a.date.seconds).slice(0, 5) }
  },
})
