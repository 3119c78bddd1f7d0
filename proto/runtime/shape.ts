import type { MessageBase, Values } from './message'
import { addAccessors } from './accessors'

/** The internal type of a message's class. The public type is `MessageType`. */
export interface InnerType {
  new(values?: Values): MessageBase
  shape: Shape
}

export interface Field {
  /** The position of the field's value in the message's list of values. */
  index: number
  number: number
  name: string
  /** The field's key in the result of `toObject()`: the name, followed by "List" for a list and "Map" for a map. */
  key: string
  form: 'single' | 'list' | 'map'
  /** Enum fields have the kind 'int32'. Maps have the kind 'message', because their values are always messages. */
  kind: 'string' | 'int32' | 'int64' | 'bool' | 'double' | 'bytes' | 'message'
  /** The class of the nested message. Only for the kind 'message'. */
  type: InnerType
  /** Only for maps: each entry is encoded as a message with the fields `key` and `value`. */
  entry: Shape
}

/** Describes the fields of a message, for the functions that encode, decode and convert messages. */
export interface Shape {
  fields: Field[]
  byNumber: (Field | undefined)[]
  /** The values of an empty message. */
  defaults: Values
}

/** Returns the classes of nested messages by name, such as `{ UUIDValue, Entry }`. */
export type Types = () => Record<string, unknown>

const defaults: Partial<Record<Field['kind'], unknown>> = {
  string: '',
  int32: 0,
  int64: 0,
  bool: false,
  double: 0,
  bytes: new Uint8Array(0),
}

/**
 * Parses the string that describes a message, such as "curPage int32, name", and adds the accessors of the fields
 * to the prototype.
 */
export function createShape(prototype: object, line: string, types?: Types): Shape {
  const shape: Shape = { fields: [], byNumber: [], defaults: [] }
  const classes = types?.() as Record<string, InnerType> | undefined
  let number = 0
  for (const part of line ? line.split(', ') : []) {
    const match = /^(\w+)(?: (?:\{(\w+)\})?([a-z]\w*)(\[\])?)?(?: (\d+))?$/i.exec(part)!
    const [, name, mapKey, typeName = 'string', list, ownNumber] = match
    number = Number(ownNumber ?? number + 1)
    const type = classes?.[typeName] as InnerType
    const kind = type ? 'message' : typeName as Field['kind']
    const form = mapKey ? 'map' : list ? 'list' : 'single'
    const field: Field = {
      index: shape.fields.length,
      number,
      name: name!,
      key: name + { single: '', list: 'List', map: 'Map' }[form],
      form,
      kind,
      type,
      entry: mapKey ? createShape({}, `key ${mapKey}, value ${typeName}`, types) : undefined as never,
    }
    shape.fields.push(field)
    shape.byNumber[number] = field
    shape.defaults.push(form === 'single' ? defaults[kind] : undefined)
    addAccessors(prototype, field)
  }
  return shape
}
