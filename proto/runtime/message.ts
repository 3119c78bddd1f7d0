import type { Given } from './from-object'
import type { Shape, Types } from './shape'
import { decode } from './decode'
import { encode } from './encode'
import { build } from './from-object'
import { createShape } from './shape'
import { toRecord } from './to-record'

/** What every message can do. The accessors of its fields are typed in the generated files. */
export interface Message<Plain extends object = object> {
  /** The plain record that screens read and keep. */
  toObject: () => Plain
  serializeBinary: () => Uint8Array
}

/** A message's class. */
export interface MessageType<T extends Message = Message> {
  new(): T
  /**
   * A message from a plain record: `CountryFarmer.from({ ...stored, ...form, farmerId: id, birthday: Timestamp.of(day) })`.
   * What the record lacks stays unset; keys that the message does not have are left out.
   */
  from: (record: Given<ReturnType<T['toObject']>>) => T
  deserializeBinary: (bytes: Uint8Array) => T
}

/** The plain record of a message's class: `PlainOf<typeof CountryFarmerReq>`. */
export type PlainOf<Type> = Type extends MessageType<Message<infer Plain>> ? Plain : never

/** Setters of number fields also read a number from text, as typed in a form. */
export type NumberLike = number | string

/** A message's field values in the order of their declaration. Messages inside are such lists too. */
export type Values = unknown[]

/** The class around a list of values. Two of them may share one list: a message set into another is part of it. */
export class MessageBase {
  declare shape: Shape
  values: Values

  constructor(values: Values) {
    this.values = values
  }

  toObject() {
    return toRecord(this.shape, this.values)
  }

  serializeBinary() {
    return encode(this.shape, this.values)
  }
}

/**
 * Makes a message's class from one line of data. It holds the fields in the order in which they are written:
 * the name, the type unless it is text, the number unless it follows on the last one.
 *
 *     message('curPage int32, name, ids UUIDValue[] 5, entries {int32}Entry', () => ({ UUIDValue, Entry }))
 */
export function message<T extends Message>(line = '', types?: Types): MessageType<T> {
  // The shape is made when it is first needed: most messages of a family are not used by a page.
  let shape: Shape | undefined
  function prepare(): Shape {
    shape = createShape(Type.prototype, line, types)
    Object.assign(Type.prototype, { shape })
    return shape
  }

  class Type extends MessageBase {
    static get shape() {
      return shape ?? prepare()
    }

    static from(record: object) {
      return build(Type, record)
    }

    static deserializeBinary(bytes: Uint8Array) {
      return new Type(decode(Type.shape, bytes))
    }

    constructor(values?: Values) {
      super(values ?? Type.shape.defaults.slice())
    }
  }
  return Type as unknown as MessageType<T>
}
