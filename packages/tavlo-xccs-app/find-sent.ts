import { holdsSent, storedOnce } from '@kit/data'
import { parseDate } from '@kit/date'
import { usePage } from '@kit/pages'

/** The market service tells its times as text, some to a part of a second; 0 for none. */
export const timeOf = (text: string) => parseDate(text.slice(0, 19))?.getTime() ?? 0

/** The orders that he has bought from his cart: who looks for one of the same goods that was lost means another. */
export const fromCart = new Set<string>()

/** For `find` of `storedOnce`: of the user's own rows those that have been stored since then with all that was sent. */
export function findSent<Row extends { createTime: string }>(rows: Row[], sent: Partial<Row>, since: number) {
  const holds = holdsSent(sent, since)
  return rows.filter(row => holds({ ...row, createDate: { seconds: timeOf(row.createTime) } }))
}

/** The same for rows without a date, as ids: those that the form `known` when it was opened are others. Without them nobody can tell. */
export function findNew<Id extends string, Row extends Record<Id, string>>(rows: Row[], id: Id, sent: Partial<Row>, known = rows.map(row => row[id])): string[] {
  const holds = holdsSent(sent, 0)
  return rows.filter(row => !known.includes(row[id]) && holds({ ...row, createDate: { seconds: 0 } })).map(row => row[id])
}

/** By the page's query and what was sent: what its form knew. After a lost reply he may go back, and come again. */
const firstKnown = new Map<string, string[]>()

/** `storedOnce` with such a `find`: `store(form, known, write)`. */
export function storedBeside<Form extends object, Reply>(find: (sent: Form, known?: string[]) => Promise<string[]>, done: (id: string) => Reply, options?: Parameters<typeof storedOnce>[2]) {
  const { query } = usePage()
  const parted = ({ known, ...form }: Form & { known?: string[] }) => ({ known, form: form as unknown as Form })
  const store = storedOnce((sent: Parameters<typeof parted>[0]) => find(parted(sent).form, sent.known), done, options)
  return async (form: Form, known: string[] | undefined, write: (form: Form, id?: string) => Promise<Reply>, id?: string) => {
    const text = JSON.stringify([query, form])
    const first = firstKnown.get(text) ?? known
    if (first)
      firstKnown.set(text, first)
    const reply = await store({ ...form, known: first }, (sent, id) => write(parted(sent).form, id), id)
    firstKnown.delete(text)
    return reply
  }
}
