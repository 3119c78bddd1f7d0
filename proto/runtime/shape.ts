import type { MessageBase, Values } from './message'
import { addAccessors } from './accessors'

/** The class of a message inside another one, as the codec sees it. */
export interface InnerType {
  new(values?: Values): MessageBase
  shape: Shape
}

export interface Field {
  /** Where the value stands in the list of values. */
  index: number
  number: number
  name: string
  /** The key in the plain record: the name, with "List" or "Map" behind it. */
  key: string
  form: 'single' | 'list' | 'map'
  /** Enums are int32. The values of a map are messages. */
  kind: 'string' | 'int32' | 'int64' | 'bool' | 'double' | 'bytes' | 'message'
  /** Of a field of kind 'message'. */
  type: InnerType
  /** Of a map: the message of key and value that stands for one entry. */
  entry: Shape
}

/** All that the codec knows of a message. */
export interface Shape {
  fields: Field[]
  byNumber: (Field | undefined)[]
  /** The values of an empty message. */
  defaults: Values
}

/** The classes that a message's line of data names. */
export type Types = () => Record<string, unknown>

const defaults: Partial<Record<Field['kind'], unknown>> = {
  string: '',
  int32: 0,
  int64: 0,
  bool: false,
  double: 0,
  bytes: new Uint8Array(0),
}

/** Reads the line of data that `message` describes, and gives the prototype its accessors. */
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
