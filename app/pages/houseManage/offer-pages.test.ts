/*
 * Runs `countedFromZero` against in-memory services with both ways of numbering pages.
 */
import { expect, it } from 'vitest'
import { countedFromZero } from './offer-pages'

/**
 * 45 offers make pages of 20, 20 and 5 rows.
 */
const offers = Array.from({ length: 45 }, (_, index) => ({ homeSupplyId: `${index}` }))

it.each([
  ['counts from 0', (curPage: number) => curPage],
  ['returns the same page for 0 and 1', (curPage: number) => Math.max(curPage - 1, 0)],
])('returns every offer once from a service that %s, also after a reload', async (_, indexOf) => {
  const read = countedFromZero(async curPage => ({ resultsList: offers.slice(indexOf(curPage) * 20).slice(0, 20) }))
  const readAll = async () => [await read(1), await read(2), await read(3)].flatMap(page => page.resultsList)
  expect(await readAll()).toEqual(offers)
  // The second pass uses the same `read`, so it starts with the offset that the first one found.
  expect(await readAll()).toEqual(offers)
})

it('returns the second page even if an offer was added after the first page was loaded', async () => {
  const rows = [...offers]
  const read = countedFromZero(async curPage => ({ resultsList: rows.slice(Math.max(curPage - 1, 0) * 20).slice(0, 20) }))
  await read(1)
  // Number 1 now returns 19 of the 20 remembered ids, more than half, so number 2 is requested.
  rows.unshift({ homeSupplyId: 'new' })
  expect((await read(2)).resultsList).toEqual(rows.slice(20, 40))
})
