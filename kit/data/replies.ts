import { messageOf } from '../messages/feedback'

type Fields = Record<string, unknown>

/** The names under which the services say why. */
const textFields = ['message', 'msg', 'addMessage', 'confirmMessage', 'updateMessage', 'resetmessage']

/** Of what was sent again: the failure of the first try, which may have been done. */
const firstTries = new WeakMap<object, unknown>()
const refusals = new WeakMap<object, () => void>()

/** For what has to be known before the write itself has looked at its reply. */
export function onRefusal(reply: unknown, act: () => void) {
  if (reply instanceof Object)
    refusals.set(reply, act)
}

/** The reply of a write, unless its `code` refuses or it fails the test: then its message is thrown. */
export function accepted<Reply>(reply: Reply, ok?: (reply: Reply) => boolean): Reply {
  const fields = fieldsOf(reply)
  const isRefusal = /^-?\d+$/.test(String(fields.code)) && ![0, 200].includes(Number(fields.code))
  if (!isRefusal && (!ok || ok(reply)))
    return reply
  refusals.get(reply as object)?.()
  throw firstTries.get(reply as object) ?? new Error(textFields.map(name => fields[name]).find(text => typeof text === 'string'))
}

/** For `ok` of a write to a service that says "200" of all it has done: an empty reply is no success. */
export const isDone = (reply: { getCode: () => string }) => reply.getCode() === '200'

/** Why asking again cannot help: the record is gone, or not for this user, or something has to be done first. Undefined for a failure that may do better next time. */
export function refusalOf(error: unknown) {
  const [notFound, denied, unprepared] = [5, 7, 9]
  return [notFound, denied, unprepared].includes((error as { code?: number } | undefined)?.code ?? 0) ? messageOf(error) : undefined
}

interface Failure {
  /** The call has ended without an answer: what it asked for may have been done. */
  mayHaveArrived?: boolean
  /** Sends the same once more. */
  resendIfLost?: () => Promise<unknown>
}

export const mayHaveArrived = (failure: unknown) => !!(failure as Failure | undefined)?.mayHaveArrived

/** In ms: so long after his tap, or his answer to a question, a write may go out by itself, and nobody else writes. */
export const writeTimeout = 10_000
let lastWord = 0

/** The user has just said that he wants this. */
export const setLastTap = (time: number) => void (lastWord = time)

export const lastTap = () => lastWord

/** In ms: until a write may no longer go out by itself. */
export const timeLeft = () => lastWord + writeTimeout - Date.now()

/** `const isLate = startDeadline()` before a wait: what would go out after it is by then for the user to say. */
export function startDeadline() {
  const end = lastWord + writeTimeout
  return () => Date.now() > end
}

/** In ms: on a weak line the first look may be lost as well, and a service may still be at work. */
const pauses = [1000, 4000]
/** In ms: a look that takes longer is lost. */
const searchTimeout = 10_000
const wait = (time: number) => new Promise<undefined>(resolve => setTimeout(resolve, time))

/** What a look has found. One that fails or is refused tells nothing. */
export function tryFind<Found>(find: () => Promise<Found>, longest = searchTimeout) {
  return Promise.race([find().catch(() => undefined), wait(longest)])
}

/**
 * The reply of a write. When that is lost, `find` looks whether the write was done, and answers in its place; only that proves
 * anything. For what acts on a row: `findIfLost(decide(…), async () => await isDecided() ? StatusResponse.from({ code: '200' }) : undefined)`.
 */
export async function findIfLost<Reply>(call: Promise<Reply>, find: (lost: unknown) => Promise<Reply | undefined>): Promise<Reply> {
  try {
    return await call
  }
  catch (failure) {
    if (!mayHaveArrived(failure))
      throw failure
    for (const pause of pauses) {
      await wait(pause)
      const reply = await tryFind(() => find(failure))
      if (reply !== undefined)
        return reply
    }
    throw failure
  }
}

/** The same for a write that does no harm twice: `send` sends it again, as long as it has its turn. */
export function retryIfLost<Reply>(call: Promise<Reply>, send: (lost: Failure) => Promise<Reply>) {
  const isLate = startDeadline()
  return findIfLost(call, async (lost) => {
    if (isLate())
      return undefined
    const reply = await send(lost as Failure)
    if (reply instanceof Object)
      firstTries.set(reply, lost)
    return reply
  })
}

const NOT_FOUND = 5

/**
 * For a change of a stored record, which does no harm twice: while its reply is lost it is sent again. So is a deletion, where `gone`
 * stands for the reply when there is nothing left to delete.
 */
export function resendIfLost<Reply>(call: Promise<Reply>, goneText?: Reply): Promise<Reply> {
  function orGone(failure: { code?: number }) {
    if (goneText && failure.code === NOT_FOUND)
      return goneText
    throw failure
  }
  return retryIfLost(call.catch(orGone), ({ resendIfLost }) => (resendIfLost!() as Promise<Reply>).catch(orGone))
}

/** Of a message, or of the JSON of a plain request. */
function fieldsOf(reply: unknown): Fields {
  const record = reply as (Fields & { toObject?: () => Fields }) | null | undefined
  return record?.toObject?.() ?? record ?? {}
}

/** The record of a look-up by id; nothing when the service answers an empty one, as some do for a record that is gone. */
export function unlessEmpty<Record>(reply: { toObject: () => Record, serializeBinary: () => Uint8Array }) {
  return reply.serializeBinary().length ? reply.toObject() : undefined
}

/** For `empty` of a page that shows such a record. */
export const goneText = '该信息不存在或已删除'
