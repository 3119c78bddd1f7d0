/*
 * Runs the market through its client against a started platform, and reads the table of goods
 * directly to see what was stored. The tests share the apples, which `test4` sells at 5.8 with a
 * stock of 200; `test5` is the buyer. Expected totals and stocks follow from these numbers.
 */
import * as xccs from '@proto/xccs'
import { XccsPromiseClient } from '@proto/xccs/client'
import { afterAll, beforeEach, expect, it } from 'vitest'
import { startPlatform } from '../testing'
import { goods } from './records'

const { platform, as, close } = await startPlatform()
// The tests change stock and orders, so each needs the initial rows again.
beforeEach(() => platform.reset())
afterAll(close)

const seller = () => as('test4', XccsPromiseClient)
const visitor = () => as('test5', XccsPromiseClient)
const apples = () => goods.all.find(item => item.productName.startsWith('高山红富士'))!

/**
 * Sends a price of 0.01, so a total based on the request would differ clearly from the expected
 * one.
 */
async function order(tradeNum: number, orderType = '1') {
  return (await visitor().addXccsOrderInfo(xccs.XccsOrderInfo.from({ productId: apples().productId, tradeNum, orderType, price: 0.01, totalPrice: 0.01 }))).toObject()
}
const move = async (who: XccsPromiseClient, orderId: string, orderType: string) => (await who.updateXccsOrderInfo(xccs.XccsOrderInfo.from({ orderId, orderType }))).getCode()
const turnover = async () => (await seller().findTradeOrderNum(new xccs.TradeOrderNumReq())).getTotalPrice()

it('places an order at the stored price, not the one in the request, and restores the stock when the order is cancelled', async () => {
  expect(await order(201)).toMatchObject({ code: '500', message: '商品数量已经超出库存量' })
  const { orderId, totalPrice } = await order(200)
  // 200 pieces at 5.8 make 1160. Taking the whole stock also changes the sale state.
  expect([totalPrice, apples().stock, apples().sellStatus]).toEqual([1160, '0', '1'])

  expect(await move(visitor(), orderId, '4')).toBe('500')
  expect([await move(seller(), orderId, '7'), await move(seller(), orderId, '7')]).toEqual(['200', '500'])
  // The seller has already refused the order, so this only removes it from the buyer's list. A
  // stock of 400 would mean that it was given back twice.
  await move(visitor(), orderId, '6')
  expect([apples().stock, apples().sellStatus]).toEqual(['200', '0'])
})

it('puts the same goods into one line of the cart, but refuses to order more than the stock', async () => {
  await order(150, '0')
  const { orderId, tradeNum } = await order(51, '0')
  // The cart accepts 150 + 51 = 201; the stock is checked only when the line becomes an order.
  expect([tradeNum, await move(visitor(), orderId, '1'), apples().stock]).toEqual([201, '500', '200'])
})

it('still counts a finished order as turnover after buyer and seller have deleted it', async () => {
  const before = Number(await turnover())
  const { orderId } = await order(10)
  await move(seller(), orderId, '4')
  await move(visitor(), orderId, '6')
  await seller().batchDeleteXccsOrderInfo(xccs.XccsOrderInfoKeyList.from({ orderIdList: [orderId] }))
  // The initial orders already count as turnover, so only the difference is compared: 10 * 5.8 =
  // 58.
  expect(Number(await turnover()) - before).toBeCloseTo(58)
  expect(apples().stock).toBe('190')
})

it('hides the buyers in the sales records of goods', async () => {
  const [record] = (await visitor().getProductOrderInfo(xccs.XccsOrderInfoDto.from({ productId: apples().productId }))).toObject().xccsOrderInfoDtoList
  expect(record).toMatchObject({ createUserName: expect.stringMatching(/^.\*\*$/), createUserId: '', phone: '' })
})
