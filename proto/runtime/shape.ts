import type { MessageBase, Values } from './message'
import { addAccessors } from './accessors'

/** The class of a nested message, as the codec uses it. */
export interface InnerType {
  new(values?: Values): MessageBase
  shape: Shape
}

export interface Field {
  /** The position in the list of values. */
  index: number
  number: number
  name: string
  /** The key in the plain object: the name, followed by "List" for a list and "Map" for a map. */
  key: string
  form: 'single' | 'list' | 'map'
  /** Enums are stored as int32. The values of maps are always messages. */
  kind: 'string' | 'int32' | 'int64' | 'bool' | 'double' | 'bytes' | 'message'
  /** The message's class. Only for the kind 'message'. */
  type: InnerType
  /** Only for maps: each entry is encoded as a message with the fields `key` and `value`. */
  entry: Shape
}

/** The description of a message that the codec works with. */
export interface Shape {
  fields: Field[]
  byNumber: (Field | undefined)[]
  /** The values of an empty message. */
  defaults: Values
}

/** Returns the classes of nested messages by the names in the string that describes the message. */
export type Types = () => Record<string, unknown>

const defaults: Partial<Record<Field['kind'], unknown>> = {
  string: '',
  int32: 0,
  int64: 0,
  bool: false,
  double: 0,
  bytes: new Uint8Array(0),
}

/** Parses the string that describes a message (see `message`), and adds the accessors of its fields to the prototype. */
export function createShape(prototype: object, line: string, types?: Types): Shape {
  const shape: Shape = { fields: [], byNumber: [], defaults: [] }
  const classes = types?.() as Record<string, InnerType> | undefined
  let number = 0
  for (const part of line ? line.split(', ') : []) {
    const [, name, mapKey, typeName = 'string', list, ownNumber] = /^(\w+)(?: (?:\{(\w+)\})?([a-z]\w*)(\[\])?)?(?: (\d+))?$/i.exec(part)!
    number = Number(ownNumber ?? number + 1)
    const type = classes?.[typeName] as InnerType
    const kind = type ? 'message' : typeName as Field['kind']
    const form = mapKey ? 'map' : list ? 'list' : 'single'
    const field: Field = {
      index: shape.fields.length,
      number,
      name,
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
