/*
 * Builds, stores and queries the reports of people who return to a village, leave it or visit it.
 * The three kinds share one record shape and one table, and kindOf tells them apart by
 * identityType and reportType. returnLogs, leaveLog and visitLog all go through logOf for the
 * common fields, and what they build is only stored once it is added to `logs`. Both the cadres'
 * lists and the handling of reports start from openLogs, so a record drops out of them when its
 * nowState is no longer open.
 */
import type { Trip, TripDetail } from '@proto/plague'
import type { Contact, MoveKind } from './presence'
import { handling, reporter, reportType, travel } from '@codes/plague'
import { resident } from '@codes/zara'
import { YqReportLogDto } from '@proto/plague'
import { daysAgo } from '../clock'
import { freshId } from '../ids'
import { table } from '../table'
import { earlierToday } from './rules'
import { absentMember, contactOf, extras, home, stranger, villager } from './seed-people'

type Traveller = Contact & { personId?: string }
interface Author { userId: string, realName: string }

interface Own {
  /** The people in this report: everybody who leaves the village together, but only one for a return or a visit. */
  persons: Traveller[]
  trip?: Trip.AsObject
  isWarn: number
}
export type Log = YqReportLogDto.AsObject & Own

/**
 * Spreads `more` last so that callers can replace the defaults: returnLogs its shared groupId,
 * visitLog the identityType. `persons` must not be empty, because the first person supplies
 * personId; a person without one gives an empty string.
 */
function logOf(author: Author, areaCode: string, persons: Traveller[], more: Partial<Log>): Partial<Log> {
  return {
    areaCode,
    persons,
    groupId: freshId(),
    personId: persons[0]!.personId ?? '',
    personName: persons.map(person => person.realName).join(','),
    identityType: reporter.villager,
    reportName: author.realName,
    createUserId: author.userId,
    ...more,
  }
}

/** Creates the records of a return to the village, one for each person. People who travel together share one trip. */
export function returnLogs(
  author: Author,
  persons: Traveller[],
  trips: Trip.AsObject[],
  villageOf: (trip: Trip.AsObject) => string,
) {
  const [groupId, sharedTripId] = [freshId(), freshId()]
  // Fewer trips than people means one shared trip: three people with one trip all get trips[0] and
  // sharedTripId, while two people with two trips each get their own trip and tripId. One person
  // with one trip counts as alone. The groupId is shared in both cases.
  const isTogether = trips.length < persons.length
  return persons.map((person, index) => {
    const trip = trips[isTogether ? 0 : index]!
    return logOf(author, villageOf(trip), [person], {
      groupId,
      trip,
      reportType: reportType.return,
      isPeer: isTogether ? travel.together : travel.alone,
      tripId: isTogether ? sharedTripId : freshId(),
      reason: trip.reason,
      tripTypes: trip.tripsdetailList.map(leg => `${leg.tripType},`).join(''),
    })
  })
}

export function leaveLog(author: Author, areaCode: string, persons: Traveller[], reason: string) {
  return logOf(author, areaCode, persons, { reportType: reportType.leave, reason })
}

function visitLog(author: Author, { areaCode, reason, ...visitor }: Traveller & { areaCode: string, reason: string }) {
  return logOf(author, areaCode, [visitor], { reportType: reportType.return, identityType: reporter.visitor, reason })
}

function leg(orderSort: number, tripType: string, tripNumber: string, from: string, to: string): TripDetail.AsObject {
  const levels = (code: string) => {
    // Each level is a prefix of the code, and levels that a short code lacks stay empty: '990221'
    // gives '99', '9902', '990221', '' and ''.
    const codes = [2, 4, 6, 9, 12].map(length => code.length >= length ? code.slice(0, length) : '')
    return codes as [string, string, string, string, string]
  }
  const [beginProvince, beginCity, beginArea, beginCountry, beginAreaCode] = levels(from)
  const [endProvince, endCity, endArea, endCountry, endAreaCode] = levels(to)
  return {
    orderSort,
    tripType,
    tripNumber,
    beginProvince,
    beginCity,
    beginArea,
    beginCountry,
    beginAreaCode,
    endProvince,
    endCity,
    endArea,
    endCountry,
    endAreaCode,
  }
}

function seeds() {
  const away = extras(home, resident.no).slice(3).map(contactOf)
  // Skips the ten residents whom the seeds in supervision.ts use as authors. At least three more
  // must follow, since the records below use them without a check.
  const [first, second, third] = extras(home, resident.yes).slice(10)
  const byTrain = [leg(0, '火车', 'K1284', '9903', '9901'), leg(1, '客车', 'Mirran至Wenlo班车', '9901', home)]
  const trip = (reason: string, arrivedDaysAgo: number, tripsdetailList = [leg(0, '自驾', 'H·A6612', '990221', home)]) =>
    ({ reason, tripsdetailList, startDate: daysAgo(arrivedDaysAgo + 1), arrivalDate: daysAgo(arrivedDaysAgo) })
  const past = { nowState: handling.done, reportState: 1 }
  return [
    {
      ...returnLogs(villager, [contactOf(absentMember)], [trip('放假回家', 60, byTrain)], () => home)[0],
      ...past,
      createDate: daysAgo(62),
    },
    { ...leaveLog(villager, home, [contactOf(absentMember)], '返校上学'), ...past, createDate: daysAgo(40) },
    ...returnLogs(first!, away.slice(0, 1), [trip('工地停工，回家过节', -3)], () => home).map(log => ({
      ...log,
      reportState: 1,
      createDate: daysAgo(1),
    })),
    ...returnLogs(second!, away.slice(1, 3), [trip('回村照顾老人', 0, byTrain)], () => home).map(log => ({
      ...log,
      createDate: earlierToday(0.7),
    })),
    { ...leaveLog(third!, home, [contactOf(third!)], '到Selva市务工'), createDate: earlierToday(0.8) },
    {
      ...visitLog(
        { userId: '', realName: stranger(20).realName },
        { ...stranger(20), areaCode: home, reason: '收购苹果，当天返回' },
      ),
      createDate: earlierToday(0.9),
    },
  ]
}

/** The reports about people who return to a village, leave it or visit it. */
export const logs = table<YqReportLogDto, Own>('reportLogs', YqReportLogDto, seeds)

export function kindOf(log: Log): MoveKind {
  // Tests identityType first, because a visit also has reportType.return and would otherwise count
  // as 'back'.
  return log.identityType === reporter.visitor ? 'visit' : log.reportType === reportType.leave ? 'leave' : 'back'
}

/** Returns an area's reports that no cadre has handled yet, the newest first. */
export function openLogs(area: string, kind: MoveKind) {
  // The prefix match lets one call serve a village or a larger area, and an empty area matches
  // every report.
  return logs
    .where(log => log.nowState === handling.open && log.areaCode.startsWith(area) && kindOf(log) === kind)
    .find({}, {}, '-createDate')
}

export function hasOpenVisit(idCard: string, village: string) {
  // A visit has exactly one person, so the first is enough. The numbers are compared as they
  // stand, so idCard needs the stored form, with a capital X.
  return openLogs(village, 'visit').some(log => log.persons[0]!.idCard === idCard)
}

export function fileVisit(
  { personId, realName, idCard, mobilePhone, areaCode, reason }: Traveller & { areaCode: string, reason: string },
  { userId }: Author,
) {
  // The visitor is named as the reporter, while createUserId is the account that filed the visit.
  return logs.add(visitLog({ userId, realName }, { personId, realName, idCard, mobilePhone, areaCode, reason }))
}
