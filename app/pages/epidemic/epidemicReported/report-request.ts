import type { YqReportLogDetailDto } from '@proto/plague'
import type { AreaChain } from '../area-chain'
import type { ReportPerson } from './report-persons'
import type { TripForm, TripPlan } from './trip-plan'
import { reportType, travel } from '@codes/plague'
import { createOnce } from '@kit/data'
import { formatDate } from '@kit/date'
import { plaguePromiseClient } from '@packages/tavlo-core-app/clients'
import { ReportDetail, YqReportLogReq, YqReportReq } from '@proto/plague'
import { Timestamp } from '@proto/types'
import { levelsOf, namesOf } from '../area-chain'
import { successReply } from '../replies'

/** The entry for a person in the request. The service requires the two dates, but ignores their values. */
function named({ personId, realName, personType }: ReportPerson) {
  const day = Timestamp.of('2021-10-01')
  return { personId, realName, personType, createDate: day, modifyDate: day }
}

function between(from: AreaChain, to: AreaChain) {
  const [begin, end] = [levelsOf(from), levelsOf(to)]
  return {
    beginProvince: begin.province,
    beginCity: begin.city,
    beginArea: begin.area,
    beginCountry: begin.country,
    beginAreaCode: begin.village,
    endProvince: end.province,
    endCity: end.city,
    endArea: end.area,
    endCountry: end.country,
    endAreaCode: end.village,
  }
}

function tripOf({ reason, legs, destination, startDate, arrivalDate }: TripForm) {
  return {
    reason,
    startDate: Timestamp.of(startDate),
    arrivalDate: Timestamp.of(arrivalDate),
    tripsdetailList: legs.map(({ from, tripType, tripNumber }, orderSort) => ({
      orderSort,
      tripType,
      tripNumber,
      ...between(from, legs[orderSort + 1]?.from ?? destination),
    })),
  }
}

/**
 * The request to report people's return to the village. `tripsList[2]` has to be the trip of `personsList[2]`, so both
 * lists are made from `pairs`. For people who travel together, `tripsList` has only one trip.
 */
export function returnRequest(
  { forms, shownForms, isTogether }: Pick<TripPlan, 'forms' | 'shownForms' | 'isTogether'>,
  persons: ReportPerson[],
) {
  const pairs = persons.flatMap(person =>
    forms.filter(form => form.personId === person.personId).map(form => ({ person, form })),
  )
  return YqReportReq.from({
    reportType: reportType.return,
    isPeer: isTogether ? travel.together : travel.alone,
    personsList: pairs.map(({ person }) => named(person)),
    tripsList: (isTogether ? shownForms : pairs.map(({ form }) => form)).map(tripOf),
  })
}

export function leaveRequest(persons: ReportPerson[], reason: string) {
  return YqReportReq.from({ reportType: reportType.leave, personsList: persons.map(named), reason })
}

/**
 * `texts` has one text for each person, with the trip or the reason for leaving the village. The app recognises a
 * stored report by these texts.
 */
type Sent = YqReportReq.AsObject & { texts: string[] }

/**
 * Joins the data of a form or of a stored report into one text, to compare the two. Removes spaces, because the service
 * may write the name of a place with other spaces than the form.
 */
const textOf = (...words: (string | undefined)[]) => words.join('').replace(/\s/g, '')

function textOfForm({ reason, startDate, arrivalDate, legs, destination }: TripForm) {
  return textOf(
    reason,
    startDate,
    arrivalDate,
    ...legs.flatMap(({ from, tripType, tripNumber }) => [namesOf(from), tripType, tripNumber]),
    namesOf(destination),
  )
}

function textOfReport({
  reason,
  startDate,
  arrivalDate,
  startPlaceName,
  tripType,
  tripNumber,
  detailList,
}: YqReportLogDetailDto.AsObject) {
  const places = [...detailList].sort((a, b) => a.orderSort - b.orderSort)
  const destination = places.pop()
  return textOf(
    reason,
    formatDate(startDate?.seconds),
    formatDate(arrivalDate?.seconds),
    startPlaceName,
    tripType,
    tripNumber,
    ...places.flatMap(place => [place.placeName, place.tripType, place.tripNumber]),
    destination?.placeName,
  )
}

/** The user's own reports from the time `since` on, with all their details. */
export async function findOwnReports(query: { reportType: number, identityType?: number }, since: number) {
  const { resultsList } = (await plaguePromiseClient.findYqReportLogList(YqReportLogReq.from(query))).toObject()
  const own = resultsList.filter(({ createDate }) => Number(createDate?.seconds) >= since)
  return Promise.all(own.map(async (log) => {
    const detail = await plaguePromiseClient.findYqReportLogById(ReportDetail.from({ logId: log.logId }))
    return { ...log, ...detail.toObject(), createDate: log.createDate }
  }))
}

/**
 * Returns an array with one entry for each time that the service has stored this report. It may be stored as several
 * records, each with some of the people: together they count once.
 */
async function findFiled({ reportType, isPeer, personsList, texts }: Sent, since: number) {
  const names = personsList.map(person => person.realName)
  const reports = (await findOwnReports({ reportType }, since)).filter(report =>
    report.isPeer === isPeer && report.personsList.every(person => names.includes(person.realName)),
  )
  const times = names.map((name, index) => {
    const stored = reports
      .filter(report => textOfReport(report) === texts[index])
      .flatMap(report => report.personName.split(name).slice(1))
    const sent = names.filter((other, at) => other === name && texts[at] === texts[index])
    return Math.floor(stored.length / sent.length)
  })
  return Array.from({ length: Math.min(...times) }, () => true)
}

/**
 * Returns a function that sends a report. If the reply is lost, the app searches for the stored report, so that it is
 * not sent twice. For a return to the village, also pass the `forms` of the trips: the search needs the names of the
 * places, and the request has only their codes.
 */
export function reportOnce() {
  const addOnce = createOnce(findFiled, successReply, { isFinal: true })
  return (report: YqReportReq, forms: TripForm[] = []) => {
    const { personsList, reason } = report.toObject()
    const texts = personsList
      .map(({ personId }) => forms.find(form => form.personId === personId) ?? forms[0])
      .map(form => form ? textOfForm(form) : textOf(reason))
    return addOnce({ ...report.toObject(), texts }, () => plaguePromiseClient.addReportMessage(report))
  }
}
