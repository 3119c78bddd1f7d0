import { hasInjectionContext, inject } from 'vue'
import { chooseOne } from '../messages/choose-one'
import { confirm } from '../messages/feedback'
import { pageKey } from '../pages/page-hooks'
import { noteLeaving, stack } from '../pages/pages'
import { isRecord, isSame } from '../records'
import { toServerTime } from '../server-time'
import { storage } from '../storage'
import {
  findIfLost,
  lastTapTime,
  mayHaveArrived,
  onRefusal,
  retryIfLost,
  setLastTap,
  startDeadline,
  timeLeft,
  tryFind,
} from './replies'
import { stop, waitedTooLong } from './use-write'

/*
 * Stores a new record only once, even if the reply is lost and the user taps again, comes back later or
 * restarts the app.
 *
 * The services would store a request twice if it came twice. So the app remembers each submission. If no reply has
 * come, the app searches for the new record before it sends the form again. If the search cannot tell whether the
 * record was stored, the app asks the user. The rules:
 *
 * 1. A submission is remembered until its outcome is known, also over a restart of the app. A refused one is forgotten.
 *    An answered one is kept for ten minutes, so that a search does not take its record for that of another submission
 *    with the same content.
 * 2. While a submission from a page is unanswered, the next one from that page begins with a search for it
 *    (`checkEarlier`). Exception: other content in a newly opened form is sent without a search, as it is simply
 *    another record. There is no exception for records that cannot be changed later (`isFinal`), such as a payment.
 * 3. If the earlier one may be stored and the user still wants to send the form, a new submission begins. If the
 *    service refuses the new one, the app searches for the earlier one again next time.
 * 4. After a lost reply, the app asks the user before it sends an `isFinal` record again, even if the search
 *    has found nothing.
 * 5. Once a search has found the record of a submission, the app remembers the record's id. So later searches do not
 *    confuse the record with one that has the same content.
 * 6. Some lists do not tell when a record was added (`undated`). Then, just before the app sends the form, it requests
 *    the records that already have the same content: only a record that is not among them can be the new one. If that
 *    request fails, no later search can prove that the form was stored.
 */

/** In ms: how much `toServerTime` may be wrong. */
const clockError = 5 * 60_000
/** In ms: if the user sends the same content again within this time, it is a retry. Later it may be a second record. */
const retryTime = 10 * 60_000

/**
 * In ms: with `undated`, the app waits up to this long for the list of existing records before it sends the form.
 * Without this wait, the list could already contain the new record.
 */
const headStart = 200

interface Submission {
  /**
   * The keys by which a later submission finds this one: that of the opened form, and the page's URL with the names of
   * the fields. The URL still matches after the user has left the page and opened it again.
   */
  keys: string[]
  /**
   * The content as JSON. It may hold an identity number, so the phone's storage keeps only its `hash` once the
   * submission is answered or `settled`.
   */
  text: string
  hash: number
  /** When it was first sent. */
  sentAt: number
  /**
   * The search ignores records from before this time. It is on the services' clock: the phone's clock may be corrected
   * before the search.
   */
  since: number
  /** About when the record was added: when the reply came or, without a reply, when the form was last sent. */
  addedAt: number
  /**
   * Only with `undated`: the ids of the records that had the same content before the form was sent. If `isFinal` is
   * also set, only the number of these records.
   */
  listed?: unknown[] | number
  /** The id of its record, once the search has found it. */
  id?: unknown
  /** When the user was first told that it is stored, after its reply or a search. */
  answeredAt?: number
  /**
   * Set when the app has checked this submission (`checkEarlier`) and then sent a newer one.
   * `settled`: the app never searches for this submission again. Either the user knows that it is stored, or the newer
   * one has the same content and the app searches for the newer one instead.
   * `passed`: this submission may be stored, and the newer one has other content. The app searches for this submission
   * only if the user sends its content again.
   */
  status?: 'settled' | 'passed'
  /** `reply` and `isUnderWay` are not kept in the storage: they are lost when the app ends. */
  reply?: unknown
  isUnderWay?: boolean
}

const storageKey = 'submissions'
let submissions = new Set<Submission>()

/** Reads the submissions from the phone's storage, where another tab of the app may have changed them. */
function readSubmissions() {
  const known = [...submissions]
  submissions = new Set((storage.get<Submission[]>(storageKey) || []).map((stored) => {
    const own = known.find(one => one.keys[0] === stored.keys[0] && one.sentAt === stored.sentAt)
    return own
      ? Object.assign(own, { answeredAt: undefined, status: undefined }, stored, { text: stored.text || own.text })
      : stored
  }))
}

/** Tests call it to simulate a restart of the app. */
export function restoreSubmissions() {
  submissions.clear()
  readSubmissions()
}

