import type { MessageBase, Values } from './message'
import type { Field } from './shape'
import { base64ToBytes } from './base64'

/**
 * Converts the argument of a setter to the value that is stored. Null and undefined become the default value. For a
 * number field, a text such as "12" becomes a number.
 */
export function valueOf({ name, kind }: Field, given: any): unknown {
  switch (kind) {
    case 'message': return given?.values
    case 'string': return String(given ?? '')
    case 'bool': return Boolean(given)
    case 'bytes': return typeof given === 'string' ? base64ToBytes(given) : given ?? new Uint8Array(0)
  }
  const number = Number(given ?? 0)
  const limit = { int32: 2 ** 31, int64: 2 ** 63, double: Infinity }[kind]
  // A text that is no number becomes NaN. This condition rejects NaN, but `Math.abs(number) > limit` would accept it.
  if (!(Math.abs(number) <= limit))
    throw new RangeError(`${name} cannot be "${given}"`)
  return kind === 'double' ? number : Math.trunc(number)
}

const upper = (text: string) => text[0]!.toUpperCase() + text.slice(1)

/** Adds the getters and setters of a field to the prototype of a message. */
export function addAccessors(prototype: object, field: Field) {
  const byForm = { single: field.kind === 'message' ? forMessage : forScalar, list: forList, map: forMap }
  const accessors = byForm[field.form]
  Object.assign(prototype, accessors(field, upper(field.name)))
}

type Accessors = Record<string, (this: MessageBase, ...args: any[]) => unknown>

const wrap = ({ type: Type }: Field, values: unknown) => new Type(values as Values)

function forScalar(field: Field, name: string): Accessors {
  return {
    [`get${name}`]() {
      return this.values[field.index]
    },
    [`set${name}`](value) {
      this.values[field.index] = valueOf(field, value)
      return this
    },
  }
}

function forMessage(field: Field, name: string): Accessors {
  return {
    ...forScalar(field, name),
    [`get${name}`]() {
      const values = this.values[field.index]
      return values && wrap(field, values)
    },
    [`has${name}`]() {
      return this.values[field.index] !== undefined
    },
    [`clear${name}`]() {
      this.values[field.index] = undefined
      return this
    },
  }
}

function forList(field: Field, name: string): Accessors {
  return {
    [`get${name}List`]() {
      const list = (this.values[field.index] ??= []) as unknown[]
      return field.kind === 'message' ? list.map(values => wrap(field, values)) : list
    },
    [`set${name}List`](list: unknown[]) {
      this.values[field.index] = list.map(value => valueOf(field, value))
      return this
    },
    [`add${name}`](value, index = Infinity) {
      const list = (this.values[field.index] ??= []) as unknown[]
      list.splice(index, 0, valueOf(field, value))
      return this
    },
    [`clear${name}List`]() {
      this.values[field.index] = undefined
      return this
    },
  }
}

function forMap({ index }: Field, name: string): Accessors {
  return {
    [`get${name}Map`](noCreate?: boolean) {
      return noCreate ? this.values[index] : this.values[index] ??= new Map()
    },
    [`clear${name}Map`]() {
      this.values[index] = undefined
      return this
    },
  }
}
