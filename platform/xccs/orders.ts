import type { XccsOrderInfo } from '@proto/xccs'
import type { User } from '../users'
import type { Order } from './records'
import { marketOrder, modelType, shopOrder } from '@codes/xccs'
import { xccsService } from '@proto/xccs/service'
import { allowIf } from '../failure'
import { done, serve } from '../serve'
import { isOnSale, isSold } from './goods-view'
import { available, giveBack, lineOf, place, priced, shownLine } from './order-lines'
import { goods, orders } from './records'
import { refusable, refuse } from './refusal'

const { inCart, bought, withdrawn, refused } = marketOrder
const isOpen = (line: Order) => isSold(line) && line.orderType !== marketOrder.done
const isOrdered = ({ orderType }: Order) => orderType !== inCart && orderType !== shopOrder.unpaid

/**
 * `purchasesOf` returns the order lines that the user has ordered or put into the cart, `salesOf` those that have been
 * ordered from the user. Both leave out lines that the user has removed from their own list.
 */
export function purchasesOf({ userId }: User) {
  return orders.where(line => line.createUserId === userId && !line.hiddenFor.includes(userId))
}
export function salesOf({ userId }: User) {
  return orders.where(line => line.productUserId === userId && isOrdered(line) && !line.hiddenFor.includes(userId))
}

function own(orderId: string, { userId }: User) {
  const line = orders.get(orderId)
  allowIf(line.createUserId === userId || (line.productUserId === userId && isOrdered(line)))
  return line
}

function reduce({ orderId, productId, tradeNum }: XccsOrderInfo.AsObject, user: User) {
  const [line] = purchasesOf(user).where({ orderType: inCart, ...orderId ? { orderId } : { productId } }).all
  if (!line)
    refuse('购物车中没有该商品')
  line.tradeNum -= tradeNum
  if (line.tradeNum <= 0)
    orders.delete(line.orderId)
  return shownLine(line)
}

function add(
  { productId, tradeNum, orderType, orderRemark, receiveAddress, linkName }: XccsOrderInfo.AsObject,
  user: User,
) {
  const item = goods.get(productId)
  const isShop = item.modelType === modelType.shop
  if (!isShop && item.productUserId === user.userId)
    refuse('不能购买自己的商品')
  if (!isOnSale(item))
    refuse('该商品已下架或已售完')
  const line = { ...lineOf(item, user, tradeNum), orderRemark, receiveAddress, linkName }
  if (orderType === inCart) {
    const [held] = purchasesOf(user).where({ productId, orderType }).all
    const count = tradeNum + (held?.tradeNum ?? 0)
    if (isShop)
      available({ productId, tradeNum: count })
    return held ? Object.assign(held, priced(item, count)) : orders.add({ ...line, orderType })
  }
  if (orderType !== bought)
    refuse('订单状态不正确')
  available(line)
  // In the fresh-food shop, buying goods directly, without the cart, only creates an unpaid order. The order is placed
  // when the user pays.
  return orders.add(isShop ? { ...line, orderType: shopOrder.unpaid } : place(line))
}

function cancel(line: Order, state: string) {
  giveBack(line)
  line.orderType = state
}

/**
 * Removes an order line from the list of the buyer or seller who asks for it. An open order is cancelled. A finished
 * one stays in the other party's list and in the turnover.
 */
function remove(line: Order, { userId }: User) {
  const isShop = line.modelType === modelType.shop
  // Delete lines that are still in the cart or unpaid. Also delete open orders of the fresh-food shop, because the shop
  // has no state for cancelled orders.
  if (!isOrdered(line) || (isOpen(line) && isShop)) {
    giveBack(line)
    orders.delete(line.orderId)
    return
  }
  if (isOpen(line))
    cancel(line, line.createUserId === userId ? withdrawn : refused)
  line.hiddenFor.push(userId)
}

/** A sale as everybody may see it: without the buyer's full name and address. */
function salesRecord({ orderId, createUserName, createTime, tradeNum, totalPrice }: Order) {
  return { orderId, createUserName: `${createUserName.slice(0, 1)}**`, createTime, tradeNum, totalPrice }
}

export default serve(xccsService, {
  addXccsOrderInfo: (req, { user }) => refusable(() => {
    if (req.tradeNum < 1)
      refuse('数量不正确')
    return { ...req.type === 'reduce' ? reduce(req, user) : add(req, user), ...done() }
  }),

  getProductOrderInfo(req, { user }) {
    if (!req.type) {
      return {
        xccsOrderInfoDtoList: orders
          .where(line => line.productId === req.productId && isSold(line))
          .find({}, {}, '-createTime')
          .map(salesRecord),
      }
    }
    const lines = (req.type === 'buy' ? purchasesOf(user) : salesOf(user)).where({
      modelType: req.modelType || modelType.market,
    })
    return {
      xccsOrderInfoDtoList: lines.find(req, { orderType: 'oneOf', storeId: 'equal' }, '-createTime').map(shownLine),
    }
  },

  updateXccsOrderInfo: ({ orderId, orderType }, { user }) => refusable(() => {
    const line = own(orderId, user)
    const isBuyer = line.createUserId === user.userId
    const isSeller = line.productUserId === user.userId
    const isShop = line.modelType === modelType.shop
    if (orderType === bought && isBuyer && !isShop && line.orderType === inCart)
      place(line)
    else if (orderType === withdrawn && isBuyer && !isShop)
      isOpen(line) ? cancel(line, withdrawn) : remove(line, user)
    else if (orderType === refused && isSeller && !isShop && isOpen(line))
      cancel(line, refused)
    else if (orderType === marketOrder.done && isOpen(line) && (isSeller || line.orderType === shopOrder.underWay))
      line.orderType = orderType
    else
      refuse('订单状态已变化，请刷新后重试')
    return done()
  }),

  deleteXccsOrderInfo: ({ value }, { user }) => done(remove(own(value, user), user), '删除成功'),

  batchDeleteXccsOrderInfo({ orderIdList }, { user }) {
    const lines = [...new Set(orderIdList)].filter(id => orders.peek(id)).map(id => own(id, user))
    lines.forEach(line => remove(line, user))
    return lines.length ? 1 : 0
  },

  getOrderInfoNum: (_, { user }) => ({
    orderNum: salesOf(user).where({ modelType: modelType.market, orderType: bought, isRead: '0' }).all.length,
  }),

  updateIsRead: (_, { user }) => done(salesOf(user).all.forEach(line => line.isRead = '1')),
})
