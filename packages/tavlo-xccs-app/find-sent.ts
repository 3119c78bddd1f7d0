import { holdsSent } from '@kit/data'
import { parseDate } from '@kit/date'

/** Converts a time of the market service, such as "2026-09-01 08:00:00.0", to ms; 0 if it is empty. */
export const timeOf = (text: string) => parseDate(text.slice(0, 19))?.getTime() ?? 0

/**
 * The ids of orders whose state the user has changed on an order page, for example by buying the goods in the cart. If
 * the reply to a purchase on a product page is lost, that page searches for the new order. The search skips these ids,
 * because an order from the cart can look the same as the new one.
 */
export const fromCart = new Set<string>()

/**
 * Used after a lost reply, to find the record if the service has stored it: returns the rows that were created after
 * `since` and have all values of `sent`.
 */
export function findSent<Row extends { createTime: string }>(rows: Row[], sent: Partial<Row>, since: number) {
  const holds = holdsSent(sent, since)
  return rows.filter(row => holds({ ...row, createDate: { seconds: timeOf(row.createTime) } }))
}

/** Like `findSent`, for rows without a creation time. */
export function findEqual<Row extends object>(rows: Row[], sent: Partial<Row>) {
  const holds = holdsSent(sent, 0)
  return rows.filter(row => holds({ ...row, createDate: { seconds: 0 } }))
}
