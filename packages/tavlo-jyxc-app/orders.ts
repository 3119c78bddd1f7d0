import type { XccsOrderInfoDtoJyxc, XccsOrderInfoDtoList } from '@proto/xccs'
import { modelType, shopOrder } from '@codes/xccs'
import { parseDate } from '@kit/date'
import { StringValue } from '@proto/types'
import { XccsOrderInfo, XccsOrderInfoDto } from '@proto/xccs'
import { JyxcAppPromiseClient } from './clients'

/** The lines that were settled together. */
export type Order = XccsOrderInfoDtoList.AsObject
export type OrderLine = XccsOrderInfoDtoJyxc.AsObject

const timeOf = (order: Order) => parseDate(order.createTime.slice(0, 19))?.getTime() ?? 0

/** The buyer's orders, the newest first; those still to be appraised, as they come; without a type, the seller's. */
export async function findOrders(type: 'buy' | 'appraise' | '', orderType: string) {
  const { resultsList } = (await JyxcAppPromiseClient.getOrderInfoJyxc(XccsOrderInfoDto.from({ type, orderType, modelType: modelType.shop }))).toObject()
  return type === 'appraise' ? resultsList : resultsList.sort((a, b) => timeOf(b) - timeOf(a))
}

export const confirmLine = ({ orderId }: OrderLine) => JyxcAppPromiseClient.updateXccsOrderInfo(XccsOrderInfo.from({ orderId, orderType: shopOrder.confirmed }))
export const deleteLine = ({ orderId }: OrderLine) => JyxcAppPromiseClient.deleteXccsOrderInfo(StringValue.of(orderId))
