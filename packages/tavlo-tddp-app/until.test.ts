/*
 * Checks how formatValue picks its unit and what GetEncryption returns on failure.
 */
import { expect, it } from 'vitest'
import { formatValue, GetEncryption } from './until'

// Number('') is 0, hence "0元"; 12345 / 10,000 is 1.2345, cut to "1.23万".
it.each([
  ['', '0元'],
  [1234.5678, '1,234.568元'],
  ['12345', '1.23万元'],
  [250_000_000, '2.50亿元'],
  ['面议', '-'],
])('formats %s as %s', (value, text) => {
  expect(formatValue(value, '元')).toBe(text)
})

it('returns false instead of the encrypted text if no public key is set', async () => {
  expect(await GetEncryption('密码')).toBe(false)
})
