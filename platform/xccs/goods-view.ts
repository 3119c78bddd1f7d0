import type { User } from '../users'
import type { Goods, Order } from './records'
import { mark, marketOrder, relation, saleState, shopOrder } from '@codes/xccs'
import Big from 'big.js'
import { marks, orders, portraitOf, relations, views } from './records'

export function sum(values: (number | string)[]) {
  return values.reduce((total: Big, value) => total.plus(value || 0), new Big(0)).toNumber()
}

/** Whether the order reduces the stock. Orders that are in the cart, unpaid or cancelled do not. */
export function isSold({ orderType }: Order) {
  return ([marketOrder.bought, marketOrder.done, shopOrder.underWay] as string[]).includes(orderType)
}
export const isOnSale = ({ sellStatus }: Goods) => sellStatus === saleState.onSale

function kindsOf(rows: { actionType: string }[], kinds: string[]) {
  return kinds.filter(kind => rows.some(row => row.actionType === kind)).map(kind => `,${kind}`).join('')
}

const isWithdrawn = ({ sellStatus }: Goods) => sellStatus !== saleState.onSale && sellStatus !== saleState.soldOut

/** Goods as the app shows them to a user, with the number of sales and views, and the user's favourites and follows. */
export function goodsFor(user: User, item: Goods): Goods {
  const { productId, productUserId } = item
  const lines = orders.all.filter(line => line.productId === productId)
  const itsMarks = marks.all.filter(row => row.productId === productId)
  const count = (kind: string) => String(itsMarks.filter(row => row.actionType === kind).length)
  // If goods are withdrawn, hide the seller's contact data from everybody but the seller and the buyers.
  const isParty = productUserId === user.userId || lines.some(line => line.createUserId === user.userId && isSold(line))
  return {
    ...item,
    ...isWithdrawn(item) && !isParty && { phone: '', wechat: '', address: '' },
    picUrl: portraitOf(productUserId),
    saleNum: String(sum(lines.filter(isSold).map(line => line.tradeNum))),
    pageViewNum: String(sum(views.all.filter(row => row.productId === productId).map(row => row.count))),
    collectNum: count(mark.collected),
    recommendNum: count(mark.recommended),
    recommend: kindsOf(itsMarks.filter(row => row.userId === user.userId), Object.values(mark)),
    isFollow: kindsOf(relations.where({ userId: user.userId, productUserId }).all, [relation.follow]),
    shoppingCart: String(
      lines.find(line => line.createUserId === user.userId && line.orderType === marketOrder.inCart)?.tradeNum ?? 0,
    ),
  }
}

/** The reply for a list of goods. */
export function goodsListFor(user: User, rows: Goods[]) {
  return { productInfoResList: rows.map(item => goodsFor(user, item)) }
}
