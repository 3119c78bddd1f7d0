/*
 * Checks which text, if any, keeps a buyer from ordering 3 units.
 */
import { ProductInfoRes } from '@proto/xccs'
import { expect, it } from 'vitest'
import { obstacleToOrder } from './availability'

// A stock of 3 is just enough and 2 is too small. An empty or missing stock and the state '9'
// raise no objection.
it.each([
  [{ sellStatus: '0', stock: '3' }, undefined],
  [{ sellStatus: '0', stock: '2' }, '商品数量已经超出库存量'],
  [{ sellStatus: '0', stock: '0' }, '商品数量已经超出库存量'],
  [{ sellStatus: '1', stock: '3' }, '该商品已售完'],
  [{ sellStatus: '2', stock: '3' }, '该商品已下架'],
  [{ sellStatus: '3', stock: '3' }, '该商品已删除'],
  [{ sellStatus: '4', stock: '3' }, '该商品已禁售'],
  [{ sellStatus: '9', stock: '' }, undefined],
  [{}, undefined],
])('tells the buyer who wants 3 units of %o: %s', (product, text) => {
  expect(obstacleToOrder(ProductInfoRes.from(product).toObject(), 3)).toBe(text)
})
