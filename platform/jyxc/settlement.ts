import type { XccsOrderInfoDto } from '@proto/xccs'
import type { User } from '../users'
import type { Order } from '../xccs/records'
import { modelType, shopOrder } from '@codes/xccs'
import { xccsService } from '@proto/xccs/service'
import { dateText } from '../clock'
import { validIf } from '../failure'
import { done, serve } from '../serve'
import { isOnSale, sum } from '../xccs/goods-view'
import { place, shownLine } from '../xccs/order-lines'
import { purchasesOf, salesOf } from '../xccs/orders'
import { appraisals, goods, orders } from '../xccs/records'
import { refusable, refuse } from '../xccs/refusal'

const { inBasket, placed, underWay, confirmed } = shopOrder
const basketOf = (user: User) => purchasesOf(user).where({ modelType: modelType.shop, orderType: inBasket })

/** The next order number: the date and a serial number, such as "20240301000012". */
function nextOrderNumber() {
  const last = Math.max(0, ...orders.all.map(line => Number(line.togetherOrderId.slice(8))))
  return dateText().slice(0, 10).replaceAll('-', '') + String(last + 1).padStart(6, '0')
}

function linesFor({ type, orderType }: XccsOrderInfoDto.AsObject, user: User) {
  // The buyer's list of placed orders also contains those confirmed by the seller, the seller's also those under way.
  const states = orderType === placed ? [placed, type ? confirmed : underWay] : [orderType]
  return (type ? purchasesOf(user) : salesOf(user))
    .where(line =>
      line.modelType === modelType.shop
      && line.orderType !== inBasket
      && (!orderType || states.includes(line.orderType)),
    )
    .where(line => type !== 'appraise' || !appraisals.all.some(row => row.orderId === line.orderId))
    .all
}

function together(lines: Order[]) {
  // Goods bought directly, without the basket, have no order number yet: assign one when they are first listed.
  lines.forEach(line => line.togetherOrderId ||= nextOrderNumber())
  return Array.from(new Set(lines.map(line => line.togetherOrderId)), (togetherOrderId) => {
    const resultsList = lines.filter(line => line.togetherOrderId === togetherOrderId)
    return {
      togetherOrderId,
      resultsList,
      createTime: resultsList[0]!.createTime,
      heJi: sum(resultsList.map(line => line.totalPrice)),
    }
  })
}

/**
 * Refuses an order if the goods of this line are not on sale or too few are left. The message contains their name,
 * since an order may have several lines.
 */
function checkStock({ productId, productName, tradeNum }: Order) {
  const item = goods.peek(productId)
  if (!item || !isOnSale(item))
    refuse(`${productName}已下架或已售完`)
  if (tradeNum > Number(item.stock))
    refuse(`${productName}库存不足，仅剩${item.stock}${item.unit}`)
}

export default serve(xccsService, {
  getOrderInfoJyxc: (req, { user }) => ({
    resultsList: together(linesFor(req, user)).sort((a, b) => b.createTime.localeCompare(a.createTime)),
  }),

  getXccsOrderRelationRead: ({ orderIdList }, { user }) => ({
    xccsOrderInfoDtoList: [...new Set(orderIdList)]
      .flatMap(orderId => basketOf(user).where({ orderId }).all)
      .map(shownLine),
  }),

  /** Places the order only if the goods of all its lines are in stock. */
  updateXccsOrderRelation: ({ resultsList }, { user }) => refusable(() => {
    validIf(resultsList.every(({ orderType }) => orderType === placed))
    const lines = resultsList.map(({ orderId }) =>
      basketOf(user).where({ orderId }).all[0] ?? refuse('菜篮子已变化，请返回重新结算'),
    )
    if (!lines.length || new Set(lines).size < lines.length)
      refuse('请选择要结算的商品')
    if (resultsList.some(line => !line.receiveAddress || !line.linkName || !line.phone))
      refuse('请选择送货地址')
    lines.forEach(checkStock)
    const togetherOrderId = nextOrderNumber()
    const createTime = dateText()
    resultsList.forEach(({ orderRemark, receiveAddress, linkName, phone }, index) =>
      Object.assign(place(lines[index]!), {
        togetherOrderId,
        createTime,
        orderRemark,
        receiveAddress,
        linkName,
        phone,
      }),
    )
    return done()
  }),
})
