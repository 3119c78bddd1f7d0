import { ScalarType } from '@bufbuild/protobuf'

export interface ValueCode {
  /** The type as it is written in the generated code, such as "int32" in `message('curPage int32')`. */
  data: string
  /** The TypeScript types for the getter, the setter and the plain object. */
  get: string
  set: string
  plain: string
}

const number = { get: 'number', set: 'NumberLike', plain: 'number' }
/** The types of single values that our codec supports. */
export const scalars: Partial<Record<ScalarType, ValueCode>> = {
  [ScalarType.STRING]: { data: 'string', get: 'string', set: 'string', plain: 'string' },
  [ScalarType.INT32]: { data: 'int32', ...number },
  [ScalarType.INT64]: { data: 'int64', ...number },
  // Up to 2^53, a uint64 is encoded like an int64. JavaScript cannot represent larger integers exactly anyway.
  [ScalarType.UINT64]: { data: 'int64', ...number },
  [ScalarType.DOUBLE]: { data: 'double', ...number },
  [ScalarType.BOOL]: { data: 'bool', get: 'boolean', set: 'boolean', plain: 'boolean' },
  [ScalarType.BYTES]: { data: 'bytes', get: 'Uint8Array', set: 'Uint8Array | string', plain: 'string' },
}
