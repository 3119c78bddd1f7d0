import { chooseOne } from '../messages/choose-one'
import { confirm } from '../messages/feedback'
import { noteLeaving, stack } from '../pages/pages'
import { isRecord, isSame } from '../records'
import { isRefused, look, mayHaveArrived, noteTurn, repeated, replyOf } from './replies'
import { stop } from './use-write'

/** In ms: how far a phone's clock may be ahead of the services'. */
const clockError = 5 * 60_000

const isOtherDay = (one: number, other: number) => new Date(one).toDateString() !== new Date(other).toDateString()

/** For `find`, among the user's own rows: stored since then, with all that was sent. The services trim texts, and fill in what came empty. */
export function holdsSent<Sent extends object>(sent: Sent, since: number) {
  const names = Object.keys(sent) as (keyof Sent)[]
  return (row: { [name in keyof Sent]?: unknown } & { createDate?: { seconds: number } }) =>
    Number(row.createDate?.seconds) >= since && names.every(name => !sent[name] || `${row[name]}`.trim() === `${sent[name]}`.trim())
}

/** What forms have stored, each with its reply, and how often that may be: the same again is another record. */
const stored: { by: unknown, place: string, text: string, at: number, times: number, reply: unknown }[] = []
/** The last form of each place whose reply was lost: he may go back, and come again. */
const lost = new Map<string, Doubt<any, any>>()

interface Doubt<Form, Id> {
  form: Form
  at: number
  /** How often it has been sent. */
  times: number
  /** Its record, once that has been found. */
  id?: Id
}

interface Options {
  /** Nobody can change or delete it: a notice, an order, a payment. */
  isFinal?: boolean
  /** It can be done but once: a decision, the report of a task. */
  single?: boolean
}

/**
 * For a form that adds a record: it is stored once, also where replies are lost. `find` looks for what was sent, and answers the ids
 * of all that hold it; a record created before `since` is another. `done` makes the reply that stands for a lost one.
 * `const store = storedOnce(find, done)`, then `store(form, (form, id) => …)` in the write: with an `id` the record is there, and is changed.
 */
export function storedOnce<Form, Id, Reply>(find: (sent: Form, since: number) => Promise<Id[]>, done: (id: Id) => Reply, { isFinal, single }: Options = {}) {
  let doubt: Doubt<Form, Id> | undefined

  async function findSent(form: Form, at: number) {
    const [text, since] = [JSON.stringify(form), at - clockError]
    const others = stored.filter(one => one.text === text && one.at >= since - clockError && !isRefused(one.reply))
    return (await find(form, since))[single ? 0 : others.reduce((sum, { times }) => sum + times, 0)]
  }

  /** What the form is about, after a lost reply: the record that has been found, or a new one. Where nobody can know, he is asked. */
  async function settle(own: Doubt<Form, Id>, form: Form): Promise<{ reply?: Reply, id?: Id }> {
    const [isLate, hasLeft] = [noteTurn(), noteLeaving()]
    const found = await look(() => findSent(own.form, own.at))
    if (found !== undefined && isSame(own.form, form))
      return { reply: done(found) }
    if (hasLeft())
      stop('您已离开页面，操作未提交')
    own.id = found ?? own.id
    if (own.id === undefined)
      return (isFinal || isLate()) && !await confirm({ message: '上次可能已经成功，仍要再次提交吗？' }) ? stop() : {}
    if (single)
      stop('上次提交已经成功，请返回查看')
    const [change, add] = ['修改已保存的内容', isFinal ? '再发送一次' : '另外新增']
    const choice = await chooseOne((isFinal ? [add] : [change, add]).map(name => ({ name })), '上次提交的内容已经保存，这次是：')
    return choice ? { id: choice.name === change ? own.id : undefined } : stop()
  }

  /** `known` is the id of a stored record that the form changes. */
  return async function store(form: Form, write: (form: Form, id?: Id) => Promise<Reply>, known?: Id): Promise<Reply> {
    const [text, at] = [JSON.stringify(form), Date.now()]
    const sent: Form = JSON.parse(text)
    const place = `${stack.top.value?.url} ${isRecord(sent) ? Object.keys(sent) : ''}`
    const former = doubt ?? lost.get(place)
    // What is known of a lost one holds until a reply does not refuse, or the day ends.
    const isOver = !former || isOtherDay(former.at, at) || stored.some(one => (doubt ? one.by === find : one.place === place) && one.at > former.at && !isRefused(one.reply))
    doubt = isOver || !(doubt || isFinal || isSame(former.form, sent)) ? undefined : former
    const { id = known, reply } = doubt && known === undefined ? await settle(doubt, sent) : {}
    const send = () => write(sent, id)
    const times = (doubt && isSame(doubt.form, sent) ? doubt.times : 0) + (reply ? 0 : 1)
    async function findDone() {
      const found = await findSent(sent, at)
      return found === undefined ? undefined : done(found)
    }
    try {
      const answer = reply ?? await (id === undefined ? replyOf(send(), findDone) : repeated(send(), send))
      if (known === undefined)
        stored.push({ by: find, place, text, at: Date.now(), times, reply: answer })
      return answer
    }
    catch (failure) {
      if (mayHaveArrived(failure) && known === undefined)
        lost.set(place, doubt = { form: sent, at: id === undefined ? at : doubt!.at, id, times })
      throw failure
    }
  }
}
