import type { XccsOrderInfoDtoJyxc, XccsOrderInfoDtoList } from '@proto/xccs'
import { modelType, shopOrder } from '@codes/xccs'
import { findIfLost, resendIfLost } from '@kit/data'
import { timeOf } from '@packages/tavlo-xccs-app/find-sent'
import { StringValue } from '@proto/types'
import { XccsOrderInfo, XccsOrderInfoDto } from '@proto/xccs'
import { JyxcAppPromiseClient } from './clients'
import { holdsAll } from './find-sent'
import { money, sumOf } from './money'

/** An order contains all lines of one checkout. */
export type Order = XccsOrderInfoDtoList.AsObject
export type OrderLine = XccsOrderInfoDtoJyxc.AsObject

type ListType = 'buy' | 'appraise' | ''

/**
 * The ids of the order lines that the user has paid since the app was started. WeChat reports a payment to the app at
 * once, but to the service up to minutes later. Until then the service lists these lines as unpaid, and the user
 * would pay again.
 */
export const paidLines = new Set<string>()

function stateOf({ orderId, orderType }: OrderLine) {
  return orderType === shopOrder.unpaid && paidLines.has(orderId) ? shopOrder.placed : orderType
}

/** What the buyer pays for the lines: the service may charge another amount than price times quantity. */
const chargedFor = (lines: OrderLine[]) => Number(sumOf(lines.map(line => withAmount(line).totalPrice)))

/**
 * Some services return all purchases that were made without the basket as one order without a number (or with the
 * number "0"), even those of different buyers. `separateOrders` makes each line of such an order an order of its own.
 */
function separateOrders(order: Order): Order[] {
  if (!['', '0'].includes(order.togetherOrderId.trim()))
    return [order]
  return order.resultsList.map((line) => {
    const createTime = line.createTime || order.createTime
    return { ...order, togetherOrderId: '', resultsList: [line], createTime, heJi: chargedFor([line]) }
  })
}

/**
 * Loads the user's purchases ("buy"), the purchases that they have not appraised yet ("appraise"), or their sales ("").
 * The newest come first, but "appraise" keeps the order of the service.
 */
export async function findOrders(type: ListType, orderType: string) {
  const request = XccsOrderInfoDto.from({ type, orderType, modelType: modelType.shop })
  const reply = (await JyxcAppPromiseClient.getOrderInfoJyxc(request)).toObject()
  // Without an `orderType`, some services also return what is only in the basket. Leave it out: the buttons for orders
  // would empty the basket.
  const isWanted = (line: OrderLine) =>
    line.orderType !== shopOrder.inBasket && !(orderType === shopOrder.unpaid && paidLines.has(line.orderId))
  const orders = reply.resultsList
    .flatMap(separateOrders)
    .map((order) => {
      const resultsList = order.resultsList.filter(isWanted).map(line => ({ ...line, orderType: stateOf(line) }))
      // The service's total includes the lines that were left out, so compute it here.
      return {
        ...order,
        resultsList,
        heJi: resultsList.length < order.resultsList.length ? chargedFor(resultsList) : order.heJi,
      }
    })
    .filter(order => order.resultsList.length)
  return type === 'appraise' ? orders : orders.sort((a, b) => timeOf(b.createTime) - timeOf(a.createTime))
}

/** Whether an order line is in the list that `findOrders` returns for these arguments. */
export async function isListed(orderId: string, type: ListType, orderType: string) {
  return (await findOrders(type, orderType)).some(order => order.resultsList.some(line => line.orderId === orderId))
}

/**
 * Finds the order after a lost reply: returns the user's order lines that were created after `since` and have all
 * values of `sent`, the oldest first.
 */
export async function findOrdered(sent: Partial<Omit<OrderLine, 'createTime'>>, since: number) {
  const holds = holdsAll(sent, since)
  // `holds` ignores fields that are empty in `sent`, so check here that `line` and `sent` both have an address, or
  // neither. This tells two kinds of pick-up orders apart: orders from the basket have an address, orders from a
  // product's own page have none.
  const isSent = (line: OrderLine) => !line.receiveAddress === !sent.receiveAddress
  return (await findOrders('buy', ''))
    .reverse()
    .flatMap(order => order.resultsList.filter(line => isSent(line) && holds(line, order.createTime)))
}

/** Adds the total to a line if it is missing, as in some lists. */
export function withAmount(line: OrderLine) {
  return { ...line, totalPrice: line.totalPrice || Number(money(line.price, line.tradeNum)) }
}

/** Orders have no field for the delivery method. If the buyer fetches the goods, the remark begins with this text. */
export const pickUpRemark = '门店自提'

/**
 * The question before an order line is deleted. An unconfirmed line disappears for both the buyer and the seller, so
 * the question says so. The `title` names the order: on a slow connection the question may open after the user has
 * tapped another one.
 */
export function beforeDeleting(title: string, isOpen: boolean, otherwise: string) {
  return isOpen
    ? { title, message: '该订单尚未确认，取消后买卖双方都不再保留，本应用不办理退款。', confirmText: '取消订单', cancelText: '保留订单' }
    : { title, message: otherwise }
}

const done = () => XccsOrderInfoDto.from({ code: '200' })

/**
 * Returns a function that confirms an order line. If the reply is lost, the function looks for the line among the
 * confirmed ones. It is not enough that the line has left its old list: it may have been cancelled.
 */
export function confirmIn(type: ListType) {
  return ({ orderId }: OrderLine) => findIfLost(
    JyxcAppPromiseClient.updateXccsOrderInfo(XccsOrderInfo.from({ orderId, orderType: shopOrder.confirmed })),
    async () => await isListed(orderId, type, shopOrder.confirmed) ? done() : undefined,
  )
}

export function deleteLine({ orderId }: OrderLine) {
  return resendIfLost(JyxcAppPromiseClient.deleteXccsOrderInfo(StringValue.of(orderId)), done())
}
