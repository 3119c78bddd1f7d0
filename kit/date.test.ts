/*
 * Checks `parseDate` through the text that `formatDate` makes of its result, so an expected ''
 * means that the text was rejected.
 */
import { expect, it } from 'vitest'
import { formatDate, parseDate } from './date'

it.each([
  ['2024-03-05', '2024-03-05 00:00:00'],
  ['2024/3/5', '2024-03-05 00:00:00'],
  ['2024-3-5 8:05', '2024-03-05 08:05:00'],
  ['2024-03-05T08:05:09', '2024-03-05 08:05:09'],
  ['2024-02', '2024-02-01 00:00:00'],
  ['2024', '2024-01-01 00:00:00'],
  ['2023-02-29', ''],
  ['2024-13-01', ''],
  ['2024-03-05 24:00', ''],
  ['20240305', ''],
  ['长期', ''],
  ['', ''],
])('parses "%s" as "%s"', (text, expected) => {
  expect(formatDate(parseDate(text), 'YYYY-MM-DD HH:mm:ss')).toBe(expected)
})

it('formats a time in the local time zone, and a missing time as ""', () => {
  // Month 11 is December. 23:59 UTC is 07:59 the next day only at UTC+8, so the test needs that
  // time zone.
  const lastMinuteOfUtcDay = Date.UTC(2024, 11, 31, 23, 59)
  expect(formatDate(lastMinuteOfUtcDay, 'YYYY年MM月DD日 HH:mm')).toBe('2025年01月01日 07:59')
  expect([formatDate(0), formatDate(undefined), formatDate(Number.NaN)]).toEqual(['', '', ''])
})
