/*
 * Checks how a statistics page's position follows the user's choices. The tests open a position
 * and fold a list of moves over it with `moved`, so that each move starts from the result of the
 * one before.
 */
import type { Move } from './drill-down'
import { expect, it } from 'vitest'
import { moved, opening } from './drill-down'

const to = (to: 'area' | 'region', areaCode: string): Move => ({ to, area: { areaCode, areaName: `name of ${areaCode}` } })

// `statistics` can only go from true to false: "990121" has six digits, more than the four of a
// city, and returning to "99" cannot undo that. The empty code has length 0, so it counts as above
// a county.
it.each<[string, string, Move[], [area: string, region: string, statistics: boolean]]>([
  ['offers to group the table by county or city if the page opens with a city', '9901', [], ['9901', '9901', true]],
  ['does not offer to group the table if the page opens with a county', '990121', [], ['990121', '990121', false]],
  ['changes the area of the totals and the table when the user chooses an area', '99', [to('area', '9901')], ['9901', '9901', true]],
  ['does not offer to group the table after the user has returned from a county to the province', '99', [to('area', '990121'), to('area', '99')], ['99', '99', false]],
  ['changes only the area of the table when the user chooses a region in the filter', '9901', [to('region', '990121')], ['9901', '990121', false]],
  ['accepts the first option of the region filter, which has an empty area code', '9901', [to('region', '')], ['9901', '', true]],
  ['applies the area of the table to the totals when the user chooses a year', '99', [to('region', '9901'), { to: 'year', year: '2021' }], ['9901', '9901', true]],
])('%s', (_, areaCode, moves, expected) => {
  const { area, region, statistics } = moves.reduce(moved, opening({ areaCode }))
  expect([area.areaCode, region.areaCode, statistics]).toEqual(expected)
})

it('keeps the year and the grouping when the area changes', () => {
  const moves: Move[] = [{ to: 'grouping', isCity: '1' }, to('area', '9901')]
  // 2021 differs from the default year 2020, so a lost year would show.
  expect(moves.reduce(moved, opening({ areaCode: '99', yeardate: '2021' }))).toMatchObject({ year: '2021', isCity: '1' })
})