restoreSubmissions()

const isSettled = (one: Submission) => !!one.answeredAt || one.status === 'settled'

/**
 * Changes submissions and stores them. Don't change them outside of `act`: the changes of another tab would replace
 * yours. Only `id` may be set at any time, because `readSubmissions` keeps it.
 */
function update(act: () => void) {
  readSubmissions()
  act()
  storage.set(
    storageKey,
    Array.from(submissions, ({ reply, isUnderWay, ...kept }) => isSettled(kept) ? { ...kept, text: '' } : kept),
  )
}

/**
 * Forgets answered and `settled` submissions after ten minutes. Keeps one longer if an unanswered submission has the
 * same content: otherwise the search could take its record for that of the unanswered one.
 */
function forgetOld() {
  const unanswered = Array.from(submissions).filter(one => !isSettled(one)).map(({ hash }) => hash)
  for (const one of submissions) {
    if (isSettled(one) && one.addedAt < Date.now() - retryTime && !unanswered.includes(one.hash))
      submissions.delete(one)
  }
}

function hashOf(text: string) {
  return Array.from(text).reduce((hash, char) => (Math.imul(hash, 31) + char.codePointAt(0)!) | 0, 0)
}

/**
 * Returns what stays the same if the user fills in the same form again. Removes ids, because a picture gets a new id
 * each time it is uploaded, and times of day, because a field may begin with the current time.
 */
const lastingPartOf = (text: string) => text.replace(/[\da-f-]{32,36}|\b\d\d:\d\d(?::\d\d)?\b/gi, '')

interface Options<Form> {
  /** The record cannot be changed or deleted later: a notice, an order, a payment. */
  isFinal?: boolean
  /** The user can do this only once: a decision, the report of a task. */
  single?: boolean
  /** The list that `find` searches does not tell when a record was added. */
  undated?: boolean
  /**
   * Returns the kind of a record (`({ orderType }) => orderType`), for a page that adds several kinds: a lost reply to
   * one kind then does not affect the others.
   */
  separateBy?: (sent: Form) => unknown
}

/**
 * For a form that adds a record: `const addOnce = createOnce(find, done)`, then `addOnce(form, (form, id) => …)` in the
 * action of `useWrite`. The callback adds the record. Unless the record `isFinal`, the callback may get the `id` of a
 * stored one, which it must then change.
 * To recognise that a form is sent again, the app compares `form` and the page's URL:
 * - `form` must hold everything that the user can enter. Otherwise the app drops a correction that the user makes after
 *   a lost reply, and still reports a success.
 * - The URL's query must hold no stored value that the write changes. Otherwise the record is stored twice.
 *
 * `find` returns the ids of all records that equal the form and were created after `since`, the oldest first. If a
 * reply was lost but the record is found, `done(id)` makes a reply to use instead.
 */
