import type { AreaChain } from '../area-chain'
import type { ReportPerson } from './report-persons'
import type { TripForm, TripPlan } from './trip-plan'
import { reportType, travel } from '@codes/plague'
import { YqReportReq } from '@proto/plague'
import { Timestamp } from '@proto/types'
import { levelsOf } from '../area-chain'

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
