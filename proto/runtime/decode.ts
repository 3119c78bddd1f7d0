/*
 * Reads protobuf bytes into the list of values that backs a message, with one reader that moves
 * through nested messages, map entries and packed lists. Each of these reads up to its own `end`,
 * and `checkEnd` then confirms that it stopped exactly there.
 */
import type { MessageBase, Values } from './message'
import type { Field, Shape } from './shape'
import { BinaryReader, WireType } from '@bufbuild/protobuf/wire'
import { wireTypes } from './encode'

/**
 * Decodes the field values of a message. If a field for a single value occurs twice, the last value counts. This is
 * also true of nested messages: they are not merged.
 * Unknown fields are ignored.
 */
export function decode(shape: Shape, bytes: Uint8Array): Values {
  try {
    return readMessage(new BinaryReader(bytes), shape, bytes.length)
  }
  catch (cause) {
    throw new Error(`The message is damaged: ${(cause as Error).message}`, { cause })
  }
}

function readMessage(reader: BinaryReader, shape: Shape, end: number): Values {
  // The copy keeps decoded values out of the defaults that all messages of this shape share.
  const values = shape.defaults.slice()
  while (reader.pos < end) {
    const [number, wireType] = reader.tag()
    // Moving to `end` ignores the rest: `10 07 0C 10 08` gives count 7, not 8.
    if (wireType === WireType.EndGroup) {
      reader.pos = end
      break
    }
    const field = shape.byNumber[number]
    if (field && wireType === wireTypes[field.kind])
      setValue(values, field, readValue(reader, field))
    else if (field?.form === 'list' && wireType === WireType.LengthDelimited)
      readPacked(reader, field, values)
    else
      reader.skip(wireType, number)
  }
  checkEnd(reader, end)
  return values
}

function checkEnd(reader: BinaryReader, end: number) {
  if (reader.pos !== end || end > reader.len)
    throw new RangeError('a value ends beyond its place')
}

/**
 * The length must be read before `reader.pos`, because reading it moves `pos` to the start of the
 * content.
 */
function readValue(reader: BinaryReader, { kind, type, entry }: Field): unknown {
  if (kind === 'message')
    return readMessage(reader, entry ?? type.shape, reader.uint32() + reader.pos)
  return kind === 'int64' ? Number(reader.int64()) : reader[kind]()
}

function readPacked(reader: BinaryReader, field: Field, values: Values) {
  const end = reader.uint32() + reader.pos
  while (reader.pos < end)
    setValue(values, field, readValue(reader, field))
  checkEnd(reader, end)
}

function setValue(values: Values, { index, form, type: Type }: Field, value: unknown) {
  if (form === 'single') {
    values[index] = value
  }
  else if (form === 'list') {
    ((values[index] ??= []) as unknown[]).push(value)
  }
  else {
    // If the entry has no value, `item` is undefined and `new Type` uses the defaults. A repeated
    // key replaces the earlier item.
    const [key, item] = value as [unknown, Values | undefined]
    ;((values[index] ??= new Map()) as Map<unknown, MessageBase>).set(key, new Type(item))
  }
}
