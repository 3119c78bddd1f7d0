/*
 * Checks which account texts are masked and which pass through unchanged.
 */
import { expect, it } from 'vitest'
import { maskAccount } from './format'

// Nine digits are the shortest masked text, since the pattern needs 4 + 1 + 4; eight stay whole.
it.each([
  ['6230123456789012', '6230***********9012'],
  ['6230123456789012345', '6230***********2345'],
  ['123456789', '1234***********6789'],
  ['12345678', '12345678'],
  ['6230 1234 5678 9012', '6230 1234 5678 9012'],
  ['A230123456789012', 'A230123456789012'],
])('shows the account %s as %s', (account, shown) => {
  expect(maskAccount(account)).toBe(shown)
})
