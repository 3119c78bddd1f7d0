import { messageOf } from '../messages/feedback'

/*
 * What the reply to a write means, and what to do when there is none.
 *
 * A reply can refuse although its call succeeded: by its `code`, or by a field of its own. And a call can fail although the
 * service has stored everything: the reply was lost. Then `mayHaveArrived(error)` is true, and the app finds out by itself:
 * - `resendIfLost(call)` sends a change or deletion once more, which does no harm.
 * - `findIfLost(call, find)` searches for what the call has done, because sending it again would do it twice.
 * - `createOnce` (in its own file) does so for new records, also when the user tries again later.
 *
 * A write is only sent or resent within ten seconds of the user's last tap, so that it cannot overwrite anything newer.
 */

type Fields = Record<string, unknown>

/** The fields in which the services explain a refusal. */
const textFields = ['message', 'msg', 'addMessage', 'confirmMessage', 'updateMessage', 'resetmessage']

/** The reply to a retry, with the error of the first try. */
const firstErrors = new WeakMap<object, unknown>()
const refusalHandlers = new WeakMap<object, () => void>()

/** Calls `act` if `accepted` finds that the reply is a refusal. */
export function onRefusal(reply: unknown, act: () => void) {
  if (reply instanceof Object)
    refusalHandlers.set(reply, act)
}

/** Returns the reply of a write, or throws its message if its `code` is an error or it does not pass the test `ok`. */
export function accepted<Reply>(reply: Reply, ok?: (reply: Reply) => boolean): Reply {
  const fields = fieldsOf(reply)
  const isRefusal = /^-?\d+$/.test(String(fields.code)) && ![0, 200].includes(Number(fields.code))
  if (!isRefusal && (!ok || ok(reply)))
    return reply
  refusalHandlers.get(reply as object)?.()
  // A retry may be refused because the first try was stored: its error says that this is possible.
  throw firstErrors.get(reply as object) ?? new Error(textFields.map(name => fields[name]).find(text => typeof text === 'string'))
}

/** For `ok` of a write to a service that replies "200" to everything it has done: an empty reply is no success. */
export const isDone = (reply: { getCode: () => string }) => reply.getCode() === '200'

/** The message of an error that a retry cannot mend: the record is gone, the user may not see it, or something has to be done first. */
export function refusalOf(error: unknown) {
  const [notFound, denied, unprepared] = [5, 7, 9]
  return [notFound, denied, unprepared].includes((error as { code?: number } | undefined)?.code ?? 0) ? messageOf(error) : undefined
}

interface Failure {
  /** The call has ended without a reply: the service may have done what was asked. */
  mayHaveArrived?: boolean
  /** Sends the same request once more. */
  again?: () => Promise<unknown>
}

export const mayHaveArrived = (failure: unknown) => !!(failure as Failure | undefined)?.mayHaveArrived

/** In ms: how long after the user's last tap a write may be sent, and how long it keeps other writes waiting. */
export const writeTimeout = 10_000
let tappedAt = 0

/** The user has just tapped a button, or answered a question about the write. */
export const setLastTap = (time: number) => void (tappedAt = time)

export const lastTap = () => tappedAt

/** In ms: how much of `writeTimeout` is left. */
export const timeLeft = () => tappedAt + writeTimeout - Date.now()

/** `const isLate = startDeadline()` before something slow: afterwards `isLate()` tells whether it is too late to send the write. */
export function startDeadline() {
  const end = tappedAt + writeTimeout
  return () => Date.now() > end
}

/** In ms: the service may still be at work, and the first search may be lost as well. */
const pausesBeforeSearch = [1000, 4000]
const searchTimeout = 10_000
const wait = (time: number) => new Promise<undefined>(resolve => setTimeout(resolve, time))

/** The result of a search; undefined if it fails or takes too long, which proves nothing. */
export function tryFind<Found>(find: () => Promise<Found>, timeout = searchTimeout) {
  return Promise.race([find().catch(() => undefined), wait(timeout)])
}

/**
 * For a write that acts on a row: if its reply is lost, `find` checks whether it was done and returns a reply in its place, or
 * undefined: `findIfLost(decide(…), async () => await isDecided() ? StatusResponse.from({ code: '200' }) : undefined)`.
 */
export async function findIfLost<Reply>(call: Promise<Reply>, find: (lost: unknown) => Promise<Reply | undefined>): Promise<Reply> {
  try {
    return await call
  }
  catch (failure) {
    if (!mayHaveArrived(failure))
      throw failure
    for (const pause of pausesBeforeSearch) {
      await wait(pause)
      const reply = await tryFind(() => find(failure))
      if (reply !== undefined)
        return reply
    }
    throw failure
  }
}

/** Calls `send` if the reply is lost, unless it is too late by then. */
export function retryIfLost<Reply>(call: Promise<Reply>, send: (lost: Failure) => Promise<Reply>) {
  const isLate = startDeadline()
  return findIfLost(call, async (lost) => {
    if (isLate())
      return undefined
    const reply = await send(lost as Failure)
    if (reply instanceof Object)
      firstErrors.set(reply, lost)
    return reply
  })
}

const NOT_FOUND = 5

/** For a change of a stored record. For a deletion, `deleted` is the reply if a retry finds nothing left to delete. */
export function resendIfLost<Reply>(call: Promise<Reply>, deleted?: Reply): Promise<Reply> {
  function orDeleted(failure: { code?: number }) {
    if (deleted && failure.code === NOT_FOUND)
      return deleted
    throw failure
  }
  return retryIfLost(call.catch(orDeleted), ({ again }) => (again!() as Promise<Reply>).catch(orDeleted))
}

/** The fields of a message, or of a plain JSON reply. */
function fieldsOf(reply: unknown): Fields {
  const record = reply as (Fields & { toObject?: () => Fields }) | null | undefined
  return record?.toObject?.() ?? record ?? {}
}

/** The record that a search by id returns. Some services return an empty one if it does not exist: then undefined. */
export function unlessEmpty<Record>(reply: { toObject: () => Record, serializeBinary: () => Uint8Array }) {
  return reply.serializeBinary().length ? reply.toObject() : undefined
}

/** For the `empty` text of a page that shows a record by its id. */
export const goneText = '该信息不存在或已删除'
