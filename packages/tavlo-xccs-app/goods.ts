import type { Int32Value } from '@proto/types'
import type { ProductInfoListRes, ProductInfoRes } from '@proto/xccs'
import { saleState, saleStateText } from '@codes/xccs'
import { messageOf } from '@kit/messages'
import { pages } from '@kit/pages'
import { thumbUrl } from '@packages/tavlo-core-app/file-url'
import Big from 'big.js'

/* Helpers for goods, used by the market and by the shop. */

export type Goods = ProductInfoRes.AsObject

export const goodsOf = (reply: ProductInfoListRes) => reply.toObject().productInfoResList

/** Whether a product or order belongs to a shop (家有鲜菜). For the market's, some services return "0" or a space. */
export const isOfShop = ({ storeId }: { storeId: string }) => !['', '0'].includes(storeId.trim())

/** The state of goods that are not on sale, such as "已下架". Undefined if they are on sale, or their state is unknown. */
export function offSaleText({ sellStatus }: Goods) {
  return sellStatus === saleState.onSale ? undefined : saleStateText[sellStatus]
}

/** Whether a batch deletion was successful: the service then returns 1, not the number of deleted records. */
export const isDeleted = (reply: Int32Value) => reply.getValue() === 1
/** The text that the user sees after a success: the message in the reply, if there is one. */
export const itsMessage = (reply: { getMessage: () => string }) => messageOf(reply.getMessage(), '操作成功')

/** Whether a list of codes joined by ",", such as `recommend` or `isFollow`, contains `code`. */
export const hasCode = (codes: string, code: string) => codes.split(',').includes(code)

export function withCode(codes: string, code: string, isOn: boolean) {
  const rest = codes.split(',').filter(other => other !== code).join(',')
  return isOn ? `${rest},${code}` : rest
}

/**
 * The fields that matter to a buyer: an order is not sent if one of them has changed since the buyer saw the product.
 * Other fields, such as the view counter, may change.
 */
export function offerOf({ productName, salePrice, unit, sellStatus }: Goods) {
  return { productName, salePrice, unit, sellStatus }
}

/**
 * Price times count without rounding errors or trailing zeros: `totalOf('1.1', 3)` is "3.3". "" if the price
 * is not a number.
 */
export function totalOf(price: string | number, count: number) {
  return /^\d+(?:\.\d+)?$/.test(String(price)) ? new Big(price).times(count).round(2).toString() : ''
}

/** The URL of the thumbnail in a list row. */
export const rowPicture = (coverPicture: string) => thumbUrl(coverPicture, 200, 200)

export function openGoods(id: string) {
  return pages.open('/packages/tavlo-xccs-app/pages/ruralMarket/goodDetail/goodDetail', { id })
}

/** Groups rows by key, in the order in which the keys first appear. */
export function groupsOf<Row>(rows: Row[], keyOf: (row: Row) => string) {
  return Array.from(new Set(rows.map(keyOf)), key => ({ key, rows: rows.filter(row => keyOf(row) === key) }))
}
