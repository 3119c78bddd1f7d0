import type { Move } from './drill-down'
import { expect, it } from 'vitest'
import { moved, opening } from './drill-down'

const to = (to: 'area' | 'region', areaCode: string): Move => ({ to, area: { areaCode, areaName: `name of ${areaCode}` } })

it.each<[string, string, Move[], [area: string, region: string, statistics: boolean]]>([
  ['a city can be grouped', '9901', [], ['9901', '9901', true]],
  ['a county cannot', '990121', [], ['990121', '990121', false]],
  ['a row or the picker moves all blocks', '99', [to('area', '9901')], ['9901', '9901', true]],
  ['the grouping does not come back', '99', [to('area', '990121'), to('area', '99')], ['99', '99', false]],
  ['the regional chooser moves only the table', '9901', [to('region', '990121')], ['9901', '990121', false]],
  ['its first entry is the empty area', '9901', [to('region', '')], ['9901', '', true]],
  ['a year brings all blocks to the table\'s area', '99', [to('region', '9901'), { to: 'year', year: '2021' }], ['9901', '9901', true]],
])('%s', (_, areaCode, moves, expected) => {
  const { area, region, statistics } = moves.reduce(moved, opening({ areaCode }))
  expect([area.areaCode, region.areaCode, statistics]).toEqual(expected)
})

it('keeps year and grouping from area to area', () => {
  const moves: Move[] = [{ to: 'grouping', isCity: '1' }, to('area', '9901')]
  expect(moves.reduce(moved, opening({ areaCode: '99', yeardate: '2021' }))).toMatchObject({ year: '2021', isCity: '1' })
})
