/*
 * Builds the plain object behind `toObject` and `toJSON`, calling itself for nested messages.
 * Lists and maps always get a key, even when unset, and bytes become base64 text.
 */
import type { MessageBase, Values } from './message'
import type { Field, Shape } from './shape'
import { bytesToBase64 } from './base64'

/** Converts the field values to a plain object. Nested messages that are not set have no key. */
export function toRecord(shape: Shape, values: Values): Record<string, unknown> {
  const record: Record<string, unknown> = {}
  for (const field of shape.fields) {
    const value = values[field.index]
    if (field.form === 'list') {
      record[field.key] = ((value ?? []) as unknown[]).map(item => plainValue(field, item))
    }
    else if (field.form === 'map') {
      // Map items are message objects, whereas list items and single nested messages are bare
      // lists of values, hence `toObject` here and `toRecord` in `plainValue`.
      const entries = (value ?? []) as Map<unknown, MessageBase>
      record[field.key] = Array.from(entries, ([key, item]) => [key, item.toObject()])
    }
    else if (value !== undefined) {
      record[field.key] = plainValue(field, value)
    }
  }
  return record
}

function plainValue({ kind, type }: Field, value: unknown): unknown {
  if (kind === 'message')
    return toRecord(type.shape, value as Values)
  return kind === 'bytes' ? bytesToBase64(value as Uint8Array) : value
}
