import type { Message, MessageBase, MessageType } from './message'
import type { Field, InnerType } from './shape'
import { valueOf } from './accessors'

/** A plain record of which any part may be missing, also further in. */
export type Partly<T> = T extends (infer Item)[]
  ? Partly<Item>[]
  : T extends object ? { [Key in keyof T]?: Partly<T[Key]> } : T

/** Builds a message from its plain record; what the record lacks stays unset. */
export function fromObject<T extends Message>(type: MessageType<T>, record: Partly<ReturnType<T['toObject']>>): T {
  return build(type as unknown as InnerType, record) as unknown as T
}

function build(Type: InnerType, record: Record<string, any>): MessageBase {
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
