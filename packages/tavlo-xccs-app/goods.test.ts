/*
 * Checks how withCode edits a comma-joined list and how totalOf multiplies prices.
 */
import { expect, it } from 'vitest'
import { totalOf, withCode } from './goods'

// Splitting "" gives one empty entry, hence the leading comma in ",4". Codes are compared whole,
// so removing 4 keeps 14.
it.each([
  ['', '4', true, ',4'],
  [',4', '4', false, ''],
  ['1', '1', false, ''],
  ['1,4', '1', false, '4'],
  [',1', '1', true, ',1'],
  ['14,4', '4', false, '14'],
])('changes the codes "%s" when code %s is set to %s: "%s"', (codes, code, isOn, expected) => {
  expect(withCode(codes, code, isOn)).toBe(expected)
})

it.each([['2.5', 3, '7.5'], ['1.1', 3, '3.3'], ['19.99', 100, '1999'], ['', 2, ''], ['面议', 2, '']])('multiplies the price "%s" by %i: "%s"', (price, count, total) => {
  expect(totalOf(price, count)).toBe(total)
})
