/*
 * Checks how figures, card numbers and portrait ids are turned into text, above all around the
 * limits where the unit changes.
 */
import { expect, it } from 'vitest'
import { columnsIn, formatValue, lastId, maskCard, scaled } from './format'

it.each([
  [9999, undefined, '9,999'],
  ['25000', '元', '2.50万元'],
  [10000, undefined, '1.00万'],
  ['0', '亩', '0亩'],
  ['', '元', ''],
  ['--', '元', '--'],
])('formats %j with the unit %s as %j', (value, unit, text) => expect(formatValue(value, unit)).toBe(text))

it.each([
  ['shows the column in 万元 if no figure except 0 is below 10000', ['31259400', '0', 220_580], '金额(万元)', ['3125.94', '0.00', '22.06']],
  ['shows the column in 元 if one figure is below 10000', ['31259400', '40.5', ''], '金额(元)', ['31,259,400', '40.5', '']],
  ['shows the column in 元 if it has no figures', ['0', '--'], '金额(元)', ['0', '--']],
])('%s', (_, figures, heading, texts) => {
  // Each figure serves as a whole row, so the table has one column, whose heading and cells are
  // compared together.
  const columns = columnsIn('元', figures, { 金额: figure => figure })
  expect(Object.entries(columns).map(([heading, cell]) => [heading, figures.map(cell)])).toEqual([[heading, texts]])
})

it('shows a total in 元, from 10000 on in 万元, and from 100 million on in 亿元', () => {
  // 99,999,999 is still below 1e8, so it is divided by 10,000, and 9999.9999 is rounded to
  // "10000.00" in 万元 rather than shown as 1.00亿元.
  expect(['2049.5', 9999, 12345, 99_999_999, 9_876_543_210].map(total => Object.values(scaled(total, '元')).join('')))
    .toEqual(['2049.50元', '9999.00元', '1.23万元', '10000.00万元', '98.77亿元'])
})

it('masks a card number, and leaves an empty one empty', () => expect(['6222021234567890', ''].map(maskCard)).toEqual(['622202**********890', '']))

// `undefined` triggers the default parameter, so the result is "".
it('returns the last of several portrait ids', () => expect(['a,b', 'a', undefined].map(lastId)).toEqual(['b', 'a', '']))
