import type { YqInoculationDetailDto } from '@proto/plague'
import { vaccinationGroup, vaccinationState } from '@codes/plague'

/** What a new report starts with, once it is known whether there was a vaccination. */
export const presets = [
  { isInoculation: 0, inoculationResult: vaccinationGroup.contraindicated },
  { isInoculation: 1, inoculationResult: 1, inoculationTimes: 1 },
]

export const blankReport = {
  realName: '',
  idCard: '',
  mobilePhone: '',
  isInoculation: 0,
  /** The doses of the whole course. */
  inoculationTimes: 0,
  /** The dose reached, or why there was none. */
  inoculationResult: 0,
  remark: '',
  picUrl: '',
}
export type Vaccination = typeof blankReport

/** A review has the two counts under other names, and one of them under the other's. */
export function fromDetail(detail: YqInoculationDetailDto.AsObject): Vaccination {
  return { ...detail, inoculationTimes: detail.allInoculationTimes, inoculationResult: detail.inoculationTimes }
}

export const hasTooManyDoses = ({ isInoculation, inoculationResult, inoculationTimes }: Vaccination) => !!isInoculation && !!inoculationTimes && inoculationResult > inoculationTimes

/** Why a report can be neither sent nor confirmed. */
export function obstacleOf(report: Vaccination) {
  if (report.isInoculation && !report.picUrl)
    return '请上传接种凭证'
  return hasTooManyDoses(report) && '数据填写有误，请重新核对'
}

/** Names the group that the village head confirms a report into. */
export function confirmText({ isInoculation, inoculationResult, inoculationTimes }: Vaccination) {
  if (isInoculation)
    return inoculationTimes && inoculationResult === inoculationTimes ? '添加到已完成接种' : '添加到已接种未完成'
  return inoculationResult === vaccinationGroup.contraindicated ? '添加到有禁忌症' : '添加到尚未安排'
}

/** What was entered for the other case stays on the phone. */
export function toSend({ idCard, isInoculation, inoculationResult, inoculationTimes, picUrl, remark }: Vaccination) {
  return { idCard, isInoculation, inoculationResult, inoculationState: vaccinationState.reported, ...isInoculation ? { inoculationTimes, picUrl } : { remark } }
}
