import { chooseOne } from '../messages/choose-one'
import { confirm } from '../messages/feedback'
import { noteLeaving, stack } from '../pages/pages'
import { isSame } from '../records'
import { storage } from '../storage'
import { findIfLost, lastTap, mayHaveArrived, onRefusal, retryIfLost, setLastTap, timeLeft, tryFind } from './replies'
import { stop } from './use-write'

/*
 * A new record is stored once, although replies get lost. The services do not recognise a request that is sent again, so the
 * app remembers what it has sent (a submission) and searches for its record. What a search does not prove, the user is asked.
 *
 * 1. A submission is remembered until its outcome is known, also over a restart of the app. A refused one is forgotten. An
 *    answered one is kept for ten minutes, so that its record is not taken for that of an equal one.
 * 2. While a submission of a page is unanswered, the next one from that page begins with a search for it (`checkEarlier`).
 *    Only other content in a form that was opened anew is another record, if it can be changed later.
 * 3. When the user says yes to a question, a new submission begins. If it is refused, the earlier one is unanswered again.
 * 4. What nobody can change later (`isFinal`) is sent only after a tap or a yes, never by itself.
 * 5. Once the record of a submission has been found, no equal record takes its place.
 * 6. Where a list does not tell when a record was added (`undated`), the equal ones in it are requested just before the form is
 *    sent. The form does not wait for them. If that request fails, no record proves anything.
 */

/** In ms: how far the clocks of the phone and of the services may be apart. */
const clockError = 5 * 60_000
/** In ms: the same content within this time is another try, not another record. */
const tenMinutes = 10 * 60_000

interface Submission {
  /** The form, and its page with its fields: the user may leave, and open the form anew. */
  keys: string[]
  /** The content, as JSON. */
  text: string
  /** When it was first sent. */
  sentAt: number
  /** When the record was added at the latest: the last time that it was sent or answered as a new one. */
  addedAt: number
  /** What an undated list held before: the ids of the equal records, or their number if they are final. */
  listed?: unknown[] | number
  /** The id of its record, once that has been found. */
  id?: unknown
  answeredAt?: number
  /** The user has read that it may be stored, and has sent the same or other content. */
  followedBy?: 'same' | 'other'
  /** These two end with the app. */
  reply?: unknown
  isUnderWay?: boolean
}

const storageKey = 'submissions'
const submissions = new Set<Submission>(storage.get(storageKey) || [])

function save() {
  storage.set(storageKey, Array.from(submissions, ({ reply, isUnderWay, ...kept }) => kept))
}

/** Settled ones are kept for ten minutes, or for as long as an equal one is unanswered. */
function forgetOld() {
  const isSettled = (one: Submission) => one.answeredAt || one.followedBy === 'same'
  const unanswered = Array.from(submissions).filter(one => !isSettled(one)).map(({ text }) => text)
  for (const one of submissions) {
    if (isSettled(one) && one.addedAt < Date.now() - tenMinutes && !unanswered.includes(one.text))
      submissions.delete(one)
  }
}

interface Options<Form> {
  /** Nobody can change or delete the record later: a notice, an order, a payment. */
  isFinal?: boolean
  /** It can be done only once: a decision, the report of a task. */
  single?: boolean
  /** The list does not tell when a record was added. A function searches it more quickly than `find`, and may return more than the equal ones. */
  undated?: boolean | ((sent: Form) => Promise<unknown[]>)
  /** What separates records that one page adds: `({ day }) => day`. A lost reply to one does not concern the others. */
  separateBy?: (sent: Form) => unknown
}

let forms = 0

/**
 * For a form that adds a record: `const store = createOnce(find, done)`, then `store(form, (form, id) => …)` in the write. With an
 * `id` the record is there, and is changed. `find` returns the ids of all records that equal the form, the oldest first, without those
 * created before `since`. `done` makes the reply that stands for a lost one.
 */
