/*
 * Checks that estimate multiplies decimals exactly and pads to two places, and that an empty,
 * non-numeric or NaN factor gives undefined.
 */
import { expect, it } from 'vitest'
import { estimate } from './estimate'

it.each([
  [1.5, 2, 300, '900.00'],
  // With floating-point numbers, 1.005 would be rounded down to 1.00.
  ['1.005', '1', '1', '1.01'],
  ['2.08', '', '600', undefined],
  ['2.08', '三', '600', undefined],
  [Number.NaN, 1, 600, undefined],
])('estimates the cost of %s mu (亩) for %s years at %s yuan: %s', (mu, years, price, total) => {
  expect(estimate(mu, years, price)).toBe(total)
})
