/*
 * Checks `warnOf` with units, limits given as text or numbers, and a value without a figure.
 */
import type { Reading } from './readings'
import { expect, it } from 'vitest'
import { warnOf } from './readings'

// A value equal to a limit gives no warning. "关" becomes NaN, for which both comparisons are
// false.
it.each([
  ['2910ppm', 'ppm', '400', '1500', '2910>1500偏高'],
  ['900ppm', 'ppm', '1000', '1500', '900<1000偏低'],
  ['1500ppm', 'ppm', 400, 1500, ''],
  ['-95dbm', 'dbm', -90, -40, '-95<-90偏低'],
  ['8.50', '', 6, 7.5, '8.5>7.5偏高'],
  ['关', '', '', '', ''],
])('says whether the reading %s is too high or too low', (value, unitname, min, max, warn) => {
  expect(warnOf({ value, unitname, min, max } as Reading)).toBe(warn)
})
