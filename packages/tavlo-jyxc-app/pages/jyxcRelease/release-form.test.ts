/*
 * Checks that `findReleased` recognises a sent form among the stored products. The mocked client
 * returns one stored product per case, with at most one field altered, and the expected result is
 * its id or an empty list.
 */
import { ProductInfoListRes } from '@proto/xccs'
import { expect, it, vi } from 'vitest'
import { findReleased, releaseForm } from './release-form'

/**
 * `vi.mock` is moved above the imports, so its factory can use `found` only if that is hoisted
 * too.
 */
const found = vi.hoisted(() => vi.fn())
vi.mock('../../clients', () => ({ JyxcAppPromiseClient: { getProductInfoByKeyword: found } }))

const form = { ...releaseForm(), productName: '秋黄瓜', productPrice: '5', salePrice: '2.50', stock: '10', pickDate: '2026-09-01 06:00:00', images: 'b', coverPicture: 'a', slideShowImage: 'a,c', storeId: 's', goodsArea: '推荐' }
/**
 * The empty fee of the form matches "0" here, because `Number('')` is 0.
 */
const stored = { ...form, productLable: form.lableName, productPrice: '5.0', salePrice: '2.5', pickDate: '2026-09-01 06:00:00.0', expressFee: '0', createTime: '2026-09-01 08:00:00.0' }
/**
 * Months count from 0, so 8 is September.
 */
const since = new Date(2026, 8, 1, 7, 55).getTime()

it.each([
  ['finds one with numbers and times in another format', {}, true],
  ['ignores one with the same pictures, but another name', { productName: '春黄瓜' }, false],
  ['ignores one with another picture', { images: 'd' }, false],
  ['ignores one with another stock', { stock: '100' }, false],
  ['ignores one that was created before the form was sent', { createTime: '2026-09-01 07:00:00' }, false],
])('looks among the stored products for the one that was sent, and %s', async (_, other, isFound) => {
  found.mockResolvedValue(ProductInfoListRes.from({ productInfoResList: [{ ...stored, ...other, productId: '1' }] }))
  expect(await findReleased(form, since)).toEqual(isFound ? ['1'] : [])
})
