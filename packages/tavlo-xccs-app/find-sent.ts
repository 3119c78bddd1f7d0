import { holdsSent } from '@kit/data'
import { parseDate } from '@kit/date'

/** The market service tells its times as text, some to a part of a second; 0 for none. */
export const timeOf = (text: string) => parseDate(text.slice(0, 19))?.getTime() ?? 0

/** The orders that he has bought from his cart: who looks for one of the same goods that was lost means another. */
export const fromCart = new Set<string>()

/** For `find` of `createOnce`: of the user's own rows those that have been stored since then with all that was sent. */
export function findSent<Row extends { createTime: string }>(rows: Row[], sent: Partial<Row>, since: number) {
  const holds = holdsSent(sent, since)
  return rows.filter(row => holds({ ...row, createDate: { seconds: timeOf(row.createTime) } }))
}

/** The same for rows without a date. */
export function findEqual<Row extends object>(rows: Row[], sent: Partial<Row>) {
  const holds = holdsSent(sent, 0)
  return rows.filter(row => holds({ ...row, createDate: { seconds: 0 } }))
}
