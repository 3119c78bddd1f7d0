/** The types that all services share, with their helper functions. */
export { Any } from '../gen/google/any'
export { Empty } from '../gen/google/empty'
export { BoolValue, Int32Value } from '../gen/google/wrappers'
export { BigDecimalValue } from './decimal'
export { StringValue, UUIDValue } from './text'
export { Timestamp } from './timestamp'
export { transforms } from './transforms'
