import type { Goods, Order } from './records'
import { marketOrder, saleState } from '@codes/xccs'
import Big from 'big.js'
import { dateText } from '../clock'
import { isOnSale, isSold } from './goods-view'
import { goods, nameOf } from './records'
import { refuse } from './refusal'

export function priced({ salePrice }: Goods, tradeNum: number) {
  return { tradeNum, price: Number(salePrice), totalPrice: new Big(salePrice).times(tradeNum).toNumber() }
}

/** Creates an order line with the current price of the goods. The line still needs an `orderType`. */
export function lineOf(item: Goods, buyer: { userId: string, realName: string, nickName: string }, tradeNum: number) {
  const { productId, productName, coverPicture, productUserId, productUserName } = item
  const { modelType, unit, productLable, storeId, storeName } = item
  return {
    ...{ productId, productName, coverPicture, productUserId, productUserName },
    ...{ modelType, unit, productLable, storeId, storeName },
    ...priced(item, tradeNum),
    createUserId: buyer.userId,
    createUserName: nameOf(buyer),
    hiddenFor: [],
  }
}

/** Returns the goods of a line. Refuses the call if they are not on sale or the stock is too small. */
export function available({ productId, tradeNum = 0 }: Partial<Order>) {
  const item = goods.peek(productId)
  if (!item || !isOnSale(item))
    refuse('该商品已下架或已售完')
  if (tradeNum > Number(item.stock))
    refuse('商品数量已经超出库存量')
  return item
}

/** Turns a line into an order: reduces the stock, and marks the order as unread for the seller. */
export function place<Line extends Partial<Order>>(line: Line) {
  const item = available(line)
  item.stock = String(Number(item.stock) - line.tradeNum!)
  if (item.stock === '0')
    item.sellStatus = saleState.soldOut
  return Object.assign(line, priced(item, line.tradeNum!), {
    orderType: marketOrder.bought,
    isRead: '0',
    createTime: dateText(),
  })
}

/** Restores the stock when an order is cancelled. */
export function giveBack(line: Order) {
  const item = goods.peek(line.productId)
  if (!item || !isSold(line))
    return
  if (item.stock === '0' && item.sellStatus === saleState.soldOut)
    item.sellStatus = saleState.onSale
  item.stock = String(Number(item.stock) + line.tradeNum)
}

/** A line as the app shows it. In a cart it has the current price of the goods. */
export function shownLine(line: Order): Order {
  const item = line.orderType === marketOrder.inCart && goods.peek(line.productId)
  return item ? { ...line, ...priced(item, line.tradeNum) } : line
}
