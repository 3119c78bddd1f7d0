/*
 * Checks how reports are joined by trip and sorted by time.
 */
import { YqReportLogDto } from '@proto/plague'
import { expect, it } from 'vitest'
import { byTrip, newestFirst } from './own-reports'

it('lists each trip once, with the names of all its people', () => {
  // D and E have no trip and stay separate. C is the last row of trip "t", so its name comes
  // first.
  const rows = ([['A', 't', 2], ['D', '', 1], ['B', 't', 2], ['E', '', 3], ['C', 't', 2]] as const)
    .map(([personName, tripId, seconds]) => YqReportLogDto.from({ logId: personName, personName, tripId, createDate: { seconds } }).toObject())
  expect(newestFirst(byTrip(rows)).map(({ logId, personName }) => [logId, personName])).toEqual([['E', 'E'], ['C', 'C,A,B'], ['D', 'D']])
})
