/*
 * Checks the text, page and date helpers at the borders where their results change. The table rows
 * call the functions while the file loads, so `console.log` is silenced above them and their test
 * only compares finished texts.
 */
import { expect, it, vi } from 'vitest'
import { checkEndTime, formatValue, getDeltaT, GetPercent, objectEmpty, pageCount, tampToTime, timestampToTime, tuominToIdcard, tuominToPhone } from './format'

vi.spyOn(console, 'log').mockReturnValue()
const morning = new Date(2021, 9, 1, 8, 5, 9).getTime()

// 12 characters is the shortest ID number that gets masked: 6 kept, a digit, any character, 4
// kept. A zero time is empty for `timestampToTime`, but a real date for `tampToTime`: the epoch,
// in UTC+8.
it.each([
  [formatValue(9999.5, '元'), '9999.5元'],
  [formatValue(1000 / 3, '元'), '333.3333元'],
  [formatValue(10000), '1.0000万'],
  [formatValue('123456', '人'), '12.3456万人'],
  [formatValue('100000000', '元'), '1.0000亿元'],
  [formatValue(-20000, '元'), '-20000元'],
  [formatValue(undefined, '亩'), '0亩'],
  [formatValue('', '亩'), '0亩'],
  [formatValue('待核实', '亩'), '-'],
  [formatValue(Number.NaN), '-'],

  [tuominToIdcard('152501198001011234'), '152501****1234'],
  [tuominToIdcard('15250119800101123X'), '152501****123X'],
  [tuominToIdcard('123456789012'), '123456****9012'],
  [tuominToIdcard('12345678901'), '12345678901'],
  [tuominToIdcard(''), ''],
  [tuominToPhone('+86 13812345678'), '+86 138****5678'],
  [tuominToPhone('办公室 0479-123456'), '办公室 0479-123456'],
  [tuominToPhone(undefined), ''],

  [timestampToTime(0), ''],
  [timestampToTime(morning), '2021/10/01 08:05:09'],
  [timestampToTime(morning, 'YYYY-MM-DD'), '2021/10/01 '],
  [tampToTime(morning), '2021/10/01 08:05'],
  [tampToTime(0), '1970/01/01 08:00'],

  [GetPercent(1, 3), '33.33%'],
  [GetPercent('1', '2'), '50%'],
  [GetPercent('', 3), '-'],
  [GetPercent(5, 0), '0%'],
])('formats numbers, dates and percentages, and masks ID card and phone numbers (row %#)', (text, expected) => {
  expect(text).toBe(expected)
})

it('treats 0, false, "" and empty lists as empty fields', () => {
  expect([{}, { a: 0, b: '', c: null, d: [], e: false }, { a: '0' }, { a: [0] }].map(objectEmpty)).toEqual([true, true, false, false])
})

it('returns how many pages a list has', () => {
  expect([[0, 10], [5, 10], [20, 10], [21, 10]].map(([total, size]) => pageCount(total!, size!))).toEqual([0, 1, 2, 3])
})

it('rejects an end date before the start date, and tells the user', () => {
  // Compared as texts, 2021-10-02 would come before 2021-10-1, so the first pair needs parsed
  // dates. Equal dates are in order.
  expect([['2021-10-02', '2021-10-1'], ['2021-10-01', '2021/10/01'], ['2021-10-02', '']].map(([start, end]) => checkEndTime(start, end)))
    .toEqual([false, true, true])
  expect(document.body.textContent).toContain('结束时间要大于开始日期')
})

it('returns the time between two dates', () => {
  // `days` spans the whole period, not the rest after the months: 31 + 30 + 2 = 63.
  expect(getDeltaT('2021-10-03 09:01:01', '2021-08-01 08:00')).toEqual({ years: 0, months: 2, days: 63, hours: 1, minutes: 1, seconds: 1 })
  expect(getDeltaT('2023-03-01', '2020-12-01')).toMatchObject({ years: 2, months: 3 })
  // November to March is 4 months, but day 10 comes before day 20, so only 3 are complete.
  expect(getDeltaT('2021-03-10', '2020-11-20')).toMatchObject({ years: 0, months: 3 })
  expect(Object.values(getDeltaT('2021-03-10', '不详'))).toEqual(Array.from({ length: 6 }).fill(Number.NaN))
  // Minus 36 hours gives -1 day and -12 hours, while `months` stops at 0.
  expect(getDeltaT('2021-01-01', '2021-01-02 12:00')).toMatchObject({ months: 0, days: -1, hours: -12 })
})
