import type { Int32Value } from '@proto/types'
import type { ProductInfoListRes, ProductInfoRes } from '@proto/xccs'
import { pages } from '@kit/pages'
import { thumbUrl } from '@packages/tavlo-core-app/file-url'
import Big from 'big.js'

/* What the market and the shop both know of goods and of the service's ways. */

export type Goods = ProductInfoRes.AsObject

export const goodsOf = (reply: ProductInfoListRes) => reply.toObject().productInfoResList

/** The `ok` of a batch delete, which answers 1 however many records have gone. */
export const isDeleted = (reply: Int32Value) => reply.getValue() === 1
/** The `done` of a write whose reply has the words. */
export const itsMessage = (reply: { getMessage: () => string }) => reply.getMessage() || '操作成功'

/** Whether codes joined by "," (`recommend`, `isFollow`) hold this one. */
export const hasCode = (codes: string, code: string) => codes.split(',').includes(code)

export function withCode(codes: string, code: string, isOn: boolean) {
  const rest = codes.split(',').filter(other => other !== code).join(',')
  return isOn ? `${rest},${code}` : rest
}

/** What a buyer goes by. The counters of goods change whenever somebody looks at them. */
export const offerOf = ({ productName, salePrice, unit, sellStatus }: Goods) => ({ productName, salePrice, unit, sellStatus })

/** Price times count, exact and without trailing zeros; empty when the price is no number. */
export function totalOf(price: string | number, count: number) {
  return /^\d+(?:\.\d+)?$/.test(String(price)) ? new Big(price).times(count).round(2).toString() : ''
}

/** The picture of a list's row. */
export const rowPicture = (coverPicture: string) => thumbUrl(coverPicture, 200, 200)

export const openGoods = (id: string) => pages.open('/packages/tavlo-xccs-app/pages/ruralMarket/goodDetail/goodDetail', { id })

/** The rows under each key, in the order in which the keys first appear. */
export function groupsOf<Row>(rows: Row[], keyOf: (row: Row) => string) {
  return Array.from(new Set(rows.map(keyOf)), key => ({ key, rows: rows.filter(row => keyOf(row) === key) }))
}
