/*
 * Checks how amounts, dates, ids and texts turn into message values and back. Tables of input and
 * expected output cover the money and time conversions one by one; the last test then runs a whole
 * object through `transforms`, which picks a conversion by type name.
 */
import { describe, expect, it } from 'vitest'
import { BigDecimalValue, StringValue, Timestamp, transforms, UUIDValue } from './index'

describe('money', () => {
  // The number 0 counts as no amount, while the text "0" is one.
  it.each([
    ['', ''],
    [null, ''],
    [0, ''],
    ['0', '0'],
    [1.5, '15000'],
    ['0.35', '3500'],
    ['1.23456', '12345.6'],
    [3, '30000'],
    ['0.57', '5700'],
    ['0.07', '700'],
    ['1.', '10000'],
    ['abc', 'NaN'],
  ])('converts %j in units of 10,000 yuan to "%s" yuan', (amount, yuan) => {
    expect(BigDecimalValue.ofWan(amount).getValue()).toBe(yuan)
  })

  it.each([
    ['', '0'],
    ['30000', '3'],
    ['15000', '1.5'],
    ['12345', '1.2345'],
    ['1234.5678', '0.123457'],
    ['1234.567', '0.1234567'],
    ['0.001', '1e-7'],
    ['-20000', '-2'],
  ])('converts "%s" yuan to "%s" in units of 10,000', (value, wan) => {
    expect(BigDecimalValue.getWan({ value })).toBe(wan)
  })

  // Surplus decimals are cut off, not rounded, so 999.995 shows as 999.99. Leading zeros stay and
  // are grouped like other digits.
  it.each([
    ['', '0.00'],
    ['5', '5.00'],
    ['1000', '1,000.00'],
    ['1234567', '1,234,567.00'],
    ['1234.5', '1,234.50'],
    ['0.129', '0.12'],
    ['999.995', '999.99'],
    ['.5', '0.50'],
    ['0012', '0,012.00'],
    ['12a', 'invalid value'],
    ['-1', 'invalid value'],
    ['1e5', 'invalid value'],
  ])('formats "%s" as "%s"', (text, shown) => {
    expect(BigDecimalValue.format(text)).toBe(shown)
  })
})

describe('times', () => {
  const utc = Date.UTC(2021, 9, 1)
  const local = new Date(2021, 9, 1, 8, 5).getTime()

  // A date alone means midnight UTC; with a time it is local unless it ends in Z, where 08:05 is
  // 485 minutes. The epoch day gives 1, which keeps it apart from 0 for no date.
  it.each<[Date | string | number | null, number]>([
    [null, 0],
    ['', 0],
    [utc, utc],
    [new Date(utc), utc],
    ['2021-10-01', utc],
    ['2021/10/1', utc],
    ['1970-01-01', 1],
    ['2021-10-01 08:05', local],
    ['2021-10-01T08:05:00', local],
    ['2021-10-01T08:05:00Z', utc + 485 * 60_000],
  ])('converts %j to milliseconds', (date, milliseconds) => {
    expect(Timestamp.of(date).toObject()).toEqual({ seconds: milliseconds, nanos: 0 })
  })

  it.each(['2021-02-30', 'tomorrow'])('refuses "%s"', (text) => {
    expect(() => Timestamp.of(text)).toThrow(`"${text}" is no date`)
  })

  it('formats times as local dates', () => {
    expect(Timestamp.DateFormat(local)).toBe('2021-10-01')
    expect(Timestamp.DateFormat(0)).toBe('1970-01-01')
    expect(new Timestamp().DateFormat(local)).toEqual({ Y: 2021, M: 10, D: '01' })
  })
})

it('leaves ids and texts unchanged, even if they are empty or have spaces around them', () => {
  expect(UUIDValue.of('').toObject()).toEqual({ value: '' })
  expect(StringValue.of(' a ').getValue()).toBe(' a ')
})

it('converts each value of an object to the type at the same position in a list', () => {
  // `rest` has no type at its position and `other` an unknown one, so both pass unchanged. `empty`
  // is falsy and skips its conversion: the result is '' and not [''].
  const record = { id: 'a', price: '5', yuan: '1.5', date: 9, count: '12px', flag: true, none: 'x', other: 'y', empty: '', rest: 'z' }
  const types = ['UUIDValue', 'BigDecimalValue', 'Wanyuan', 'Timestamp', 'IntValue', 'Bool', '', 'Other', 'StringValue']
  expect(transforms(record, types)).toEqual([['a'], ['5'], ['15000'], [9, 0], 12, 'true', undefined, 'y', '', 'z'])
})
