import { provinceName } from '@packages/tavlo-core-app/place'
import { AreaNameReq, AreaReq } from '@proto/nbapp'
import { appPromiseClient } from './clients'
import { settings } from './settings'

export interface Area { areaCode: string, areaName: string }

/** Where an area picker starts. If `areaYear` is set, the picker lists the areas of that subsidy year. */
export interface CollectArea { collectCode: string, collectName: string, areaYear?: string }

/** The number of digits in an area code, by level: "9901" is a city. */
export const level = { province: 2, city: 4, county: 6, town: 9, village: 12 } as const

export const province = (): Area => ({ areaCode: settings.provinceCode, areaName: provinceName })

/** The prop `collectArea` for an area picker that starts at the given area, by default at the province. */
export function startAt({ areaCode, areaName }: Area = province(), areaYear?: string): CollectArea {
  return { collectCode: areaCode, collectName: areaName, areaYear }
}

export const chainName = (chain: Area[]) => chain.map(area => area.areaName).join('-')

export async function areasBelow(areaCode: string, year?: string): Promise<Area[]> {
  return (await appPromiseClient.getArea(AreaReq.from({ areaCode, year }))).toObject().areaResList
}

export async function areaNameOf(areaCode: string, year?: string) {
  return (await appPromiseClient.getAreaName(AreaNameReq.from({ areaCode, year }))).getAreaName()
}
