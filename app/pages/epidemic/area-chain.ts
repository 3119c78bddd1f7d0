import type { AreaDto } from '@proto/plague'

/**
 * The areas that contain a place, from the largest to the smallest: province, city, county, town, village. The chain
 * may end earlier, for example with the town.
 */
export type AreaChain = AreaDto.AsObject[]

export const namesOf = (chain: AreaChain) => chain.map(area => area.areaName).join(' ')

/** The area codes by level, with the service's field names: `area` is the county, `country` the town. */
export function levelsOf(chain: AreaChain) {
  const [province = '', city = '', area = '', country = '', village = ''] = chain.map(area => area.areaCode)
  return { province, city, area, country, village }
}

/** The fields for a place in a health clock-in (打卡) or a visitor's record. `areaCode` is that of the smallest area. */
export function placeOf(chain: AreaChain) {
  const { village: _, ...levels } = levelsOf(chain)
  return { ...levels, areaCode: chain.at(-1)?.areaCode ?? '' }
}
