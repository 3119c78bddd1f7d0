import { chooseOne } from '../messages/choose-one'
import { confirm } from '../messages/feedback'
import { noteLeaving, stack } from '../pages/pages'
import { look, mayHaveArrived, noteTurn, noteWord, onRefusal, repeated, replyOf, saidAt } from './replies'
import { stop } from './use-write'

/** In ms: how far a phone's clock may be ahead of the services'. */
const clockError = 5 * 60_000
/** In ms: the same order or notice is one more by then, no second try. */
const longestTry = 10 * 60_000
/** In ms: so long a form waits for what is there before it. */
const patience = 3000

const youLeft = '您已离开页面，操作未提交'

/** His answer is his newest word. Without one nothing goes out. */
async function heard<Answer>(question: Promise<Answer>) {
  const answer = await question
  if (!answer)
    stop()
  noteWord(Date.now())
  return answer
}

/** For `find`, among the user's own rows: stored since then, with all that was sent. The services trim texts, and fill in what came empty. */
export function holdsSent<Sent extends object>(sent: Sent, since: number) {
  const names = Object.keys(sent) as (keyof Sent)[]
  return (row: { [name in keyof Sent]?: unknown } & { createDate?: { seconds: number } }) =>
    Number(row.createDate?.seconds) >= since && names.every(name => !sent[name] || `${row[name]}`.trim() === `${sent[name]}`.trim())
}

interface Options<Form> {
  /** Nobody can change or delete it: a notice, an order, a payment. */
  isFinal?: boolean
  /** It can be done but once: a decision, the report of a task. */
  single?: boolean
  /** Its list does not tell when a row was added: one that was there before the form went out is another. */
  undated?: boolean
  /** The field that tells apart what one page adds: a reply lost to one concerns no other. */
  apart?: keyof Form
}

/** A form that has gone out; also one that was sent again, or put right. */
interface Sending {
  text: string
  /** It is known by its form, and by its page and fields: he may go back, and come again. */
  names: string[]
  /** When it first went out, and until when the same is taken for a second try: for some minutes, unless he has read that it is stored. */
  at: number
  isSameUntil: number
  /** How many equal ones were there by then, in a list without dates. */
  before?: number
  /** How often it was sent and not refused, and how many of these calls have not ended. */
  tries: number
  open: number
  /** Its record, once that has been found. */
  id?: any
  answer?: { at: number, reply?: any }
}

/** In the order in which they last went out. A refused one leaves it. */
const sendings = new Set<Sending>()
let forms = 0

/**
 * For a form that adds a record: it is stored once, also where replies are lost. `find` looks for what was sent, and answers the ids
 * of all that hold it, the oldest first; a record created before `since` is another. `done` makes the reply that stands for a lost one.
 * `const store = storedOnce(find, done)`, then `store(form, (form, id) => …)` in the write: with an `id` the record is there, and is changed.
 */
