/*
 * Checks the calculations and limits behind the loan pages: premiums, amounts in 万元, instalment
 * dates, drawdowns and the ids of uploads. Most cases sit at a boundary or use input that is not a
 * plain number.
 */
import { expect, it } from 'vitest'
import { uploadedFile } from './files'
import { instalmentDay } from './instalment-day'
import { exactWan, inWan, premiumOf } from './money'
import { canDrawAgain, obstacleTo } from './pages/myloan/drawdown'

it.each([
  ['344000', '1.1', '3784.00'],
  ['100000', '1.5', '1500.00'],
  // The exact premium is 101.505. With floating-point numbers it would be rounded down to 101.50.
  ['10050', '1.01', '101.51'],
  ['100000', '', '0.00'],
])('the premium on %s yuan at %s percent is %s', (amount, rate, premium) => {
  expect(premiumOf({ value: amount }, { value: rate }).toFixed(2)).toBe(premium)
})

it('for an amount that is no number, shows an empty text and a premium of 0.00', () => {
  // `premiumOf` must check the text before it calculates, because big.js throws an error for a
  // text that is no number.
  const [damaged, amount] = [{ value: '待定' }, { value: '12000' }]
  expect([inWan(damaged), exactWan(damaged), premiumOf(damaged, amount).toFixed(2), exactWan(amount)]).toEqual(['', '', '0.00', '1.2万元'])
})

// Numbers below 100,000,000 are read as the digits of a date, larger ones as seconds. Noon local
// time keeps the second case away from a change of day. Month 13 in the last case gives an empty
// text.
it.each([
  [20270305, '2027-03-05'],
  [new Date(2027, 2, 5, 12).getTime() / 1000, '2027-03-05'],
  [0, ''],
  [20271345, ''],
])('reads the date %d of an instalment as "%s"', (refundDate, day) => expect(instalmentDay(refundDate)).toBe(day))

it.each([
  ['90000', '100000', true],
  ['100000.00', '100000', false],
  ['0', '100000', false],
  ['', '100000', false],
])('offers a further drawdown with %s of %s yuan left: %s', (usable, total, isOffered) => expect(canDrawAgain(usable, total)).toBe(isOffered))

// Both limits are inclusive: 10000 and 90000 pass, while one cent more than 90000 does not. "2e4"
// would be 20000 as a JavaScript number, yet it is refused. The comma has a message of its own.
it.each([
  ['10000', false],
  ['90000', false],
  ['90000.01', '使用金额不能超过可借金额'],
  ['abc', '使用金额不能超过可借金额'],
  ['2e4', '使用金额不能超过可借金额'],
  ['20,000', '请输入不带逗号的金额'],
  ['9999', '使用金额不能低于10000元'],
  ['', '使用金额不能低于10000元'],
])('for a drawdown of "%s" with 90000 yuan left, returns the error message or false: %s', (typed, obstacle) => expect(obstacleTo(typed, '90000')).toBe(obstacle))

it('gives two uploads different ids, even in the same millisecond', () => {
  const [first, second] = ['app/2027/a1.jpg', 'app/2027/b2.png'].map(path => uploadedFile('IFTC_00_IFTC_01', path))
  expect([first!.fileName, second!.fileName]).toEqual(['a1', 'b2'])
  // Both uploads usually get the same `Date.now()`, so the second id must come from the last one
  // plus 1.
  expect(first!.id).not.toBe(second!.id)
})