export function createOnce<Form, Id, Reply>(find: (sent: Form, since: number) => Promise<Id[]>, done: (id: Id) => Reply, options: Options<Form> = {}) {
  const { isFinal, single, undated, separateBy } = options
  // No form of an earlier start of the app has the same key.
  const formKey = `${Date.now()}-${++forms}`

  /** `known` is the id of a stored record that the form changes. */
  return async function store(form: Form, write: (form: Form, id?: Id) => Promise<Reply>, known?: Id): Promise<Reply> {
    const text = JSON.stringify(form)
    const sent: Form = JSON.parse(text)
    const change = (id: Id) => retryIfLost(write(sent, id), () => write(sent, id))
    if (known !== undefined)
      return change(known)

    const keys = [formKey, `${stack.top.value?.url} ${Object.keys(sent as object)}`].map(key => `${key} ${separateBy?.(sent) ?? ''}`)
    const earlier = findEarlier(text, keys)
    const next = earlier ? await checkEarlier(earlier, text) : 'new'
    if (next === 'stored')
      return earlier!.reply as Reply
    // There may be another one before it.
    if (next === 'refused')
      return store(sent, write)

    const now = Date.now()
    const own: Submission = next === 'again'
      ? { ...earlier!, keys: [...new Set([...earlier!.keys, ...keys])], text, followedBy: undefined }
      : { keys, text, sentAt: now, addedAt: now }
    if (undated && next === 'new')
      void noteListed(own, sent)
    return send(own, () => own.id === undefined ? findIfLost(write(sent), async () => (await search(own)).reply) : change(own.id as Id), next === 'again', earlier)
  }

  /** The submission that this one may repeat or correct. One whose reply came after the user's tap counts as unanswered. */
  function findEarlier(text: string, keys: string[]) {
    const ofPage = [...submissions].filter(one => one.followedBy !== 'same' && one.keys.some(key => keys.includes(key)) && !(one.answeredAt && one.answeredAt < lastTap()))
    // A form cannot be edited while it is sent: other content means that it was opened anew.
    const isCorrected = (one: Submission) => one.keys.includes(keys[0]!) && !one.isUnderWay
    return ofPage.findLast(one => one.text === text) ?? ofPage.findLast(one => !one.answeredAt && !one.followedBy && (isFinal || isCorrected(one)))
  }

  async function noteListed(own: Submission, sent: Form) {
    const equal = await tryFind(() => typeof undated === 'function' ? undated(sent) : find(sent, 0))
    own.listed = isFinal ? equal?.length : equal
    save()
  }

  /** The other submissions whose records a search for this one may find. */
  function twinsOf(one: Submission) {
    return [...submissions].filter(other => other !== one && other.text === one.text && other.addedAt > one.sentAt - tenMinutes
      // This one is in the list already.
      && !(undated && other.answeredAt && other.answeredAt < one.sentAt))
  }

  /** Searches for the record of a submission. Only a `reply` proves that it is there; `isMissing` if no equal record exists. */
  async function search(one: Submission): Promise<{ reply?: Reply, isMissing?: boolean }> {
    const equal = await find(JSON.parse(one.text), one.sentAt - clockError)
    if (one.id === undefined) {
      const { listed = Infinity } = one
      const added = !undated ? equal : typeof listed === 'number' ? equal.slice(listed) : equal.filter(id => !listed.some(other => isSame(other, id)))
      one.id = added[single ? 0 : twinsOf(one).length]
    }
    const isStored = one.id !== undefined && (isFinal || equal.some(id => isSame(id, one.id)))
    return { reply: isStored ? done(one.id as Id) : undefined, isMissing: !equal.length }
  }

  /**
   * What to do with a submission that follows an unanswered one:
   * - The earlier one is stored with the same content: nothing is sent, this is its reply.
   * - It is stored, and can be changed: the user chooses whether to change it or to add another one.
   * - No equal record exists, and its call has ended: it is sent again, unless it is final.
   * - Otherwise the user decides.
   */
  async function checkEarlier(earlier: Submission, text: string): Promise<'stored' | 'refused' | 'again' | 'new'> {
    const hasLeft = noteLeaving()
    const isRepeated = earlier.text === text && !earlier.followedBy && (single || Date.now() - earlier.addedAt < tenMinutes)
    const found = earlier.answeredAt ? {} : await tryFind(() => search(earlier), timeLeft())
    const reply = earlier.reply ?? found?.reply
    if (reply !== undefined && isRepeated) {
      Object.assign(earlier, { reply, answeredAt: Date.now() })
      save()
      return 'stored'
    }
    if (hasLeft())
      stop('您已离开页面，操作未提交')
    if (reply !== undefined && single)
      stop('上次提交已经成功，请返回查看')
    const isLate = timeLeft() < 0
    if (earlier.id !== undefined && !isFinal) {
      // Its last change was lost.
      if (isRepeated && !isLate)
        return 'again'
      const [change, add] = [{ name: '修改已保存的内容' }, { name: '另外新增' }]
      return await answerTo(chooseOne([change, add], '上次提交的内容已经保存，这次是：')) === change ? 'again' : 'new'
    }
    if (!submissions.has(earlier) && !isLate)
      return 'refused'
    if (found?.isMissing && !earlier.isUnderWay && !isFinal && !isLate)
      return earlier.text === text ? 'again' : 'new'
    await answerTo(confirm({ message: `上次提交的内容${reply === undefined ? '可能' : ''}已经保存，这次仍要提交吗？` }))
    if (reply === undefined && earlier.answeredAt)
      stop('上次提交的内容已经保存，本次未提交')
    return 'new'
  }
}

/** The user's answer counts as a new tap. Without one nothing is sent. */
async function answerTo<Answer>(question: Promise<Answer>) {
  const answer = await question
  if (!answer)
    stop()
  setLastTap(Date.now())
  return answer
}

/** Sends a submission that follows `earlier`, or that is `earlier` once more. */
async function send<Reply>(own: Submission, call: () => Promise<Reply>, isAgain: boolean, earlier?: Submission) {
  const [isNew, wasKnown, followedBy] = [own.id === undefined, earlier && submissions.has(earlier), earlier?.followedBy]
  function refuse() {
    submissions.delete(own)
    if (wasKnown)
      submissions.add(Object.assign(earlier!, { followedBy }))
    save()
  }
  function noteAdded() {
    if (isNew)
      own.addedAt = Date.now()
  }
  forgetOld()
  if (isAgain)
    submissions.delete(earlier!)
  else if (earlier)
    earlier.followedBy = earlier.text === own.text ? 'same' : 'other'
  submissions.add(Object.assign(own, { isUnderWay: true, answeredAt: undefined, reply: undefined }))
  noteAdded()
  save()
  try {
    const reply = await call()
    noteAdded()
    Object.assign(own, { reply, answeredAt: Date.now() })
    onRefusal(reply, refuse)
    return reply
  }
  catch (failure) {
    if (!mayHaveArrived(failure))
      refuse()
    throw failure
  }
  finally {
    own.isUnderWay = false
    save()
  }
}

/** For `find`, among the user's own rows: stored since then, with all that was sent. The services trim texts, and fill in what came empty. */
export function holdsSent<Sent extends object>(sent: Sent, since: number) {
  const names = Object.keys(sent) as (keyof Sent)[]
  return (row: { [name in keyof Sent]?: unknown } & { createDate?: { seconds: number } }) =>
    Number(row.createDate?.seconds) >= since && names.every(name => !sent[name] || `${row[name]}`.trim() === `${sent[name]}`.trim())
}
