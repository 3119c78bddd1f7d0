import type { XccsOrderInfoDtoJyxc, XccsOrderInfoDtoList } from '@proto/xccs'
import { modelType, shopOrder } from '@codes/xccs'
import { again, replyOf } from '@kit/data'
import { timeOf } from '@packages/tavlo-xccs-app/find-sent'
import { StringValue } from '@proto/types'
import { XccsOrderInfo, XccsOrderInfoDto } from '@proto/xccs'
import { JyxcAppPromiseClient } from './clients'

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

/** An order has no field for its way to the buyer: the remark begins with this when he fetches the goods. */
export const pickUpRemark = '门店自提'

/** What is asked before a line is deleted. An open one goes from the seller's list and from the buyer's. */
export function beforeDeleting(isOpen: boolean, otherwise: string) {
  return isOpen ? { message: '该订单尚未确认，取消后买卖双方都不再保留，本应用不办理退款。', confirmText: '取消订单', cancelText: '保留订单' } : otherwise
}

const done = () => XccsOrderInfoDto.from({ code: '200' })

/** Confirms a line of this list, which it then leaves: there a lost reply is looked up. */
export function confirmIn(type: ListType, listType: string) {
  return ({ orderId }: OrderLine) => replyOf(
    JyxcAppPromiseClient.updateXccsOrderInfo(XccsOrderInfo.from({ orderId, orderType: shopOrder.confirmed })),
    async () => await isListed(orderId, type, listType) ? undefined : done(),
  )
}
export const deleteLine = ({ orderId }: OrderLine) => again(JyxcAppPromiseClient.deleteXccsOrderInfo(StringValue.of(orderId)), done())
