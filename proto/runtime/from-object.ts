import type { Message, MessageBase, MessageType, NumberLike } from './message'
import type { Field, InnerType } from './shape'
import { valueOf } from './accessors'

/** Makes all fields of a plain object optional, also those of nested objects. */
export type Partly<T> = T extends (infer Item)[]
  ? Partly<Item>[]
  : T extends object ? { [Key in keyof T]?: Partly<T[Key]> } : T

/**
 * What the `from` method of a message accepts: a plain object with some or all of the message's fields. A number
 * can also be given as text, and a nested message as an object, as a message or, if its only field is `value`, as
 * that value alone.
 */
export type Given<Plain> = { [Key in keyof Plain]?: GivenValue<NonNullable<Plain[Key]>> | null }

/**
 * Allows no other keys than those of `Plain`, unless they are undefined. `Given` alone does not find other keys in a
 * spread object: `{ ...form }`.
 */
export type NoOther<Key extends string, Plain> = {
  [Name in Key]?: Name & keyof Plain extends never ? undefined : unknown
}

type GivenValue<T> = T extends number ? NumberLike
  : T extends [infer Key, infer Item] ? readonly [Key, GivenValue<Item>]
    : T extends (infer Item)[] ? readonly GivenValue<Item>[]
      : T extends object ? Given<T> | Message<T> | BareValue<T> : T

/** For messages with the single field `value`, such as ids and decimals, the value itself is enough. */
type BareValue<T> = keyof T extends 'value' ? T extends { value: infer Value } ? Value : never : never

/** Creates a message from a plain object. Missing fields remain unset. */
export function fromObject<T extends Message>(type: MessageType<T>, record: Partly<ReturnType<T['toObject']>>): T {
  return build(type as unknown as InnerType, record) as unknown as T
}

export function build(Type: InnerType, given: any): MessageBase {
  const record = typeof given === 'object' ? given.toObject?.() ?? given : { value: given }
  const message = new Type()
  for (const field of Type.shape.fields) {
    const value = record[field.key]
    if (value == null)
      continue
    message.values[field.index] = field.form === 'list'
      ? Array.from(value, item => read(field, item))
      : field.form === 'map'
        ? new Map(Array.from(value as [unknown, object][], ([key, item]) => [key, build(field.type, item)]))
        : read(field, value)
  }
  return message
}

function read(field: Field, value: any): unknown {
  return valueOf(field, field.kind === 'message' ? build(field.type, value) : value)
}
