import { ifLost } from './replies'

/** In ms: how far a phone's clock may be ahead of the services'. */
const clockError = 5 * 60_000

interface Search<Form, Id> {
  /** Looks for the record as it was sent. One created before `since` is another that was there already. */
  find: (sent: Form, since: number) => Promise<Id | undefined>
  /** What the form is about, an identity number for one: when that has changed, the next record is a new one. Else it is all that was sent. */
  subject?: (form: Form) => unknown
}

/** For `find`, among the user's own rows: stored since then, with all that was sent. The services trim texts, and fill in what came empty. */
export function holdsSent<Sent extends object>(sent: Sent, since: number) {
  const names = Object.keys(sent) as (keyof Sent)[]
  return (row: { [name in keyof Sent]?: unknown } & { createDate?: { seconds: number } }) =>
    Number(row.createDate?.seconds) >= since && names.every(name => !sent[name] || `${row[name]}`.trim() === `${sent[name]}`.trim())
}

/**
 * For a form that adds a record: it is stored once, also where the reply to the first try was lost.
 * `const store = storedOnce({ find, subject })`, then `store(form, id => …)` in the write: `id` is that of the record that the first try has stored.
 * A form that stays open for the next record makes a new one after each success.
 */
export function storedOnce<Form, Id>({ find, subject = form => form }: Search<Form, Id>) {
  let lost: { form: Form, since: number } | undefined
  let id: Id | undefined
  const textOf = (form: Form) => JSON.stringify(subject(form))

  return async function store<Reply>(form: Form, write: (id?: Id) => Promise<Reply>) {
    const sent = { form: JSON.parse(JSON.stringify(form)) as Form, since: Date.now() - clockError }
    if (lost && textOf(lost.form) !== textOf(form))
      lost = id = undefined
    if (lost)
      id ??= await find(lost.form, lost.since)
    return ifLost(write(id), () => lost = sent)
  }
}
