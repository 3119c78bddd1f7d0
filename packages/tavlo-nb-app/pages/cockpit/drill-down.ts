import type { Area } from '../../areas'
import { grouping } from '@codes/nbapp'
import { level, province } from '../../areas'
import { DEFAULT_YEAR } from '../../choices'

/** What a statistics page shows at the moment. All its requests are derived from this. */
export interface Position {
  year: string
  /** The area of the totals and the chart. */
  area: Area
  /**
   * The area of the table, or of the list of farmers that replaces the table for a village. It differs from `area` only
   * after a choice in the filter "选择区域".
   */
  region: Area
  /** Whether the user can group the table by county or city. Stays false once they have opened an area below a city. */
  statistics: boolean
  isCity: string
  /**
   * Counts how often the user has chosen a year. Every request depends on this count, so that choosing the same year
   * again reloads the page.
   */
  choiceCount: number
}

export type Move
  = | { to: 'area', area: Area } // chosen in the area picker, or by a tap on a row of the table
    | { to: 'region', area: Area }
    | { to: 'year', year: string }
    | { to: 'grouping', isCity: string }

export const isAboveCounty = ({ areaCode }: Area) => areaCode.length <= level.city
export const isVillage = ({ areaCode }: Area) => areaCode.length === level.village

export function opening(query: { areaCode?: string, areaName?: string, yeardate?: string }): Position {
  const { areaCode, areaName = '', yeardate } = query
  const area = areaCode ? { areaCode, areaName } : province()
  return {
    year: yeardate || DEFAULT_YEAR,
    area,
    region: area,
    statistics: isAboveCounty(area),
    isCity: grouping.counties,
    choiceCount: 0,
  }
}

export function moved(from: Position, move: Move): Position {
  switch (move.to) {
    case 'area':
      return { ...moved(from, { ...move, to: 'region' }), area: move.area }
    case 'region':
      return { ...from, region: move.area, statistics: from.statistics && isAboveCounty(move.area) }
    // When the user chooses a year, the totals and the chart also switch to the region that the table shows.
    case 'year':
      return { ...from, year: move.year, area: from.region, choiceCount: from.choiceCount + 1 }
    case 'grouping':
      return { ...from, isCity: move.isCity }
  }
}

/** Adds the totals to the table as its last row, if the service has returned any. */
export function withSums<Figures extends object>(
  rows: (Area & Figures)[],
  name: string,
  sums: Figures,
): (Area & Figures)[] {
  return rows.length && Object.values(sums).some(Boolean)
    ? [...rows, { ...sums, areaCode: '', areaName: name || '合计' }]
    : rows
}
