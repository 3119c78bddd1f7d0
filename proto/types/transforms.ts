import { BigDecimalValue } from './decimal'
import { StringValue, UUIDValue } from './text'
import { Timestamp } from './timestamp'

/** The field values of a message in their order, from which another one can be built. */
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

/** The record's values in the order of its keys, each converted by the type name at its position. */
export function transforms(record: object, typeNames: string[]): unknown[] {
  return Object.values(record).map((value, i) =>
    value && typeNames[i] in conversions ? conversions[typeNames[i]](value) : value)
}
