import type { YqInoculationDetailDto } from '@proto/plague'
import { vaccinationGroup, vaccinationState } from '@codes/plague'

/**
 * The initial values of a report, by `isInoculation`: 0 for a person who is not vaccinated, 1 for one who is. The user
 * has to choose the reason why a person is not vaccinated, because nobody can correct a wrong one.
 */
export const presets = [
  { isInoculation: 0, inoculationResult: 0 },
  { isInoculation: 1, inoculationResult: 1, inoculationTimes: 1 },
]

export const blankReport = {
  realName: '',
  idCard: '',
  mobilePhone: '',
  isInoculation: 0,
  /** How many doses a full vaccination has. */
  inoculationTimes: 0,
  /** The number of the last dose, or a code for the reason why there was no vaccination. */
  inoculationResult: 0,
  remark: '',
  picUrl: '',
}
export type Vaccination = typeof blankReport

/**
 * Turns a vaccination record into a report. They name the doses differently: the number of the last dose is
 * `inoculationTimes` in the record, but `inoculationResult` in the report.
 */
export function fromDetail(detail: YqInoculationDetailDto.AsObject): Vaccination {
  return { ...detail, inoculationTimes: detail.allInoculationTimes, inoculationResult: detail.inoculationTimes }
}

export function hasTooManyDoses({ isInoculation, inoculationResult, inoculationTimes }: Vaccination) {
  return !!isInoculation && !!inoculationTimes && inoculationResult > inoculationTimes
}

/** The error message if the report cannot be sent or confirmed, else false. */
export const obstacleOf = (report: Vaccination) => hasTooManyDoses(report) && '数据填写有误，请重新核对'

/** The text of the button with which the village head confirms a report and adds the person to a group. */
export function confirmText({ isInoculation, inoculationResult, inoculationTimes }: Vaccination) {
  if (isInoculation)
    return inoculationTimes && inoculationResult === inoculationTimes ? '添加到已完成接种' : '添加到已接种未完成'
  return inoculationResult === vaccinationGroup.contraindicated ? '添加到有禁忌症' : '添加到尚未安排'
}

/**
 * The fields to send, without those that the form has hidden. The user may have filled these in before changing whether
 * the person is vaccinated.
 */
export function toSend({ idCard, isInoculation, inoculationResult, inoculationTimes, picUrl, remark }: Vaccination) {
  return {
    idCard,
    isInoculation,
    inoculationResult,
    inoculationState: vaccinationState.reported,
    ...isInoculation ? { inoculationTimes, picUrl } : { remark },
  }
}
