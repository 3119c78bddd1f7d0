/*
 * Checks the texts and amounts shown for products and shops: split prices, totals, picture tags
 * and the age of a shop. Dates are computed relative to the current time, so the results do not
 * depend on the day of the run.
 */
import { saleState } from '@codes/xccs'
import { loadedAt } from '@kit/data'
import { formatDate } from '@kit/date'
import { expect, it } from 'vitest'
import { computed } from 'vue'
import { cornerTag, priceParts, storeAge } from './display'
import { sumOf, totalOf } from './money'

const daysAgo = (days: number) => formatDate(Date.now() - days * 86_400_000, 'YYYY-MM-DD HH:mm:ss')

// '1.005' becomes 1.01 because the rounding is decimal; the built-in `toFixed(2)` would give 1.00.
it.each([
  ['2.996', '3', '.00/斤'],
  ['1.005', '1', '.01/斤'],
  [12.8, '12', '.80/斤'],
  ['0', '0', '/斤'],
  ['面议', '0', '/斤'],
  [undefined, '0', '/斤'],
])('splits the price %s into "%s" and "%s"', (price, whole, rest) => expect(priceParts(price, '斤')).toEqual({ whole, rest }))

it('adds amounts of money without rounding errors', () => {
  expect(sumOf([1.1, 2.2, 3.3])).toBe('6.60')
  // The lines come to 7.50 and 10.05, which add up to 17.55.
  expect(totalOf([{ price: 2.5, tradeNum: 3 }, { price: 3.35, tradeNum: 3 }])).toBe('17.55')
  expect(totalOf([])).toBe('0.00')
})

// Only whole days count: 1.9 days are 1 and still fresh, 2.1 days are 2 and no longer. The ending
// '.0' is cut off before the date is read.
it.each([
  ['0', daysAgo(0), '售罄'],
  ['3', daysAgo(1.9), '抢鲜'],
  ['3', daysAgo(2.1), undefined],
  ['3', `${daysAgo(3)}.0`, undefined],
  ['3', daysAgo(-5), '抢鲜'],
  ['3', '', '抢鲜'],
  [undefined, undefined, undefined],
])('gives a product with the stock %s, picked at "%s", the tag %s', (stock, pickDate, text) => expect(cornerTag({ stock, pickDate })?.text).toBe(text))

it('gives a product that the seller has marked as sold out the tag 售罄, whatever its stock', () => {
  expect(cornerTag({ stock: '3', sellStatus: saleState.soldOut })?.text).toBe('售罄')
})

it('does not change the tag of a product whenever a page loads, as that would render all products again', () => {
  const tag = computed(() => cornerTag({ stock: '3' }))
  const before = tag.value
  loadedAt.value++
  // `toBe` compares identity, so an equal but newly created tag would fail here.
  expect(tag.value).toBe(before)
})

it.each([[800, '入驻2年'], [400, '入驻1年'], [340, '入驻11个月'], [20.5, '入驻20天'], [0.5, '新入驻']])('shows the age of a shop after %d days as %s', (days, text) => {
  expect(storeAge(daysAgo(days))).toBe(text)
})
