import type { Area } from '../../areas'
import { grouping } from '@codes/nbapp'
import { level, province } from '../../areas'
import { DEFAULT_YEAR } from '../../choices'

/** Where a page of statistics stands. What it loads follows from this alone. */
export interface Position {
  year: string
  /** Of the totals and the chart. */
  area: Area
  /** Of the table, or of the farmers when it is a village. Only the regional chooser parts it from `area`. */
  region: Area
  /** Whether the table can be told by counties or by cities. Once below a city, never again. */
  statistics: boolean
  isCity: string
  /** How often a year has been chosen. Each time all is loaded, also for the same one. */
  choices: number
}

export type Move
  = | { to: 'area', area: Area } // by the picker, or by a row of the table
    | { to: 'region', area: Area }
    | { to: 'year', year: string }
    | { to: 'grouping', isCity: string }

export const isAboveCounty = ({ areaCode }: Area) => areaCode.length <= level.city
export const isVillage = ({ areaCode }: Area) => areaCode.length === level.village

export function opening({ areaCode, areaName = '', yeardate }: { areaCode?: string, areaName?: string, yeardate?: string }): Position {
  const area = areaCode ? { areaCode, areaName } : province()
  return { year: yeardate || DEFAULT_YEAR, area, region: area, statistics: isAboveCounty(area), isCity: grouping.counties, choices: 0 }
}

export function moved(from: Position, move: Move): Position {
  switch (move.to) {
    case 'area':
      return { ...moved(from, { ...move, to: 'region' }), area: move.area }
    case 'region':
      return { ...from, region: move.area, statistics: from.statistics && isAboveCounty(move.area) }
    // All blocks are loaded for the area that was chosen last.
    case 'year':
      return { ...from, year: move.year, area: from.region, choices: from.choices + 1 }
    case 'grouping':
      return { ...from, isCity: move.isCity }
  }
}

/** The rows of a table with their sums as the last, where the service has told any. */
export function withSums<Figures extends object>(rows: (Area & Figures)[], name: string, sums: Figures): (Area & Figures)[] {
  return rows.length && Object.values(sums).some(Boolean) ? [...rows, { ...sums, areaCode: '', areaName: name || '合计' }] : rows
}
