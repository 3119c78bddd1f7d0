import type { XccsOrderInfoDtoJyxc, XccsOrderInfoDtoList } from '@proto/xccs'
import { modelType, shopOrder } from '@codes/xccs'
import { StringValue } from '@proto/types'
import { XccsOrderInfo, XccsOrderInfoDto } from '@proto/xccs'
import { JyxcAppPromiseClient } from './clients'
import { timeOf } from './display'

/** The lines that were settled together. */
export type Order = XccsOrderInfoDtoList.AsObject
export type OrderLine = XccsOrderInfoDtoJyxc.AsObject

/** The buyer's orders, the newest first; those still to be appraised, as they come; without a type, the seller's. */
export async function findOrders(type: 'buy' | 'appraise' | '', orderType: string) {
  const { resultsList } = (await JyxcAppPromiseClient.getOrderInfoJyxc(XccsOrderInfoDto.from({ type, orderType, modelType: modelType.shop }))).toObject()
  return type === 'appraise' ? resultsList : resultsList.sort((a, b) => timeOf(b.createTime) - timeOf(a.createTime))
}

/** An order has no field for its way to the buyer: the remark begins with this when he fetches the goods. */
export const pickUpRemark = '门店自提'

/** What is asked before a line is deleted. An open one goes from the seller's list and from the buyer's. */
export function beforeDeleting(isOpen: boolean, otherwise: string) {
  return isOpen ? { message: '该订单尚未确认，取消后买卖双方都不再保留，本应用不办理退款。', confirmText: '取消订单', cancelText: '保留订单' } : otherwise
}

export const confirmLine = ({ orderId }: OrderLine) => JyxcAppPromiseClient.updateXccsOrderInfo(XccsOrderInfo.from({ orderId, orderType: shopOrder.confirmed }))
export const deleteLine = ({ orderId }: OrderLine) => JyxcAppPromiseClient.deleteXccsOrderInfo(StringValue.of(orderId))
