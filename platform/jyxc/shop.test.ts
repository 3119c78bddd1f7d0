/*
 * Exercises the shop's services as named users against a running platform, checking the replies
 * and the rows behind them. `order` creates an order line, and `settle` sends its `orderId` back
 * with delivery details, much as a checkout form would. The tests also read and edit the `goods`,
 * `orders` and `stores` tables directly, so the platform is reset before each test to keep one
 * test's changes out of the next.
 */
import { StringValue } from '@proto/types'
import { AddProductInfoReq, UnifiedorderRequestProto, XccsOrderInfo, XccsOrderInfoDto, XccsOrderInfoDtoList, XccsOrderInfoKeyList, XccsPromiseClient, XccsStore } from '@proto/xccs'
import { afterAll, beforeEach, expect, it } from 'vitest'
import { startPlatform } from '../testing'
import { goods, orders } from '../xccs/records'
import { stores } from './records'

const { platform, url, as, close } = await startPlatform()
const client = (name: string) => as(name, XccsPromiseClient)
beforeEach(() => platform.reset())
afterAll(close)

/**
 * Gives the live row, not a copy: assigning to its `stock` changes what the service checks.
 */
const named = (productName: string) => goods.where({ productName, modelType: '1' }).all[0]!
/**
 * `updateXccsOrderRelation` rejects lines whose `orderType` is not the placed state, '1', and
 * refuses those without an address, a name or a phone number.
 */
const delivery = { orderType: '1', receiveAddress: '1号', linkName: '王五', phone: '13800000000' }

/**
 * With '0' the line goes into the basket. With '1' it is bought directly and waits for payment in
 * state '5'.
 */
async function order(buyer: string, name: string, tradeNum: number, orderType = '0') {
  return (await client(buyer).addXccsOrderInfo(XccsOrderInfo.from({ productId: named(name).productId, tradeNum, orderType }))).toObject()
}

async function settle(buyer: string, lines: { orderId: string }[]) {
  return (await client(buyer).updateXccsOrderRelation(XccsOrderInfoDtoList.from({ resultsList: lines.map(({ orderId }) => ({ orderId, ...delivery })) }))).toObject()
}

it('places an order only if all of its lines are in the buyer\'s basket and in stock', async () => {
  const lines = [await order('test5', '沙瓤西红柿', 3), await order('test5', '顶花黄瓜', 2)]
  const { stock } = named('沙瓤西红柿')
  // The cucumbers are now one short of the 2 ordered, while the tomatoes still pass the stock
  // check.
  named('顶花黄瓜').stock = '1'
  expect((await settle('test5', lines)).message).toBe('顶花黄瓜库存不足，仅剩1斤')
  // Three refusals: a line from someone else's basket, no lines, and the same line twice.
  for (const [buyer, sent] of [['test3', [lines[0]!]], ['test5', []], ['test5', [lines[0]!, lines[0]!]]] as const)
    expect((await settle(buyer, [...sent])).code).toBe('500')
  // The tomato line comes first, so unchanged stock and state '0' show that nothing is placed
  // before all lines have been checked.
  expect([named('沙瓤西红柿').stock, orders.get(lines[0]!.orderId).orderType]).toEqual([stock, '0'])
  expect((await client('test3').getXccsOrderRelationRead(XccsOrderInfoKeyList.from({ orderIdList: [lines[0]!.orderId] }))).toObject().xccsOrderInfoDtoList).toEqual([])

  expect((await settle('test5', [lines[0]!])).code).toBe('200')
  // The line has left the basket, so settling it again finds nothing and cannot take the stock
  // twice.
  expect((await settle('test5', [lines[0]!])).code).toBe('500')
  expect(Number(named('沙瓤西红柿').stock)).toBe(Number(stock) - 3)
})

