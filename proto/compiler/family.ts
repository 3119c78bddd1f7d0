import type { DescField, DescFile, DescMessage } from '@bufbuild/protobuf'
import { ScalarType } from '@bufbuild/protobuf'
import { FeatureSet_FieldPresence } from '@bufbuild/protobuf/wkt'
import { Imports } from './imports'
import { commentOf, lineOf } from './source'

const runtime = '../../runtime/message'

interface ValueCode {
  /** The type as it is written in the generated code, such as "int32" in `message('curPage int32')`. */
  data: string
  /** The TypeScript types for the getter, the setter and the plain object. */
  get: string
  set: string
  plain: string
}

const number = { get: 'number', set: 'NumberLike', plain: 'number' }
const scalars: Partial<Record<ScalarType, ValueCode>> = {
  [ScalarType.STRING]: { data: 'string', get: 'string', set: 'string', plain: 'string' },
  [ScalarType.INT32]: { data: 'int32', ...number },
  [ScalarType.INT64]: { data: 'int64', ...number },
  // Up to 2^53, a uint64 is encoded like an int64. JavaScript cannot represent larger integers exactly anyway.
  [ScalarType.UINT64]: { data: 'int64', ...number },
  [ScalarType.DOUBLE]: { data: 'double', ...number },
  [ScalarType.BOOL]: { data: 'bool', get: 'boolean', set: 'boolean', plain: 'boolean' },
  [ScalarType.BYTES]: { data: 'bytes', get: 'Uint8Array', set: 'Uint8Array | string', plain: 'string' },
}

const upper = (text: string) => text[0]!.toUpperCase() + text.slice(1)
const doc = (comment: string, indent = '') => comment && `${indent}/** ${comment.replace(/\s*\n\s*/g, ' ')} */\n`

/** Generates the module of a schema file, with its enums and messages. */
export function familyCode(file: DescFile): string {
  const own = [...file.messages, ...file.enums]
  const imports = new Imports(new Set(own.map(type => type.name)))
  imports.add(runtime, 'message', 'value')
  imports.add(runtime, 'Message', 'type')
  imports.add(runtime, 'MessageType', 'type')

  function valueCode(field: DescField): ValueCode {
    const { message } = field
    const type = message ?? field.enum
    if (type) {
      const typeName = type.file === file ? type.name : imports.nameOf(type, message ? 'value' : 'type')
      return {
        data: message ? typeName : 'int32',
        get: typeName,
        set: typeName,
        plain: message ? `${typeName}.AsObject` : typeName,
      }
    }
    const code = scalars[field.scalar!]!
    if (code.set === 'NumberLike')
      imports.add(runtime, 'NumberLike', 'type')
    return code
  }

  function messageCode(message: DescMessage, index: number): string {
    const fields = message.fields.map((field, i) => {
      const value = valueCode(field)
      return { ...fieldCode(field, value), value, comment: commentOf(file, 'message', index, i) }
    })
    const line = message.fields.map((field, i) => {
      const follows = field.number === (message.fields[i - 1]?.number ?? 0) + 1
      return [field.name, fields[i]!.data.replace(/^string$/, ''), follows ? '' : field.number]
        .filter(Boolean)
        .join(' ')
    })
    const classes = new Set(message.fields.flatMap((field, i) => field.message ? fields[i]!.value.data : []))
    const data = [
      line.length && `'${line.join(', ')}'`,
      classes.size && `() => ({ ${[...classes].join(', ')} })`,
    ].filter(Boolean)
    return `
${doc(commentOf(file, 'message', index))}export interface ${message.name} extends Message<${message.name}.AsObject> {
${fields.flatMap(field => field.accessors).map(accessor => `  ${accessor}\n`).join('')}}
export declare namespace ${message.name} {
  interface AsObject {
${fields.map(field => `${doc(field.comment, '    ')}    ${field.plain}\n`).join('')}  }
}
export const ${message.name}: MessageType<${message.name}> = /* @__PURE__ */ message(${data.join(', ')})
`
  }

  const enums = file.enums.map(({ name, values }) => `
export type ${name} = number
export const ${name} = { ${values.map(value => `${value.name}: ${value.number}`).join(', ')} } as const
`)
  const messages = file.messages.map((message, index) => {
    const unsupported = findUnsupported(message)
    if (!unsupported)
      return messageCode(message, index)
    // Some of Google's own messages are unsupported. They are left out, because our schemas do not use them.
    if (file.name.startsWith('google/'))
      return ''
    throw new Error(`${lineOf(file, 'message', index, unsupported.field)}: ${unsupported.reason}`)
  })
  return [imports, ...enums, ...messages].join('')
}

/** Finds what our codec does not support in a message: the reason and, if it concerns a field, the field's index. */
function findUnsupported({ name, fields, nestedMessages, nestedEnums }: DescMessage) {
  const [nested] = [...nestedMessages, ...nestedEnums]
  if (nested)
    return { reason: `declare ${nested.name} outside of ${name}` }
  const reasons = fields.map(whyUnsupported)
  const field = reasons.findIndex(Boolean)
  return field < 0 ? undefined : { reason: reasons[field], field }
}

function whyUnsupported(field: DescField): string | undefined {
  const { name, message, scalar, oneof, presence } = field
  const isMap = field.fieldKind === 'map'
  if ([scalar, isMap && field.mapKey].some(type => type && !(type in scalars)))
    return `the codec does not know the type of ${name}`
  if (isMap && !message)
    return `the values of the map ${name} must be messages`
  if (oneof)
    return `${name} is part of a oneof, but the codec would send all fields of it that are set`
  // An unset message already differs from an empty one, so `optional` changes nothing there.
  if (!message && presence !== FeatureSet_FieldPresence.IMPLICIT)
    return `${name} is optional, but the codec would not send a 0 or an empty text`
}

/**
 * Generates the code for a field: its type as in `message('curPage int32')`, its line in the type of the plain object,
 * and its accessors.
 */
function fieldCode(field: DescField, { data, get, set, plain }: ValueCode) {
  const name = upper(field.name)
  if (field.fieldKind === 'list') {
    return {
      data: `${data}[]`,
      plain: `${field.name}List: ${plain}[]`,
      accessors: [
        `get${name}List(): ${get}[]`,
        `set${name}List(list: ${set}[]): this`,
        `add${name}(value: ${set}, index?: number): this`,
        `clear${name}List(): this`,
      ],
    }
  }
  if (field.fieldKind === 'map') {
    const key = scalars[field.mapKey]!
    return {
      data: `{${key.data}}${data}`,
      plain: `${field.name}Map: [${key.plain}, ${plain}][]`,
      accessors: [
        `get${name}Map(): Map<${key.get}, ${get}>`,
        `get${name}Map(noCreate: true): Map<${key.get}, ${get}> | undefined`,
        `clear${name}Map(): this`,
      ],
    }
  }
  if (field.fieldKind === 'message') {
    return {
      data,
      plain: `${field.name}?: ${plain}`,
      accessors: [
        `get${name}(): ${get} | undefined`,
        `set${name}(value?: ${set}): this`,
        `has${name}(): boolean`,
        `clear${name}(): this`,
      ],
    }
  }
  return {
    data,
    plain: `${field.name}: ${plain}`,
    accessors: [`get${name}(): ${get}`, `set${name}(value?: ${set}): this`],
  }
}
