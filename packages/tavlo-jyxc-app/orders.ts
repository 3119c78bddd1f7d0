import type { XccsOrderInfoDtoJyxc, XccsOrderInfoDtoList } from '@proto/xccs'
import { modelType, shopOrder } from '@codes/xccs'
import { findIfLost, resendIfLost } from '@kit/data'
import { timeOf } from '@packages/tavlo-xccs-app/find-sent'
import { StringValue } from '@proto/types'
import { XccsOrderInfo, XccsOrderInfoDto } from '@proto/xccs'
import { JyxcAppPromiseClient } from './clients'
import { holdsAll } from './find-sent'
import { money } from './money'

/** The lines that were settled together. */
export type Order = XccsOrderInfoDtoList.AsObject
export type OrderLine = XccsOrderInfoDtoJyxc.AsObject

type ListType = 'buy' | 'appraise' | ''

/** The buyer's orders, the newest first; those still to be appraised, as they come; without a type, the seller's. */
export async function findOrders(type: ListType, orderType: string) {
  const { resultsList } = (await JyxcAppPromiseClient.getOrderInfoJyxc(XccsOrderInfoDto.from({ type, orderType, modelType: modelType.shop }))).toObject()
  return type === 'appraise' ? resultsList : resultsList.sort((a, b) => timeOf(b.createTime) - timeOf(a.createTime))
}

/** Whether a line is in that list. */
export async function isListed(orderId: string, type: ListType, orderType: string) {
  return (await findOrders(type, orderType)).some(order => order.resultsList.some(line => line.orderId === orderId))
}

/** The buyer's lines that have been ordered since then with all that was sent, the oldest first. */
export async function findOrdered(sent: Partial<Omit<OrderLine, 'createTime'>>, since: number) {
  const holds = holdsAll(sent, since)
  // What was bought at once, to be fetched, has no address; an equal line from the basket names the shop.
  const isSent = (line: OrderLine) => !line.receiveAddress === !sent.receiveAddress
  return (await findOrders('buy', '')).reverse().flatMap(order => order.resultsList.filter(line => isSent(line) && holds(line, order.createTime)))
}

/** A listed line need not carry its amount. */
export const withAmount = (line: OrderLine) => ({ ...line, totalPrice: line.totalPrice || Number(money(line.price, line.tradeNum)) })

/** An order has no field for its way to the buyer: the remark begins with this when he fetches the goods. */
export const pickUpRemark = '门店自提'

/** What is asked before a line is deleted. An open one goes from the seller's list and from the buyer's. */
export function beforeDeleting(isOpen: boolean, otherwise: string) {
  return isOpen ? { message: '该订单尚未确认，取消后买卖双方都不再保留，本应用不办理退款。', confirmText: '取消订单', cancelText: '保留订单' } : otherwise
}

const done = () => XccsOrderInfoDto.from({ code: '200' })

/** Confirms a line of the buyer's or the seller's. One that has only left its list may have been cancelled. */
export function confirmIn(type: ListType) {
  return ({ orderId }: OrderLine) => findIfLost(
    JyxcAppPromiseClient.updateXccsOrderInfo(XccsOrderInfo.from({ orderId, orderType: shopOrder.confirmed })),
    async () => await isListed(orderId, type, shopOrder.confirmed) ? done() : undefined,
  )
}

export const deleteLine = ({ orderId }: OrderLine) => resendIfLost(JyxcAppPromiseClient.deleteXccsOrderInfo(StringValue.of(orderId)), done())