it('cancels an order that the buyer deletes, unless the seller has already confirmed it', async () => {
  const { stock } = named('沙瓤西红柿')
  const line = await order('test5', '沙瓤西红柿', 3)
  // Searches the whole reply as text for the order id. An empty `type` asks for the user's sales,
  // 'buy' for the purchases.
  const listed = async (name: string, type: string, orderType: string) => JSON.stringify((await client(name).getOrderInfoJyxc(XccsOrderInfoDto.from({ type, orderType }))).toObject()).includes(line.orderId)
  await settle('test5', [line])
  // `test4` sells these tomatoes; the third user is another seller, who must not see the order.
  expect([await listed('test5', 'buy', '1'), await listed('test4', '', '1'), await listed('村民（二）', '', '1')]).toEqual([true, true, false])
  // An order under way is on a list of its own for the buyer, but not for the seller.
  orders.get(line.orderId).orderType = '2'
  expect([await listed('test5', 'buy', '1'), await listed('test5', 'buy', '2'), await listed('test4', '', '1')]).toEqual([false, true, true])
  await client('test5').deleteXccsOrderInfo(StringValue.of(line.orderId))
  // Deleting the order removes it for both sides and returns the 3 units to stock.
  expect([await listed('test5', 'buy', '1'), await listed('test4', '', '1'), named('沙瓤西红柿').stock]).toEqual([false, false, stock])

  // `listed` reads `line.orderId` when it is called, so overwriting the fields of `line` points it
  // at the new order.
  Object.assign(line, await order('test5', '沙瓤西红柿', 3))
  await settle('test5', [line])
  await client('test4').updateXccsOrderInfo(XccsOrderInfo.from({ orderId: line.orderId, orderType: '4' }))
  await client('test5').deleteXccsOrderInfo(StringValue.of(line.orderId))
  // The buyer's list for '1' includes confirmed orders, so the order's absence is due to the
  // deletion. The seller keeps it.
  expect([await listed('test5', 'buy', '1'), await listed('test4', '', '4')]).toEqual([false, true])
})

it('accepts only one payment for an order, and only of the right amount', async () => {
  const { orderId } = await order('test5', '沙瓤西红柿', 3, '1')
  const prepare = async (name: string, totalPrice: number) => (await client(name).unifiedOrderForApp(UnifiedorderRequestProto.from({ orderId, totalPrice }))).toObject()
  const pay = async (signed: object) => (await fetch(`${url}/outside/wallet/pay`, { method: 'POST', body: JSON.stringify(signed) })).ok

  expect(await prepare('test5', 0.01)).toMatchObject({ issuccess: false, resultmsg: '支付金额与订单不符' })
  // The amount is right, but the order is looked up among the caller's own purchases.
  expect((await prepare('test3', 7.5)).issuccess).toBe(false)
  const signed = await prepare('test5', 7.5)
  expect([await pay({}), await pay({ ...signed, sign: 'other' }), orders.get(orderId).orderType]).toEqual([false, false, '5'])
  // The first payment moves the order out of the unpaid state, so the same signed payment is
  // refused the second time.
  expect([await pay(signed), await pay(signed), orders.get(orderId).orderType]).toEqual([true, false, '1'])
})

it('lets only the owner change a shop and its shelves', async () => {
  const { storeId, addressId } = stores.all[0]!
  const read = async () => (await client('test5').findXccsStoreById(StringValue.of(storeId))).toObject()
  const before = await read()
  const form = XccsStore.from({ storeId, addressId, storeName: '新名字', goodsArea: '推荐,新品尝鲜' })
  const release = AddProductInfoReq.from({ modelType: '1', storeId, productName: '桃', productPrice: '1', salePrice: '1', stock: '1' })
  for (const call of [() => client('test3').updateXccsStore(form), () => client('test5').addXccsStore(form), () => client('test3').addProductInfo(release)])
    await expect(call()).rejects.toMatchObject({ code: 7 })
  // `test3` may open a shop, but this address belongs to another user. Such a refusal arrives as a
  // message in the reply, not as an error.
  expect((await client('test3').addXccsStore(form)).getMessage()).toBe('店铺地址不存在，请重新选择')

  await client('test4').updateXccsStore(form)
  const after = await read()
  // The second shelf is named in the form again and keeps its id. The goods carry a copy of the
  // shop's name, which must follow the change.
  expect([after.goodAreaName, after.goodAreaId.split(',')[1], named('沙瓤西红柿').storeName]).toEqual(['推荐,新品尝鲜', before.goodAreaId.split(',')[1], '新名字'])
})
