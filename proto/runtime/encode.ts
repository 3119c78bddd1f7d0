/*
 * Writes a message's list of values as protobuf bytes, walking the shape's fields and calling
 * `writeMessage` again for nested messages and map entries. Whatever needs a length prefix is
 * written between `fork` and `join`, which must stay paired, with the tag before the `fork`.
 */
import type { MessageBase, Values } from './message'
import type { Field, Shape } from './shape'
import { BinaryWriter, WireType } from '@bufbuild/protobuf/wire'

export const wireTypes: Record<Field['kind'], WireType> = {
  string: WireType.LengthDelimited,
  int32: WireType.Varint,
  int64: WireType.Varint,
  bool: WireType.Varint,
  double: WireType.Bit64,
  bytes: WireType.LengthDelimited,
  message: WireType.LengthDelimited,
}

/** Encodes a message: its fields in the order of the schema, without those that have their default value. */
export function encode(shape: Shape, values: Values): Uint8Array {
  const writer = new BinaryWriter()
  writeMessage(writer, shape, values)
  return writer.finish()
}

function writeMessage(writer: BinaryWriter, shape: Shape, values: Values) {
  for (const field of shape.fields) {
    const value = values[field.index]
    // Skips undefined, empty text, 0 and false. An empty nested message is still written, with
    // length 0, because its list of values is truthy; so it remains set after decoding.
    if (!value)
      continue
    if (field.form === 'list')
      writeList(writer, field, value as unknown[])
    else if (field.form === 'map')
      writeMap(writer, field, value as Map<unknown, MessageBase>)
    else if (field.kind !== 'bytes' || (value as Uint8Array).length)
      writeValue(writer.tag(field.number, wireTypes[field.kind]), field, value)
  }
}

function writeValue(writer: BinaryWriter, { kind, type }: Field, value: unknown) {
  if (kind === 'message') {
    writer.fork()
    writeMessage(writer, type.shape, value as Values)
    writer.join()
  }
  else {
    writer[kind](value as never)
  }
}

function writeList(writer: BinaryWriter, field: Field, list: unknown[]) {
  // Numbers and booleans share one tag and length: [1, 0] in field 9 becomes `4A 02 01 00`.
  // Elements equal to the default must be written, or the list would get shorter.
  const isPacked = wireTypes[field.kind] !== WireType.LengthDelimited
  if (isPacked && list.length)
    writer.tag(field.number, WireType.LengthDelimited).fork()
  for (const item of list)
    writeValue(isPacked ? writer : writer.tag(field.number, WireType.LengthDelimited), field, item)
  if (isPacked && list.length)
    writer.join()
}

function writeMap(writer: BinaryWriter, { number, entry }: Field, map: Map<unknown, MessageBase>) {
  // The order `[key, values]` has to match the field positions in the `entry` shape.
  for (const [key, { values }] of map) {
    writer.tag(number, WireType.LengthDelimited).fork()
    writeMessage(writer, entry, [key, values])
    writer.join()
  }
}
