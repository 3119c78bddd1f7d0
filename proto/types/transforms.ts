import { BigDecimalValue } from './decimal'
import { StringValue, UUIDValue } from './text'
import { Timestamp } from './timestamp'

/** Returns the field values of a message, in the order of the schema. */
const listOf = (message: object) => (message as { values: unknown[] }).values

const conversions: Record<string, (value: any) => unknown> = {
  'BigDecimalValue': value => listOf(BigDecimalValue.of(value)),
  'StringValue': value => listOf(StringValue.of(value)),
  'UUIDValue': value => listOf(UUIDValue.of(value)),
  'Timestamp': value => listOf(Timestamp.of(value)),
  'Wanyuan': value => listOf(BigDecimalValue.ofWan(value)),
  'IntValue': value => Number.parseInt(value, 10),
  'String': String,
  'Bool': String,
  '': () => undefined,
}

/** Converts the values of an object in the order of its keys, each to the type at the same position in `typeNames`. */
export function transforms(record: object, typeNames: string[]): unknown[] {
  return Object.values(record).map((value, i) =>
    value && typeNames[i]! in conversions ? conversions[typeNames[i]!]!(value) : value)
}
