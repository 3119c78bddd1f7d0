// Tests the access rights in the market and in the fresh-food shop, which share one service.
import type { Requests } from '../testing'
import { saleState, shopOrder } from '@codes/xccs'
import { StringValue } from '@proto/types'
import { ProductInfoQueryReq, UpdateProductInfoReq, XccsOrderInfo } from '@proto/xccs'
import { XccsPromiseClient } from '@proto/xccs/client'
import { xccsService } from '@proto/xccs/service'
import { afterAll, beforeEach, describe, expect, it } from 'vitest'
import { stores } from '../jyxc/records'
import { allDenied, outcomes, startPlatform } from '../testing'
import { accountOf } from '../users'
import { addresses, goods, marks, orders, relations, reports, traces } from './records'

/**
 * One platform serves all tests here. It shares its tables with this process, so tests can look up
 * ids in `goods` or `orders` and even change rows directly.
 */
const { platform, as, close } = await startPlatform()
// Tests delete goods and change their state, so each one must start from the seeds again.
beforeEach(() => platform.reset())
afterAll(close)

const client = (name: string) => as(name, XccsPromiseClient)
/**
 * test4 owns the records that the strangers try to reach, and is also the seller of the apples.
 */
const { userId } = accountOf('test4')
/**
 * A function and not a constant, because the row must be looked up after each reset.
 */
const apples = () => goods.all.find(item => item.productName.startsWith('高山红富士'))!

// Runs both tests below once as a tourist and once as a villager without a verified identity.
describe.each(['游客', '村民（未实名认证）'])('%s', (stranger) => {
  it('may not read or change other users\' records, or see the market\'s statistics', async () => {
    const { productId, categoryBatchId } = apples()
    // test4 is the buyer and test3 the seller, so neither stranger has a part in this order.
    const { orderId } = orders.where({ createUserId: userId, productUserId: accountOf('test3').userId }).all[0]!
    const { addressId } = addresses.where({ createUserId: userId }).all[0]!
    const { storeId } = stores.where({ createUserId: userId }).all[0]!
    const { historyId } = marks.where({ userId }).all[0]!
    // Fills in the product fields, so that a denial is down to the caller's rights and not to an
    // empty form.
    const form = { productName: '梨', productPrice: '1', salePrice: '1', stock: '1' }
    // The keys are method names, and `satisfies` checks them and their fields against the service
    // at compile time. The three `findCockpit…` requests name no record, so there the denial
    // depends on the caller alone.
    const requests = {
      addProductInfo: { ...form, storeId },
      updateProductInfo: { ...form, productId },
      updateProductSaleStatus: { productId, isdelete: '1' },
      deleteCompletelyXccsProductInfo: { value: productId },
      addXccsProductSource: { categoryBatchId },
      updateXccsProductSource: { productSourceId: traces.where({ categoryBatchId }).all[0]!.productSourceId },
      updateXccsStore: { storeId, addressId, storeName: '新名字' },
      updateXccsOrderInfo: { orderId, orderType: '6' },
      deleteXccsOrderInfo: { value: orderId },
      batchDeleteXccsOrderInfo: { orderIdList: [orderId] },
      addXccsAppraise: { orderId, productId: orders.get(orderId).productId, appraiseStar: 1 },
      findXccsAddressById: { value: addressId },
      updateXccsAddress: { addressId, linkName: '某', phone: '1' },
      deleteXccsAddress: { value: addressId },
      batchDeleteXccsUserProductHistory: { xccsUserProductHistoryKeyList: [{ historyId }] },
      deleteXccsPeopleRelationship: { value: relations.where({ userId }).all[0]!.relationshipId },
      deleteXccsInform: { value: reports.where({ userId }).all[0]!.informId },
      findCockpitNum: {},
      findCockpitNumTrend: { value: 'week' },
      findCockpitNumSummary: { value: 'list' },
    } satisfies Requests<typeof xccsService>
    // Compares all outcomes at once, so a failure shows every method that let the stranger in.
    expect(await outcomes(client(stranger), xccsService, requests)).toEqual(allDenied(requests))
  })

  it('gets only their own lists, even if the request names another user', async () => {
    // Puts the given id into each field that could select a user. With '' the requests name
    // nobody, which gives the lists to compare with.
    const lists = (id: string) => outcomes(client(stranger), xccsService, {
      findXccsAddressList: { createUserId: id },
      getOrderInfoJyxc: { type: 'buy', createUserId: id },
      getProductOrderInfo: { type: 'sell', productUserId: id },
      getXccsOrderRelationRead: { orderIdList: orders.where(line => line.createUserId === id && line.orderType === shopOrder.inBasket).all.map(line => line.orderId) },
      findXccsPeopleRelationshipList: { type: 'fans', userId: id, productUserId: id },
      findXccsInformList: { userId: id },
    })
    const own = await lists('')
    // Numeric outcomes must be ruled out first: two runs that failed in the same way would also be
    // equal, and the comparison below would prove nothing.
    expect(Object.values(own)).not.toContainEqual(expect.any(Number))
    expect(await lists(userId)).toEqual(own)
  })
})

