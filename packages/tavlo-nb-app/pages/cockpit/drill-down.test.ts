import type { Move } from './drill-down'
import { expect, it } from 'vitest'
import { moved, opening } from './drill-down'

const to = (to: 'area' | 'region', areaCode: string): Move => ({ to, area: { areaCode, areaName: `name of ${areaCode}` } })

it.each<[string, string, Move[], [area: string, region: string, statistics: boolean]]>([
  ['offers grouping for a city', '9901', [], ['9901', '9901', true]],
  ['offers no grouping for a county', '990121', [], ['990121', '990121', false]],
  ['changes the area of all blocks with the area picker or a tap on a row', '99', [to('area', '9901')], ['9901', '9901', true]],
  ['offers no grouping after going back up from a county', '99', [to('area', '990121'), to('area', '99')], ['99', '99', false]],
  ['changes only the area of the table with the region filter', '9901', [to('region', '990121')], ['9901', '990121', false]],
  ['accepts the empty area, the first option of the region filter', '9901', [to('region', '')], ['9901', '', true]],
  ['sets all blocks to the area of the table when a year is chosen', '99', [to('region', '9901'), { to: 'year', year: '2021' }], ['9901', '9901', true]],
])('%s', (_, areaCode, moves, expected) => {
  const { area, region, statistics } = moves.reduce(moved, opening({ areaCode }))
  expect([area.areaCode, region.areaCode, statistics]).toEqual(expected)
})

it('keeps the year and the grouping when the area changes', () => {
  const moves: Move[] = [{ to: 'grouping', isCity: '1' }, to('area', '9901')]
  expect(moves.reduce(moved, opening({ areaCode: '99', yeardate: '2021' }))).toMatchObject({ year: '2021', isCity: '1' })
})
