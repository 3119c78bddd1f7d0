import { chooseOne } from '../messages/choose-one'
import { isSame } from '../records'
import { mayHaveArrived, replyOf } from './replies'
import { stop } from './use-write'

/** In ms: how far a phone's clock may be ahead of the services'. */
const clockError = 5 * 60_000

/** For `find`, among the user's own rows: stored since then, with all that was sent. The services trim texts, and fill in what came empty. */
export function holdsSent<Sent extends object>(sent: Sent, since: number) {
  const names = Object.keys(sent) as (keyof Sent)[]
  return (row: { [name in keyof Sent]?: unknown } & { createDate?: { seconds: number } }) =>
    Number(row.createDate?.seconds) >= since && names.every(name => !sent[name] || `${row[name]}`.trim() === `${sent[name]}`.trim())
}

/**
 * For a form that adds a record: it is stored once, also where replies are lost. `find` looks for what was sent, and answers its
 * id; a record created before `since` is another that was there already.
 * `const store = storedOnce(find)`, then `store(form, (form, id) => …)` in the write: with an `id` the record is there, and is changed.
 * Nobody can change a notice any more: there `done` stands for the lost reply. And a decision is taken but once: `{ done, single: true }`.
 */
export function storedOnce<Form, Id, Done = never>(find: (sent: Form, since: number) => Promise<Id | undefined>, { done, single = false }: { done?: Done, single?: boolean } = {}) {
  /** What may have been stored without a reply. */
  let doubt: { form: Form, since: number, id?: Id } | undefined

  /** Whether the form is about the record in doubt: its id, or none for a new one. Where nobody can know, he is asked. */
  async function meant(form: Form) {
    const id = doubt && (doubt.id ?? await find(doubt.form, doubt.since))
    if (id === undefined || isSame(doubt!.form, form))
      return id
    if (single)
      stop('上次提交已经成功，请返回查看')
    const [change, add] = ['修改已保存的内容', done ? '再发送一次' : '另外新增']
    const choices = done ? [add] : [change, add]
    const choice = await chooseOne(choices.map(name => ({ name })), '上次提交的内容已经保存，这次是：')
    return choice ? choice.name === change ? id : undefined : stop()
  }

  /** `known` is the id of a stored record that the form changes. */
  return async function store<Reply>(form: Form, write: (form: Form, id?: Id) => Promise<Reply>, known?: Id): Promise<Reply | Done> {
    // He may go on typing meanwhile.
    const sent = { form: JSON.parse(JSON.stringify(form)) as Form, since: Date.now() - clockError }
    const id = known ?? await meant(sent.form)
    doubt = id === undefined ? undefined : { ...sent, id }

    const send = async (id?: Id): Promise<Reply | Done> => id === undefined || !done ? write(sent.form, id) : done
    const call = send(id).catch((failure) => {
      if (mayHaveArrived(failure))
        doubt = { ...sent, id }
      throw failure
    })
    const reply = await replyOf(call, async () => {
      const found = id ?? await find(sent.form, sent.since)
      return found === undefined ? undefined : send(found)
    })
    doubt = undefined
    return reply
  }
}