export function createOnce<Form, Id, Reply>(
  find: (sent: Form, since: number) => Promise<Id[]>,
  done: (id: Id) => Reply,
  options: Options<Form> = {},
) {
  const { isFinal, single, undated, separateBy } = options
  // Random and not a counter, because the storage may still have keys from before a restart of the app.
  const formKey = String(Math.random())
  // Find the page now: the user may leave it before the form is sent.
  const page = hasInjectionContext() ? inject(pageKey, undefined) : undefined

  /** Pass the id as `known` if the form edits an existing record. */
  return async function store(form: Form, write: (form: Form, id?: Id) => Promise<Reply>, known?: Id): Promise<Reply> {
    const text = JSON.stringify(form)
    const sent: Form = JSON.parse(text)
    const change = (id: Id) => retryIfLost(write(sent, id), () => write(sent, id))
    if (known !== undefined)
      return change(known)

    const urlAndFields = `${(page ?? stack.top.value)?.url} ${Object.keys(sent as object)}`
    const keys = [formKey, urlAndFields].map(key => `${key} ${separateBy?.(sent) ?? ''}`)
    readSubmissions()
    const earlier = findEarlier(text, keys)
    const next = earlier ? await checkEarlier(earlier, text) : 'new'
    if (next === 'stored')
      return earlier!.reply as Reply
    // The earlier submission was refused in the meantime. Start over, as there may be another unanswered one.
    if (next === 'refused')
      return store(sent, write)

    const now = Date.now()
    const own: Submission = next === 'again'
      ? { ...earlier!, keys: [...new Set([...earlier!.keys, ...keys])], text, hash: hashOf(text), status: undefined }
      : { keys, text, hash: hashOf(text), sentAt: now, since: toServerTime(now) - clockError, addedAt: now }
    if (undated && next === 'new') {
      const isLate = startDeadline()
      await tryFind(() => noteListed(own, sent), headStart)
      // Send nothing if too much time has passed since the user's tap, for example because the phone was put away.
      if (isLate())
        stop(waitedTooLong)
    }
    // With `isFinal`, an earlier submission with other content is `passed` even if its record was found: if the user
    // sends that content again, the app has to ask first.
    const needsNoSearch = earlier?.hash === own.hash || (earlier?.id !== undefined && !isFinal)
    const status = next === 'again' ? undefined : needsNoSearch ? 'settled' : 'passed'
    const call = () => own.id === undefined
      ? findIfLost(write(sent), async () => (await search(own)).reply)
      : change(own.id as Id)
    return send(own, call, earlier, status)
  }

  /**
   * Returns the earlier submission that the new one may repeat or correct. Also considers those that were answered only
   * after the user's tap, because the user did not know of the reply.
   */
  function findEarlier(text: string, keys: string[]) {
    // An `answeredAt` in the future is from before the phone's clock was set back: the user knew of that reply too.
    const wasKnown = ({ answeredAt }: Submission) =>
      !!answeredAt && (answeredAt < lastTapTime() || answeredAt > Date.now())
    const ofPage = [...submissions].filter(one =>
      one.status !== 'settled' && one.keys.some(key => keys.includes(key)) && !wasKnown(one),
    )
    // Whether the new content corrects `one`: it comes from the same form, and `one` is no longer being sent. While
    // `one` is being sent, the user cannot edit the form, so other content belongs to another record.
    const isCorrected = (one: Submission) => one.keys.includes(keys[0]!) && !one.isUnderWay
    return ofPage.findLast(one => one.text === text)
      ?? ofPage.findLast(one => !one.answeredAt && lastingPartOf(one.text) === lastingPartOf(text))
      ?? ofPage.findLast(one => !one.answeredAt && !one.status && (isFinal || isCorrected(one)))
  }

  /** Before an `undated` record is sent: remembers those with the same content, so `search` can find the new one. */
  async function noteListed(own: Submission, sent: Form) {
    const equal = await tryFind(() => find(sent, 0))
    update(() => own.listed = isFinal ? equal?.length : equal)
  }

  /** Other submissions with the same content, whose records the search may find as well. */
  function twinsOf(one: Submission) {
    return [...submissions].filter(other =>
      other !== one
      && other.hash === one.hash
      && other.addedAt > one.sentAt - retryTime
      // With `undated`, don't count submissions that were answered before `one` was sent: `search` leaves out their
      // records anyway, because these are in `one.listed`.
      && !(undated && other.answeredAt && other.answeredAt < one.sentAt))
  }

  /** Searches for a submission's record. If it is stored, returns a `reply`. `isMissing`: none has the same content. */
  async function search(one: Submission): Promise<{ reply?: Reply, isMissing?: boolean }> {
    const equal = await find(JSON.parse(one.text), one.since)
    if (one.id === undefined) {
      const { listed = Infinity } = one
      const added = !undated
        ? equal
        : typeof listed === 'number'
          ? equal.slice(listed)
          : equal.filter(id => !listed.some(other => isSame(other, id)))
      one.id = added[single ? 0 : twinsOf(one).length]
    }
    const isStored = one.id !== undefined && (isFinal || equal.some(id => isSame(id, one.id)))
    return { reply: isStored ? done(one.id as Id) : undefined, isMissing: !equal.length }
  }

  /**
   * Decides what to do with new content after an unanswered submission. The first row that fits applies:
   *
   * | the earlier one | the content | result |
   * |---|---|---|
   * | is stored with this content | the same, within ten minutes (`single`: any time) | `stored`: nothing is sent |
   * | is stored, `single` | any | an error message: nothing is sent |
   * | is stored, but its last change was lost | the same, within ten minutes | `again`: the change is sent again |
   * | is stored, not `isFinal` | any | the user chooses: change the stored one (`again`) or add another (`new`) |
   * | was refused in the meantime | any | `refused`: `store` begins anew, as another one may be unanswered |
   * | was not found, its call has ended, not `isFinal` | the same | `again`: it is sent again |
   * | was not found, its call has ended, not `isFinal` | other | `new` |
   * | anything else | any | `new`, if the user says yes |
   *
   * The rows with "within ten minutes" do not apply to an earlier submission that is `passed`.
   */
  async function checkEarlier(earlier: Submission, text: string): Promise<'stored' | 'refused' | 'again' | 'new'> {
    const hasLeft = noteLeaving()
    const isLate = startDeadline()
    const isRepeated = earlier.text === text && !earlier.status && (single || Date.now() - earlier.addedAt < retryTime)
    const found = earlier.answeredAt ? {} : await tryFind(() => search(earlier), timeLeft())
    const reply = earlier.reply ?? found?.reply
    if (reply !== undefined && isRepeated) {
      update(() => {
        earlier.reply = reply
        earlier.answeredAt ??= Date.now()
      })
      return 'stored'
    }
    if (hasLeft())
      stop('您已离开页面，操作未提交')
    if (reply !== undefined && single)
      stop('上次提交已经成功，请返回查看')
    if (earlier.id !== undefined && !isFinal) {
      if (isRepeated && !isLate())
        return 'again'
      const [change, add] = [{ name: '修改已保存的内容' }, { name: '另外新增' }]
      return await answerTo(chooseOne([change, add], '上次提交的内容已经保存，这次是：')) === change ? 'again' : 'new'
    }
    if (!submissions.has(earlier) && !isLate())
      return 'refused'
    if (found?.isMissing && !earlier.isUnderWay && !isFinal && !isLate())
      return earlier.text === text ? 'again' : 'new'
    const isStored = reply !== undefined || earlier.id !== undefined
    await answerTo(confirm({ message: `上次提交的内容${isStored ? '' : '可能'}已经保存，这次仍要提交吗？` }))
    if (!isStored && earlier.answeredAt)
      stop('上次提交的内容已经保存，本次未提交')
    return 'new'
  }
}

