import type { AddCredit } from '@proto/xyloan/application'
import { applicant, asset, section } from '@codes/xyloan'
import { appRoute } from '@packages/tavlo-core-app/app-route'
import { XySubjectCounterGuaranteeReq } from '@proto/xyloan/counter-guarantee'
import { xyloanClient } from './clients'

/**
 * The query parameter `status` of a section's form: whether the section is still empty, has stored data that the user
 * can edit, or can only be viewed.
 */
export const status = { blank: '去完成', edit: '编辑', view: '查看' } as const

interface Section {
  key: string
  label: string
  icon: string
  page: string
  /** What the section adds to the application's progress once it is filled in, in percent. */
  weight: number
  /** The `assetType` or `manageType` of the section's records. */
  type?: string
  only?: 'person' | 'group'
}

/* eslint-disable style/max-len -- one row a line */
const sections: Section[] = [
  { key: 'basis', label: '基础信息', icon: 'description-o', page: 'tavlo-xyloan-app/pages/application/application', weight: 20 },
  { key: 'counter', label: '反担保信息', icon: 'shield-o', page: 'tavlo-xyloan-app/pages/application/counterGuarantee', weight: 10 },
  { key: 'house', label: '房产信息', icon: 'wap-home-o', page: 'tavlo-xyloan-app/pages/application/house', weight: 10, type: asset.house, only: 'person' },
  { key: 'car', label: '车辆信息', icon: 'logistics', page: 'tavlo-xyloan-app/pages/application/car', weight: 10, type: asset.car, only: 'person' },
  { key: 'nongji', label: '农机', icon: 'setting-o', page: 'tavlo-xyloan-app/pages/application/nongji', weight: 15, type: asset.machinery, only: 'group' },
  { key: 'collective', label: '集体资产', icon: 'cluster-o', page: 'tavlo-xyloan-app/pages/application/collective', weight: 10, type: asset.collective, only: 'group' },
  { key: 'assets', label: '资产信息', icon: 'gold-coin-o', page: 'tavlo-xyloan-app/pages/application/assets', weight: 10, type: asset.farm, only: 'person' },
  { key: 'operateInfo', label: '经营基础信息', icon: 'shop-o', page: 'tavlo-xyloan-app/pages/application/operateInfo', weight: 10, type: section.basis },
  { key: 'planting', label: '种养情况', icon: 'flower-o', page: 'tavlo-xyloan-app/pages/application/planting', weight: 10, type: section.planting },
  { key: 'operateSituation', label: '经营情况', icon: 'chart-trending-o', page: 'tavlo-xyloan-app/pages/application/operateSituation', weight: 10, type: section.situation },
  { key: 'huinong', label: '惠农情况', icon: 'gift-o', page: 'tavlo-xyloan-app/pages/application/huinong', weight: 10, type: section.support },
]
/* eslint-enable style/max-len */

/**
 * All eleven sections of an application. `isOffered`: whether the section applies to this kind of applicant.
 * `isFilled`: whether it has stored data.
 */
export function sectionsOf({ baseinfo, assetlist, managelist }: AddCredit.AsObject, hasCounterGuarantee: boolean) {
  const kind = baseinfo?.xyItem?.applySubject === applicant.person ? 'person' : 'group'
  const types = [
    ...assetlist?.listList.map(one => one.assetType) ?? [],
    ...managelist?.listList.map(one => one.manageType) ?? [],
  ]
  return sections.map(({ page, type, only = kind, ...rest }) => ({
    ...rest,
    route: appRoute(page),
    isOffered: only === kind,
    isFilled: type ? types.includes(type) : rest.key === 'basis' || hasCounterGuarantee,
  }))
}

export async function findCounterGuarantees(subjectId: string) {
  const reply = await xyloanClient.findXySubjectCounterGuaranteeList(XySubjectCounterGuaranteeReq.from({ subjectId }))
  return reply.toObject().resultsList
}
