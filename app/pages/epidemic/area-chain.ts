import type { AreaDto } from '@proto/plague'

/** A place as the areas that contain it: province, city, county, town, village. A chain may also end earlier, for example with the town. */
export type AreaChain = AreaDto.AsObject[]

export const namesOf = (chain: AreaChain) => chain.map(area => area.areaName).join(' ')

/** The area codes by level, with the service's field names: `area` is the county, `country` the town. */
export function levelsOf(chain: AreaChain) {
  const [province = '', city = '', area = '', country = '', village = ''] = chain.map(area => area.areaCode)
  return { province, city, area, country, village }
}

/** The fields for a place in a clock-in or a visitor's record. `areaCode` is the smallest area chosen. */
export function placeOf(chain: AreaChain) {
  const { village: _, ...levels } = levelsOf(chain)
  return { ...levels, areaCode: chain.at(-1)?.areaCode ?? '' }
}
