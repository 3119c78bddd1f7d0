import type { Message, MessageType } from '@proto/runtime'
import { createHash } from 'node:crypto'
import process from 'node:process'
import { setTimeout as wait } from 'node:timers/promises'
import { BigDecimalValue } from '@proto/types'
import { randomFrom } from './random'

/*
 * With `ROUGH=1`, the platform answers as untidily as other services may, so that the app and its tests don't rely on
 * what nobody has promised:
 * - rows are in another order, unless the handler sorts them, and only the first page of a list names the
 *   `recordCount` (./table.ts);
 * - replies leave out empty fields, write "12" as "12.0", and report a success as "SUCCEED" or without words;
 * - a failure without words of its own has those of a framework;
 * - replies take up to 400 ms, so that a later one can arrive first.
 *
 * What happens to a call depends only on its request, so that a failure can be repeated.
 */
export const isRough = !!process.env.ROUGH

interface Field { key: string, kind: string, form: 'single' | 'list' | 'map', type: MessageType<any> }

const fieldsOf = (Type: MessageType<any>) => (Type as unknown as { shape: { fields: Field[] } }).shape.fields

function isEmpty(value: unknown): boolean {
  return !value
    || (Array.isArray(value) ? !value.length : typeof value === 'object' && Object.values(value).every(isEmpty))
}

/** Returns the plain record of a message without its empty fields, and with decimals like "12.0". */
function untidy(Type: MessageType<any>, record: Record<string, any>): Record<string, unknown> {
  if (Type === BigDecimalValue)
    return { value: record.value.replace(/^(-?\d+)(?:\.00)?$/, '$1.0') }
  const entries = fieldsOf(Type).filter(({ key }) => !isEmpty(record[key])).map(({ key, kind, form, type }) => {
    const value = record[key]
    if (kind !== 'message' || form === 'map')
      return [key, value]
    return [key, form === 'list' ? value.map((item: object) => untidy(type, item)) : untidy(type, value)]
  })
  return Object.fromEntries(entries)
}

/** The reply as another service may send it, after up to 400 ms. */
export async function roughReply(
  Type: MessageType<any>,
  reply: Message,
  path: string,
  request: Uint8Array,
): Promise<Message> {
  const { pick, between } = randomFrom(createHash('sha256').update(path).update(request).digest().readInt32BE())
  const record = untidy(Type, reply.toObject())
  if (record.code === '200' && record.message)
    record.message = pick(['SUCCEED', ''])
  await wait(between(0, 400))
  return Type.from(record)
}

/** The message of a failure that has none. */
export const frameworkText = isRough ? 'io.grpc.StatusRuntimeException: request failed' : ''
