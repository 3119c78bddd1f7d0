import { holdsSent } from '@kit/data'
import { parseDate } from '@kit/date'

/** The market service tells its times as text, some to a part of a second; 0 for none. */
export const timeOf = (text: string) => parseDate(text.slice(0, 19))?.getTime() ?? 0

/** The orders whose reply has come: who buys the same again looks for another. */
export const answered = new Set<string>()

/** For `find` of `storedOnce`: of the user's own rows the one that has been stored since then with all that was sent. */
export function findSent<Row extends { createTime: string }>(rows: Row[], sent: Partial<Row>, since: number) {
  const holds = holdsSent(sent, since)
  return rows.find(row => holds({ ...row, createDate: { seconds: timeOf(row.createTime) } }))
}
