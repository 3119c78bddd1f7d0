import { messageOf } from '../messages/feedback'

/*
 * Finds out whether a write has succeeded.
 *
 * A reply can be a refusal although the call succeeded: `accepted` checks its `code` and, by the function `ok`, its
 * other fields. And a call can fail although the service has stored everything, because the reply was lost. Then
 * `mayHaveArrived(error)` is true, and the app finds out by itself what has happened:
 * - `resendIfLost(call)` sends a change or deletion again, which does no harm.
 * - `findIfLost(call, find)` searches for the result of the call, because sending it again could do it twice.
 * - `createOnce` (./create-once.ts) does the same for new records, also when the user tries again later.
 *
 * A write is only sent or resent within ten seconds of the user's last tap, so that it cannot overwrite newer changes.
 */

type Fields = Record<string, unknown>

const NOT_FOUND = 5

/** The fields in which the services explain a refusal. */
const textFields = ['message', 'msg', 'addMessage', 'confirmMessage', 'updateMessage', 'resetmessage']

/** For the reply to each retry: the error of the first try. */
const firstErrors = new WeakMap<object, unknown>()
const refusalHandlers = new WeakMap<object, () => void>()

/** Calls `act` if `accepted` finds that the reply is a refusal. */
export function onRefusal(reply: unknown, act: () => void) {
  if (reply instanceof Object)
    refusalHandlers.set(reply, act)
}

/**
 * Whether the `code` of a reply is an error: a number other than 0 and 200, or a word such as "FAIL" or "error". Any
 * other text is a success, because some services reply with "SUCCESS" or with the id of the new record.
 */
function isErrorCode(code: string) {
  return /^-?\d+$/.test(code) ? ![0, 200].includes(Number(code)) : /^(?:fail|err)/i.test(code)
}

export const hasErrorCode = (reply: unknown) => isErrorCode(String(fieldsOf(reply).code))

/**
 * Returns the reply of a write. If the `code` is an error, or `ok` returns false, throws the message of the reply
 * instead. If the reply has none, `ok` can return the message in place of false.
 */
export function accepted<Reply>(reply: Reply, ok?: (reply: Reply) => boolean | string): Reply {
  const verdict = !hasErrorCode(reply) && (!ok || ok(reply))
  if (verdict === true)
    return reply
  const fields = fieldsOf(reply)
  refusalHandlers.get(reply as object)?.()
  // A retry may be refused because the first try was stored. So throw the error of the first try: `useWrite` then tells
  // the user that the action may have succeeded.
  throw firstErrors.get(reply as object)
    ?? new Error(textFields.map(name => fields[name]).find(text => typeof text === 'string') || verdict || '')
}

/**
 * Pass it as `ok` to `useWrite` if the service replies "200" after every success: any other reply is then a failure,
 * even an empty one.
 */
export const isDone = (reply: { getCode: () => string }) => reply.getCode() === '200'

/**
 * The error's message if a retry cannot help: the record is gone, the user lacks the permission, or something else has
 * to be done first. Otherwise undefined. `gone` is the message for a record that is gone, if the service has sent none.
 */
export function refusalOf(error: unknown, gone = '') {
  const [denied, unprepared] = [7, 9]
  const { code } = (error ?? {}) as { code?: number }
  if (code === NOT_FOUND || code === denied || code === unprepared)
    return messageOf(error, code === NOT_FOUND ? gone : '') || undefined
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

/** Call it when the user has tapped a button or answered a question about the write: `writeTimeout` starts then. */
export const setLastTap = (time: number) => void (tappedAt = time)

export const lastTapTime = () => tappedAt

export const timeLeft = () => tappedAt + writeTimeout - Date.now()

/**
 * Returns a function that tells whether it is too late to send the write. Call `startDeadline` before any slow step,
 * because a later tap would move the deadline.
 */
export function startDeadline() {
  const end = tappedAt + writeTimeout
  return () => Date.now() > end
}

/**
 * In ms: the pauses before the first and the second search. The service may still be storing the record, and the reply
 * to the first search may be lost too.
 */
const pausesBeforeSearch = [1000, 4000]
const searchTimeout = 10_000
const wait = (time: number) => new Promise<undefined>(resolve => setTimeout(resolve, time))

/** Returns the result of a search; undefined if it fails or takes too long. The record may exist nevertheless. */
export function tryFind<Found>(find: () => Promise<Found>, timeout = searchTimeout) {
  return Promise.race([find().catch(() => undefined), wait(timeout)])
}

/**
 * For a write that must not be sent twice. If its reply is lost, `find` checks whether the write was done: if so, it
 * returns a reply in place of the lost one, otherwise undefined. Example:
 * `findIfLost(decide(…), async () => await isDecided() ? StatusResponse.from({ code: '200' }) : undefined)`.
 */
export async function findIfLost<Reply>(
  call: Promise<Reply>,
  find: (lost: unknown) => Promise<Reply | undefined>,
): Promise<Reply> {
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

/** If the reply to `call` is lost, calls `send` to try again, but only within `writeTimeout` of the user's last tap. */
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

/**
 * Sends a change or deletion again if its reply is lost. For a deletion, pass `deleted`: it is returned as the reply if
 * the record no longer exists.
 */
export function resendIfLost<Reply>(call: Promise<Reply>, deleted?: Reply): Promise<Reply> {
  function orDeleted(failure: { code?: number }) {
    if (deleted && failure.code === NOT_FOUND)
      return deleted
    throw failure
  }
  return retryIfLost(call.catch(orDeleted), ({ again }) => (again!() as Promise<Reply>).catch(orDeleted))
}

/** The fields of a protobuf message, or of a plain JSON reply. */
function fieldsOf(reply: unknown): Fields {
  const record = reply as (Fields & { toObject?: () => Fields }) | null | undefined
  return record?.toObject?.() ?? record ?? {}
}

/** Returns the record in a reply. Some services reply with an empty record if there is none: then returns undefined. */
export function unlessEmpty<Record>(reply: { toObject: () => Record, serializeBinary: () => Uint8Array }) {
  return reply.serializeBinary().length ? reply.toObject() : undefined
}

/** What a page shows if its record does not exist. Pass it as `empty` to `<Loaded>`. */
export const goneText = '该信息不存在或已删除'