export function storedOnce<Form, Id, Reply>(find: (sent: Form, since: number) => Promise<Id[]>, done: (id: Id) => Reply, options: Options<Form> = {}) {
  const { isFinal, single, undated, apart } = options
  const ownName = `${++forms}`

  /** `known` is the id of a stored record that the form changes. */
  return async function store(form: Form, write: (form: Form, id?: Id) => Promise<Reply>, known?: Id): Promise<Reply> {
    const text = JSON.stringify(form)
    const sent: Form = JSON.parse(text)
    const change = (id: Id) => repeated(write(sent, id), () => write(sent, id))
    if (known !== undefined)
      return change(known)

    const names = [ownName, `${stack.top.value?.url} ${Object.keys(sent as object)}`].map(name => `${name} ${apart ? sent[apart] : ''}`)
    const former = findFormer(text, names)
    const { reply, isAgain } = former ? await settle(former, text) : {}
    if (reply !== undefined)
      return reply
    const own = isAgain ? former! : { text, names, at: Date.now(), isSameUntil: Date.now() + longestTry, before: undated ? await count(sent) : undefined, tries: 0, open: 0 }
    return send(own, text, () => own.id === undefined ? replyOf(write(sent), () => findReply(own)) : change(own.id))
  }

  /** What may be the same as this form, and had no reply when he tapped. */
  function findFormer(text: string, names: string[]) {
    const today = new Date().toDateString()
    const here = [...sendings].filter(one => one.names.some(name => names.includes(name)) && new Date(one.at).toDateString() === today)
    const equal = here.findLast(one => one.text === text && !(one.answer && one.answer.at < saidAt()))
    const last = here.at(-1)
    // Who enters something else while a call hangs, or in a form that he has opened anew, means another record.
    const mayBeIt = last && !last.answer && (isFinal || (!last.open && last.names[0] === names[0]))
    return equal ?? (mayBeIt ? last : undefined)
  }

  /** The reply that stands for a lost one, when its record is there. Equal ones that have been answered are others. */
  async function findReply(one: Sending): Promise<Reply | undefined> {
    const since = one.at - clockError
    const found = await find(JSON.parse(one.text), since)
    const others = [...sendings].filter(other => other !== one && other.text === one.text && other.answer && other.answer.at >= since - clockError)
    const id = found[single ? 0 : one.before ?? others.reduce((sum, { tries }) => sum + tries, 0)]
    one.id = id ?? one.id
    return id === undefined ? undefined : done(id)
  }

  /** Answers the reply to the former one, when that is what he sends; else whether he sends it again. Where nobody can know, he is asked. */
  async function settle(former: Sending, text: string): Promise<{ reply?: Reply, isAgain?: boolean }> {
    const [isLate, hasLeft, isSame] = [noteTurn(), noteLeaving(), former.text === text]
    const found = await look(() => findReply(former))
    const reply = former.answer?.reply ?? found
    const isKnown = former.id !== undefined
    if (reply !== undefined && isSame && (single || !isFinal || Date.now() < former.isSameUntil)) {
      former.answer = { at: Date.now(), reply }
      return { reply }
    }
    if (hasLeft())
      stop(youLeft)
    if (isKnown && single)
      stop('上次提交已经成功，请返回查看')
    if (isKnown && !isFinal && (!isSame || isLate())) {
      const [change, add] = [{ name: '修改已保存的内容' }, { name: '另外新增' }]
      const isAgain = await heard(chooseOne([change, add], '上次提交的内容已经保存，这次是：')) === change
      former.answer = isAgain ? undefined : { at: Date.now(), reply }
      return { isAgain }
    }
    if (isKnown)
      former.isSameUntil = 0
    if (isFinal || isLate())
      await heard(confirm({ message: `上次提交的内容${isKnown ? '' : '可能'}已经保存，这次仍要提交吗？` }))
    if (isSame && isFinal && isKnown)
      former.answer = { at: Date.now(), reply }
    return { isAgain: isSame && !former.answer }
  }

  /** Where nobody can count, what is final is never proved; an equal one that can be changed is as good as his. */
  async function count(sent: Form) {
    const [isLate, hasLeft] = [noteTurn(), noteLeaving()]
    const equal = await look(() => find(sent, 0), patience)
    if (hasLeft() || isLate())
      stop(hasLeft() ? youLeft : '等待时间过长，操作未提交，请重试')
    return equal?.length ?? (isFinal ? Infinity : 0)
  }
}

/** It stands in the list before it goes out. */
async function send<Reply>(own: Sending, text: string, call: () => Promise<Reply>) {
  const textBefore = own.text
  // A refused change has changed nothing.
  function refuse() {
    own.text = textBefore
    own.answer = undefined
    if (!--own.tries)
      sendings.delete(own)
  }
  own.text = text
  own.tries++
  own.open++
  sendings.delete(own)
  sendings.add(own)
  try {
    const reply = await call()
    own.answer = { at: Date.now(), reply }
    onRefusal(reply, refuse)
    return reply
  }
  catch (failure) {
    if (!mayHaveArrived(failure))
      refuse()
    throw failure
  }
  finally {
    own.open--
  }
}
