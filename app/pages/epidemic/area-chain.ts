import type { AreaDto } from '@proto/plague'

/** A place, from its province down; five levels reach the village. */
export type AreaChain = AreaDto.AsObject[]

export const namesOf = (chain: AreaChain) => chain.map(area => area.areaName).join(' ')

/** The codes by level, under the names that the service has for them: `area` is the county, `country` the town. */
export function levelsOf(chain: AreaChain) {
  const [province = '', city = '', area = '', country = '', village = ''] = chain.map(area => area.areaCode)
  return { province, city, area, country, village }
}

/** A place as clock-ins and visitors name it: `areaCode` is the deepest level chosen. */
export function placeOf(chain: AreaChain) {
  const { village: _, ...levels } = levelsOf(chain)
  return { ...levels, areaCode: chain.at(-1)?.areaCode ?? '' }
}