it('refuses tourists who want to sell', async () => {
  const requests = {
    addProductInfo: { productName: '梨', productPrice: '1', salePrice: '1', stock: '1' },
    addXccsStore: { storeName: '新店' },
    addXccsCategoryBatch: { batchNumList: ['一'] },
  }
  // `addXccsCategoryBatch` runs inside `refusable`, but its role check uses `allowIf`, not
  // `refuse`. The error therefore passes through as a denial instead of a reply with the `code`
  // "500".
  expect(await outcomes(client('游客'), xccsService, requests)).toEqual(allDenied(requests))
})

// Sold-out goods keep the phone number public. In the other three states only the seller and those
// who have ordered see it.
it.each([
  ['soldOut', true],
  ['offShelf', false],
  ['deleted', false],
  ['banned', false],
] as const)('for goods that are %s, shows the seller\'s phone number to seller and buyers, and to everybody else: %s', async (state, isPublic) => {
  const { productId, phone } = apples()
  // Makes this villager a buyer. The order has to come before the change of state, while the goods
  // can still be ordered.
  await client('村民（未设密码）').addXccsOrderInfo(XccsOrderInfo.from({ productId, tradeNum: 1, orderType: '1' }))
  // Writes to the stored row directly, so that one test body can cover all four states.
  apples().sellStatus = saleState[state]
  const seenBy = async (name: string) => (await client(name).getProductDetailInfo(ProductInfoQueryReq.from({ productId }))).getPhone()
  // In order: the seller, the buyer, and a villager who has no part in the sale.
  expect(await Promise.all(['test4', '村民（未设密码）', '村民（未实名认证）'].map(seenBy))).toEqual([phone, phone, isPublic ? phone : ''])
})

it('after the seller has deleted goods for good, still shows them to those who have ordered them, with the seller\'s phone number', async () => {
  // Read these before the deletion. Afterwards `apples()` would search `goods` in vain.
  const { productId, phone } = apples()
  await client('村民（未设密码）').addXccsOrderInfo(XccsOrderInfo.from({ productId, tradeNum: 1, orderType: '1' }))
  // The seller first marks the goods as deleted, then the next call removes them for good.
  await client('test4').updateProductSaleStatus(UpdateProductInfoReq.from({ productId, isdelete: '1' }))
  await client('test4').deleteCompletelyXccsProductInfo(StringValue.of(productId))
  const seenBy = async (name: string) => (await client(name).getProductDetailInfo(ProductInfoQueryReq.from({ productId }))).toObject()
  expect(await seenBy('村民（未设密码）')).toMatchObject({ productId, phone })
  // Others get an empty product rather than an error, hence the empty strings.
  expect(await seenBy('村民（未实名认证）')).toMatchObject({ productId: '', phone: '' })
})
