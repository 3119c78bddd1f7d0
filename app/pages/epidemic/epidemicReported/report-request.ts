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
import { itsReply } from '../replies'

/** The service wants both dates of each person and reads neither. */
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

/** The service pairs trips and persons by their places in the two lists, so both are made from the same pairs. */
export function returnRequest({ forms, isTogether }: TripPlan, persons: ReportPerson[]) {
  const pairs = persons.flatMap(person => forms.filter(form => form.personId === person.personId).map(form => ({ person, form })))
  return YqReportReq.from({
    reportType: reportType.return,
    isPeer: isTogether ? travel.together : travel.alone,
    personsList: pairs.map(({ person }) => named(person)),
    tripsList: (isTogether ? forms.slice(0, 1) : pairs.map(({ form }) => form)).map(tripOf),
  })
}

export const leaveRequest = (persons: ReportPerson[], reason: string) => YqReportReq.from({ reportType: reportType.leave, personsList: persons.map(named), reason })

/** With what its stored report will tell of each person. */
type Sent = YqReportReq.AsObject & { texts: string[] }

/** What a form and its stored report both tell. Nobody says what stands between the names of a place. */
const textOf = (...words: (string | undefined)[]) => words.join('').replace(/\s/g, '')

function textOfForm({ reason, startDate, arrivalDate, legs, destination }: TripForm) {
  return textOf(reason, startDate, arrivalDate, ...legs.flatMap(({ from, tripType, tripNumber }) => [namesOf(from), tripType, tripNumber]), namesOf(destination))
}

function textOfReport({ reason, startDate, arrivalDate, startPlaceName, tripType, tripNumber, detailList }: YqReportLogDetailDto.AsObject) {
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

/** The user's own reports since then, whole. */
export async function findOwnReports(query: { reportType: number, identityType?: number }, since: number) {
  const { resultsList } = (await plaguePromiseClient.findYqReportLogList(YqReportLogReq.from(query))).toObject()
  const own = resultsList.filter(({ createDate }) => Number(createDate?.seconds) >= since)
  return Promise.all(own.map(async (log) => {
    const detail = await plaguePromiseClient.findYqReportLogById(ReportDetail.from({ logId: log.logId }))
    return { ...log, ...detail.toObject(), createDate: log.createDate }
  }))
}

/** As many entries as the user has filed it: so often is every person's part of it among his reports. The services keep it in one row or in several. */
async function findFiled({ reportType, isPeer, personsList, texts }: Sent, since: number) {
  const names = personsList.map(person => person.realName)
  const reports = (await findOwnReports({ reportType }, since)).filter(report => report.isPeer === isPeer && report.personsList.every(person => names.includes(person.realName)))
  const times = names.map((name, index) => {
    const stored = reports.filter(report => textOfReport(report) === texts[index]).flatMap(report => report.personName.split(name).slice(1))
    const sent = names.filter((other, at) => other === name && texts[at] === texts[index])
    return Math.floor(stored.length / sent.length)
  })
  return Array.from({ length: Math.min(...times) }, () => true)
}

/** Sends a report once. It names places by their codes, a stored one by their names: those are in its trips. */
export function reportOnce() {
  const store = createOnce(findFiled, itsReply, { isFinal: true })
  return (report: YqReportReq, forms: TripForm[] = []) => {
    const { personsList, reason } = report.toObject()
    const texts = personsList.map(({ personId }) => forms.find(form => form.personId === personId) ?? forms[0]).map(form => form ? textOfForm(form) : textOf(reason))
    return store({ ...report.toObject(), texts }, () => plaguePromiseClient.addReportMessage(report))
  }
}
