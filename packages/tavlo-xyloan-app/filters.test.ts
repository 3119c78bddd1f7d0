/*
 * Checks the display texts for amounts, identity numbers and times, including missing values and
 * zeros.
 */
import { expect, it } from 'vitest'
import { IDCardFormat, moneyFormat, timeFormat, wanFormat } from './filters'

// A missing amount and the number 0 return the number 0 early. The text "0" is truthy, so it is
// formatted with two decimals.
it.each([
  [undefined, 0],
  [0, 0],
  ['0', '0.00'],
  [{ value: '' }, '0.00'],
  [{ value: '12.3' }, '12.30'],
  ['3.14159', '3.14159'],
  [{ value: '1234567' }, '1,234,567.00'],
  [{ value: '3.3E+5' }, '330,000.00'],
])('formats the amount %j as %s', (amount, text) => expect(moneyFormat(amount)).toBe(text))

// Rounding is to hundredths of 万元: 12350 / 100 is 123.5, which rounds to 124 and gives 1.24.
it.each([
  [undefined, ''],
  ['0', '0万元'],
  [{ value: '3440000' }, '344万元'],
  [12345, '1.23万元'],
  [12350, '1.24万元'],
  [9999, '1万元'],
])('formats %j yuan as "%s"', (amount, text) => expect(wanFormat(amount)).toBe(text))

it.each([
  ['990121198503121234', '990****1234'],
  ['99012119850312123X', '990****2123X'],
  ['A12345', 'A12345'],
])('masks the identity number %s as %s', (number, text) => expect(IDCardFormat(number)).toBe(text))

it('formats a time, and shows nothing for 0', () => {
  expect(timeFormat({ seconds: 0 })).toBe('')
  // `seconds` holds milliseconds here, since `timeFormat` passes it on without multiplying.
  expect(timeFormat({ seconds: new Date(2021, 2, 5, 8, 4, 9).getTime() })).toBe('2021-03-05 08:04:09')
})
