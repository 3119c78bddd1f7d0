import { messageOf } from './feedback'

type Fields = Record<string, unknown>

/** The names under which the services say why. */
const textFields = ['message', 'msg', 'addMessage', 'confirmMessage', 'updateMessage', 'resetmessage']

/** The reply of a write, unless its `code` refuses or it fails the test: then its message is thrown. */
export function accepted<Reply>(reply: Reply, ok?: (reply: Reply) => boolean): Reply {
  const fields = fieldsOf(reply)
  const isRefused = /^-?\d+$/.test(String(fields.code)) && ![0, 200].includes(Number(fields.code))
  if (isRefused || (ok && !ok(reply)))
    throw new Error(textFields.map(name => fields[name]).find(text => typeof text === 'string'))
  return reply
}

/** For `ok` of a write to a service that says "200" of all it has done: an empty reply is no success. */
export const isDone = (reply: { getCode: () => string }) => reply.getCode() === '200'

/** Why asking again cannot help: the record is gone, or not for this user, or something has to be done first. Undefined for a failure that may do better next time. */
export function refusalOf(error: unknown) {
  const [notFound, denied, unprepared] = [5, 7, 9]
  return [notFound, denied, unprepared].includes((error as { code?: number } | undefined)?.code ?? 0) ? messageOf(error) : undefined
}

/** Notes that the reply of a write was lost. It may have been stored all the same: before a form sends it again, it finds out. */
export function ifLost<Reply>(reply: Promise<Reply>, note: () => unknown): Promise<Reply> {
  return reply.catch((failure) => {
    if (failure.mayHaveArrived)
      note()
    throw failure
  })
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
export const gone = '该信息不存在或已删除'
