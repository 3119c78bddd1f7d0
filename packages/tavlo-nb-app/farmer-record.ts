import type { PeopleDetailRes } from '@proto/nbapp'
import { pages } from '@kit/pages'
import { shallowRef } from 'vue'

/** The land and money figures of a farmer's subsidy record, with the labels that the record's detail page shows. */
export const landLabels = {
  gdSubsidyArea: '申请补贴面积（亩）',
  bonusMoney: '补贴金额（元）',
  gdConfirmArea: '确权面积（亩）',
  gdStateOwnArea: '承包国有农场和良种场已确权的耕地（亩）',
  gdChangeIntoArea: '流转流入耕地（亩）',
  gdChangeOutArea: '流转流出耕地（亩）',
  gdNoLivestockArea: '畜牧养殖场地用地面积（亩）',
  gdNoForestOwnerArea: '颁发林权证和退耕还林土地面积（亩）',
  gdNoFacilitiesArea: '转为设施农业用地面积（亩）',
  gdNoCultivationArea: '质量达不到耕种条件面积（亩）',
  gdNoAbandonArea: '常年抛(撂)耕地面积（亩）',
  gdNoOther: '其他不补贴面积（亩）',
}

/** The labels of the same figures on the auditor's review page and in `app/pages/mySubsidy`. */
export const reviewLabels = {
  ...landLabels,
  gdSubsidyArea: '申请补贴面积',
  gdChangeIntoArea: '流转流入耕地',
  gdChangeOutArea: '流转流出耕地',
  gdNoLivestockArea: '畜牧养殖场地用地面积',
  gdNoForestOwnerArea: '颁发林权证和退耕还林土地面积',
  gdNoFacilitiesArea: '转为设施农业用地面积',
  gdNoCultivationArea: '质量达不到耕种条件面积',
  gdNoAbandonArea: '常年抛(撂)耕地面积',
  gdNoOther: '其他不补贴面积',
}

export type LandFigure = keyof typeof landLabels
export type FarmerRecord = Omit<PeopleDetailRes.AsObject, 'area' | 'fileSrc'> & { area?: string }

/**
 * The ids of the records that the user has submitted (上报), approved or rejected, the latest first. The user must not do
 * so twice, so the lists of records remove such a record, or clear all their rows, until they have been reloaded. To
 * clear its rows, a list reads `handovers` in the function that loads them.
 */
export const handovers = shallowRef<string[]>([])

export const noteHandover = (detailId = '') => handovers.value = [detailId, ...handovers.value]

export function openRecord(query: {
  farmerid: string
  areaid?: string
  state?: string
  year?: string
  cookpitMax?: string
}) {
  return pages.open('/packages/tavlo-nb-app/pages/cockpit/farmerDetails', query)
}

export function openCorrection({ appDetail }: FarmerRecord) {
  return pages.open('/packages/tavlo-nb-app/pages/cockpit/subsidtEdit/subsidtEdit', { detail: appDetail })
}

/** Opens the review page of a record, read-only if `current` is "1". */
export function openReview(
  { detailId, userId }: { detailId: string, userId: string },
  current: string | number,
  titleName: string,
) {
  return pages.open(
    '/packages/tavlo-nb-app/pages/index/toDolist/module/subsidyDetail',
    { detailId, current, userId, titleName },
  )
}
