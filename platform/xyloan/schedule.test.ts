/*
 * Tests the calculation of instalments in three ways: known results for each repayment method,
 * rules that must hold for many combinations of amount and rate, and the due dates at the ends of
 * months.
 */
import Big from 'big.js'
import { expect, it } from 'vitest'
import { monthsBetween, scheduleOf } from './schedule'

/**
 * scheduleOf does not look for this text. It falls through to the last branch, as '其它' does.
 */
const monthly = '按月付息,到期一次性还本'

function schedule(method: string, capital: string, rate: string, start: string, end: string) {
  return scheduleOf({ method, capital: new Big(capital), rate: new Big(rate), start: Date.parse(start), end: Date.parse(end) })
}

// Third row: 5700 at 4.35 % for 12 months costs 247.95 interest. A twelfth, rounded down, is
// 20.66, so the last instalment carries 20.69 plus the capital, 5720.69.
it.each([
  // method, capital, rate, end, number of instalments, first instalment, last instalment
  ['等额本息', '100000', '4.35', '2025-01-15', 12, '8530.99', '8531.01'],
  ['等额本息', '10000', '0', '2024-04-15', 3, '3333.33', '3333.34'],
  [monthly, '5700', '4.35', '2025-01-15', 12, '20.66', '5720.69'],
  ['其它', '120000', '6', '2024-07-15', 6, '600.00', '120600.00'],
  ['一次性还款付息', '344000', '3.85', '2025-07-15', 1, '363866.00', '363866.00'],
])('calculates the instalments of a loan: %s, %s yuan at %s %%', (method, capital, rate, end, count, first, last) => {
  const due = schedule(method, capital, rate, '2024-01-15', end).map(one => one.capital.plus(one.interest).toFixed(2))
  expect([due.length, due[0], due.at(-1)]).toEqual([count, first, last])
})

// Tiny amounts are the hard case: 0.07 over 36 months rounds to a payment of 0.00, and the last
// instalment must take it all.
it('splits the capital among the instalments exactly, in whole cents and without negative amounts', () => {
  for (const method of ['等额本息', monthly, '一次性还款付息']) {
    for (const capital of ['0.07', '16', '5700', '33333.33', '3440000']) {
      for (const rate of ['0', '0.01', '4.35', '23.9999']) {
        const due = schedule(method, capital, rate, '2024-01-31', '2027-01-31')
        const parts = due.flatMap(one => [one.capital, one.interest])
        expect(due.reduce((total, one) => total.plus(one.capital), new Big(0)).toFixed(), `${method} ${rate}`).toBe(capital)
        expect(parts.filter(part => part.lt(0) || !part.round(2).eq(part)).map(String), `${method} ${capital} ${rate}`).toEqual([])
      }
    }
  }
})

// Due dates are counted from the start, not from the previous one, so 29 February is followed by
// 31 March.
it('makes an instalment due every month, and the last one at the end of the loan', () => {
  const days = schedule(monthly, '1000', '5', '2024-01-31', '2024-04-10').map(({ day }) => new Date(day).toISOString().slice(0, 10))
  expect(days).toEqual(['2024-02-29', '2024-03-31', '2024-04-10'])
  expect(['2025-01-14', '2025-01-15', '2025-01-16'].map(end => monthsBetween(Date.parse('2024-01-15'), Date.parse(end)))).toEqual([12, 12, 13])
})
