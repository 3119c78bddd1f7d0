/*
 * Serves the calls with which residents file movement reports and village cadres read and handle
 * them. A return becomes one record per person, tied together by groupId and, for a shared trip,
 * by tripId; a leave is a single record for everybody. Handling goes through `handle`, which
 * closes the due records of a group and passes each person to recordMove. Deleting works by trip
 * but handling by group and arrival, so the two can cover different records.
 */
import type { Trip, TripDetail } from '@proto/plague'
import type { User } from '../users'
import type { MoveKind } from './presence'
import type { Log } from './report-log'
import { handling, reader, reporter, reportType, travel } from '@codes/plague'
import { plagueService } from '@proto/plague/service'
import { villages } from '../county'
import { denied } from '../failure'
import { done, serve } from '../serve'
import { pageOf } from '../table'
import { namesOfLevels } from './options'
import { reportLists } from './persons'
import { recordMove } from './presence'
import { kindOf, leaveLog, logs, openLogs, returnLogs } from './report-log'
import { cadreArea, needCadreOf, needResident, readable, refused, startOfDay } from './rules'

function beginOf(leg: TripDetail.AsObject) {
  return namesOfLevels(leg.beginProvince, leg.beginCity, leg.beginArea, leg.beginCountry, leg.beginAreaCode)
}
function endOf(leg: TripDetail.AsObject) {
  return namesOfLevels(leg.endProvince, leg.endCity, leg.endArea, leg.endCountry, leg.endAreaCode)
}

/** Converts a trip's legs to the places that the app shows. Each place has the means of transport to the next one. */
function byPlaces({ tripsdetailList: legs, startDate, arrivalDate }: Trip.AsObject) {
  // Shifts the transport by one leg: for a train from A to B and a bus from B to C, the start is A
  // with the train, then comes B with the bus, then C with none. The trip must have at least one
  // leg.
  return {
    startDate,
    arrivalDate,
    startPlaceName: beginOf(legs[0]!),
    tripType: legs[0]!.tripType,
    tripNumber: legs[0]!.tripNumber,
    detailList: legs.map((leg, orderSort) => ({
      orderSort,
      placeName: endOf(leg),
      tripType: legs[orderSort + 1]?.tripType,
      tripNumber: legs[orderSort + 1]?.tripNumber,
    })),
  }
}

const rowsOfTrip = (log: Log) => log.tripId ? logs.where({ tripId: log.tripId }).all : [log]

/**
 * Returns the open records that a cadre handles together with `log`: those of the same report and village, including
 * `log` itself. Leaves out people who arrive after today and also later than the person in `log`.
 */
function handledWith(log: Log) {
  // Leaves and visits have no trip and count as 0, so they are always due.
  const arrival = (row: Log) => row.trip?.arrivalDate?.seconds ?? 0
  // startOfDay(-1) is the coming midnight. If `log` arrives today, a companion who arrives in
  // three days stays open and can be handled later.
  const isDue = (row: Log) => arrival(row) <= arrival(log) || arrival(row) < startOfDay(-1)
  return openLogs(log.areaCode, kindOf(log)).filter(row => row.groupId === log.groupId && isDue(row))
}

function handle(id: string, kind: MoveKind, user: User) {
  const log = logs.get(id)
  needCadreOf(user, log.areaCode)
  // Refusing a handled report keeps its people from being recorded twice, and the kind check keeps
  // a visit from being registered as a return.
  if (kindOf(log) !== kind || log.nowState === handling.done)
    return refused('该上报已处理')
  for (const row of handledWith(log)) {
    row.nowState = handling.done
    row.persons.forEach(person => recordMove(kind, person, row.areaCode))
  }
  return done()
}

export default serve(plagueService, {
  addReportMessage({ personsList, tripsList, ...req }, { user }) {
    needResident(user)
    const ownList = reportLists.where({ createUserId: user.userId, reportType: req.reportType }).all
    const persons = personsList.flatMap(({ personId }) => ownList.find(entry => entry.personId === personId) ?? [])
    // Unknown ids were dropped above, so a shorter list means that the request named somebody
    // outside the user's own list for this reportType.
    if (!persons.length || persons.length < personsList.length)
      return refused('上报人员不在名单中，请重新选择')
    if (req.reportType === reportType.leave)
      return done(logs.add(leaveLog(user, user.areaCode, persons, req.reason)))

    const tripCount = req.isPeer === travel.together ? 1 : persons.length
    // villageOf and byPlaces read the last or first leg without a check, so a trip with no legs
    // must not get further.
    if (tripsList.length !== tripCount || tripsList.some(trip => !trip.tripsdetailList.length))
      return refused('行程信息不完整')
    const villageOf = (trip: Trip.AsObject) =>
      villages.find(({ code }) => code === trip.tripsdetailList.at(-1)!.endAreaCode)?.code ?? user.areaCode
    // One person with one trip looks alone to returnLogs, so the request's own isPeer replaces the
    // value chosen there.
    returnLogs(user, persons, tripsList, villageOf).forEach(log => logs.add({ ...log, isPeer: req.isPeer }))
    return done()
  },

  findYqReportLogList: (req, { user }) =>
    logs
      .where(log =>
        log.createUserId === user.userId && (kindOf(log) === 'visit') === (req.identityType === reporter.visitor),
      )
      .list(req, { reportType: 'equal' }),

  findYqReportLogNativePage: (req, { user }) =>
    pageOf(openLogs(cadreArea(user, req.areaCode), req.reportType === reportType.leave ? 'leave' : 'back'), req),

  findYqVisitPage: (req, { user }) => pageOf(openLogs(cadreArea(user, req.areaCode), 'visit'), req),

  findYqReportLogById({ logId, type }, { user }) {
    const log = readable(logs.get(logId), user)
    const rows = rowsOfTrip(log)
    const isIncoming = type === reader.village && user.looksAfter(log.areaCode)
    if (isIncoming)
      rows.forEach(row => row.reportState = 1)
    // Before the village head handles a report, show everybody whose arrival or departure will be recorded.
    const shown = isIncoming && log.nowState === handling.open ? handledWith(log) : rows
    const { realName, idCard, mobilePhone } = log.persons[0]!
    return {
      ...log,
      ...log.trip && byPlaces(log.trip),
      realName,
      idCard,
      mobilePhone,
      createUserName: log.reportName,
      personsList: shown.flatMap(row => row.persons),
    }
  },

  saveYqReportLog({ logId, nowState, isWarn }, { user }) {
    const log = logs.get(logId)
    needCadreOf(user, log.areaCode)
    log.isWarn ||= isWarn
    // Saving a handled report again succeeds without recording anyone twice, where `handle` would
    // refuse. isWarn is stored in either case, and a later 0 does not clear it.
    return nowState === handling.done && log.nowState !== nowState ? handle(logId, kindOf(log), user) : done()
  },

  addPersonBackById: ({ value }, { user }) => handle(value, 'back', user),
  addPersonVisitById: ({ value }, { user }) => handle(value, 'visit', user),

  deleteYqReportLog(id, { user }) {
    const log = logs.get(id)
    if (log.createUserId !== user.userId)
      throw denied()
    // Deletes the records of everybody on a shared trip. A leave, a visit or a lone return removes
    // only itself.
    return done(logs.delete(rowsOfTrip(log).map(row => row.logId)))
  },
})
