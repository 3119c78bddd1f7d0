/*
 * Runs `findPhotos` on a stubbed reply whose entries mix the categories.
 */
import { expect, it, vi } from 'vitest'
import { findPhotos } from './photos'

/**
 * Vitest moves `vi.mock` above the imports, so its factory can use `find` only if `vi.hoisted`
 * creates it just as early.
 */
const find = vi.hoisted(() => vi.fn())
vi.mock('@packages/tavlo-core-app/clients', () => ({ zaraPromiseClient: { findCountryVillageImageList: find } }))

const photo = (imageCategory: string, imgSrc: string) => ({ imageCategory, imgSrc })

it('separates the photos of the village from those of its honours, and skips entries without a file', async () => {
  // The third entry has category "1" but an empty path, and "3" is neither category, so "a,d" and
  // "b" remain.
  find.mockResolvedValue({ toObject: () => ({ resultsList: [photo('1', 'a'), photo('2', 'b'), photo('1', ''), photo('3', 'c'), photo('1', 'd')] }) })
  expect(await findPhotos('village')).toEqual({ village: 'a,d', honours: 'b' })
})