/** Waits for the user's answer. The time limit for sending then starts anew. If the user cancels, nothing is sent. */
async function answerTo<Answer>(question: Promise<Answer>) {
  const answer = await question
  if (!answer)
    stop()
  setLastTap(Date.now())
  return answer
}

/**
 * Sends the submission `own` and remembers its outcome. With a `status`, `earlier` is a different submission, which
 * gets this status. Without a `status`, `own` sends `earlier` again, perhaps with changed content, and replaces it.
 */
async function send<Reply>(
  own: Submission,
  call: () => Promise<Reply>,
  earlier?: Submission,
  status?: Submission['status'],
) {
  const isNew = own.id === undefined
  const wasKnown = earlier && submissions.has(earlier)
  const oldStatus = earlier?.status
  const refuse = () => update(() => {
    submissions.delete(own)
    if (wasKnown)
      submissions.add(Object.assign(earlier!, { status: oldStatus }))
  })
  function noteAdded() {
    if (isNew)
      own.addedAt = Date.now()
  }
  update(() => {
    forgetOld()
    if (earlier && status)
      earlier.status = status
    else if (earlier)
      submissions.delete(earlier)
    submissions.add(Object.assign(own, { isUnderWay: true, answeredAt: undefined, reply: undefined }))
    noteAdded()
  })
  try {
    const reply = await call()
    update(() => {
      noteAdded()
      own.reply = reply
      // Keep an earlier time: during the call, a search may have found the record, and the user may have been told.
      own.answeredAt ??= Date.now()
    })
    onRefusal(reply, refuse)
    return reply
  }
  catch (failure) {
    if (!mayHaveArrived(failure))
      refuse()
    throw failure
  }
  finally {
    update(() => own.isUnderWay = false)
  }
}

/**
 * Returns a filter for `find`: it keeps the rows that were created after `since` and have the same values as
 * `sent`. Ignores fields that are empty in `sent`, and spaces around texts, because the services may not store them
 * as they were sent. `createDate.seconds` contains milliseconds, like `since`. Leave out `since` if the rows have
 * no `createDate`.
 */
export function holdsSent<Sent extends object>(sent: Sent, since = 0) {
  // As JSON, messages in `sent` are plain records like those in the rows.
  const fields = Object.entries(JSON.parse(JSON.stringify(sent))) as [keyof Sent, unknown][]
  return (row: { [name in keyof Sent]?: unknown } & { createDate?: { seconds: number } }) =>
    (row.createDate?.seconds ?? 0) >= since && fields.every(([name, value]) => isStoredAs(row[name], value))
}

/** Removes spaces around a text, and zeros at the end of an amount: the services may return "57000.00" as "57000". */
const comparable = (value: unknown) => `${value}`.trim().replace(/^(-?\d+)(?:\.0*|(\.\d*[1-9])0+)$/, '$1$2')

/** Whether `stored` is what the service makes of `sent`. */
function isStoredAs(stored: unknown, sent: unknown): boolean {
  if (!sent)
    return true
  // An id or an amount. The form may hold only its text.
  if (isRecord(stored) && Object.keys(stored).join() === 'value')
    return isStoredAs(stored.value, isRecord(sent) ? sent.value : sent)
  if (Array.isArray(sent)) {
    return Array.isArray(stored)
      ? sent.length === stored.length && sent.every((part, index) => isStoredAs(stored[index], part))
      : !sent.length
  }
  if (isRecord(sent))
    return Object.entries(sent).every(([name, part]) => isStoredAs(isRecord(stored) ? stored[name] : undefined, part))
  return comparable(stored) === comparable(sent)
}
