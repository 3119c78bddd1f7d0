/* eslint-disable ts/no-namespace, ts/no-redeclare -- one name for the class, its type and its plain record */
import { StringValue as Text } from '../gen/google/wrappers'
import { UUIDValue as Id } from '../gen/protobuf'

/** The id of a record. When a record is saved, an empty id means that the record is new. */
export const UUIDValue = /* @__PURE__ */ Object.assign(Id, {
  of: (text?: string) => new Id().setValue(text),
})
export type UUIDValue = Id
export declare namespace UUIDValue {
  type AsObject = Id.AsObject
}

export const StringValue = /* @__PURE__ */ Object.assign(Text, {
  of: (text?: string) => new Text().setValue(text),
})
export type StringValue = Text
export declare namespace StringValue {
  type AsObject = Text.AsObject
}
