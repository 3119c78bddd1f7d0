/*
 * Checks which unit `timeLeft` picks, including past and unreadable end dates.
 */
import { expect, it } from 'vitest'
import { timeLeft } from './time-left'

it.each([
  ['2024-03-10', '2026-06-10', '2年'],
  ['2024-03-10', '2024-8-5', '5个月'],
  ['2024-03-10', '2024-08-05T00:00:00.000+08:00', '5个月'],
  ['2024-12-10', '2025-01-20', '41天'],
  ['2024-03-10', '2024-03-10', '0'],
  ['2024-03-10', '2024-03-01', '-9天'],
  ['2025-01-05', '2024-12-27', '-9天'],
  ['2024-03-10', '长期', '0'],
])('on %s, a lease that ends on %s shows "%s" left', (today, endDate, left) => {
  // A time without a zone is read as local time; a bare date would be UTC.
  expect(timeLeft(endDate, new Date(`${today}T00:00`))).toBe(left)
})
