import type { Given, NoOther } from './from-object'
import type { Shape, Types } from './shape'
import { decode } from './decode'
import { encode } from './encode'
import { build } from './from-object'
import { createShape } from './shape'
import { toRecord } from './to-record'

/** The methods of all messages. The accessors of the fields are declared in the generated files. */
export interface Message<Plain extends object = object> {
  toObject: () => Plain
  serializeBinary: () => Uint8Array
}

/** A message's class. */
export interface MessageType<T extends Message = Message> {
  new(): T
  /**
   * Creates a message from a plain object:
   * `CountryFarmer.from({ ...form, farmerId: id, birthday: Timestamp.of(day) })`. Missing fields remain unset. A key
   * that the message does not have is a type error, also in a spread object, because its value would not be sent. To
   * leave it out on purpose, write `{ ...form, note: undefined }`.
   */
  from: <Key extends string>(record: Given<ReturnType<T['toObject']>> & NoOther<Key, ReturnType<T['toObject']>>) => T
  deserializeBinary: (bytes: Uint8Array) => T
}

/** The type of a message's plain object: `PlainOf<typeof CountryFarmerReq>`. */
export type PlainOf<Type> = Type extends MessageType<Message<infer Plain>> ? Plain : never

/** Setters of number fields also accept texts, as typed in a form. */
export type NumberLike = number | string

/** The field values of a message, in the order of the schema. A nested message is stored as its own list of values. */
export type Values = unknown[]

/**
 * The base class of all messages. It stores the fields as a list of values. A nested message shares its list with the
 * outer message: after `a.setB(b)`, changes to `b` also change `a`.
 */
export class MessageBase {
  declare shape: Shape
  values: Values

  constructor(values: Values) {
    this.values = values
  }

  toObject() {
    return toRecord(this.shape, this.values)
  }

  /** For `JSON.stringify`, so that a message in a form can be stored, compared and sent again like a plain object. */
  toJSON() {
    return this.toObject()
  }

  serializeBinary() {
    return encode(this.shape, this.values)
  }
}

/**
 * Creates the class of a message from a string that lists its fields in the order of the schema:
 * the name, the type (text if there is none), and the number if it is not the previous one plus 1.
 * In the example below, `ids` is a list with the field number 5, and `entries` is a map from int32 to `Entry`.
 *
 *     message('curPage int32, name, ids UUIDValue[] 5, entries {int32}Entry', () => ({ UUIDValue, Entry }))
 */
export function message<T extends Message>(line = '', types?: Types): MessageType<T> {
  // The string is parsed when the class is first used, because a page uses only few of the messages in a file.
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
