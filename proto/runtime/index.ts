export type {
  CallFailure,
  ClientOptions,
  ClientReadableStream,
  ClientType,
  Metadata,
  StreamInterceptor,
  UnaryInterceptor,
} from './client'
export { fromObject, type Given, type Partly } from './from-object'
export { message } from './message'
export type { Message, MessageType, NumberLike, PlainOf } from './message'
export type { Method, Service } from './service'
