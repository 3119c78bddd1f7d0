/*
 * Checks the ages, sexes and birth dates read from ID card numbers and date texts, with the clock
 * held at one day so that the ages stay fixed.
 */
import { afterAll, expect, it, vi } from 'vitest'
import { GetAge, GetSex, interceptIdcard, jsGetAge } from './id-card'

// Months count from 0, so this is 15 June: a birthday on the 15th has been reached, one on the
// 16th has not.
vi.useFakeTimers({ now: new Date(2024, 5, 15) })
afterAll(() => void vi.useRealTimers())

it.each([
  ['1985-06-15', 39],
  ['1985-06-16', 38],
  ['1985-07-01', 38],
  ['1985-05-31', 39],
  ['2024-01-01', 0],
  ['2025-01-01', -1],
  ['', 0],
])('returns the age for the birth date "%s"', (day, age) => {
  expect(jsGetAge(day)).toBe(age)
})

it.each([
  ['152501198506151234', 39, '男'],
  ['15250119850616124X', 38, '女'],
  ['152501850615123', 39, '男'],
  ['152501', 0, ''],
  ['', 0, ''],
])('reads age and sex from the ID card number "%s"', (id, age, sex) => {
  expect([GetAge(id), GetSex(id)]).toEqual([age, sex])
})

it('reads the birth date from an ID card number', () => {
  expect(interceptIdcard('152501198506151234')).toBe('1985/06/15')
})
