import type { DescField, DescFile, DescMessage } from '@bufbuild/protobuf'
import type { ValueCode } from './scalars'
import { faultOf } from './faults'
import { Imports } from './imports'
import { scalars } from './scalars'
import { commentOf } from './source'

const runtime = '../../runtime/message'

const upper = (text: string) => text[0]!.toUpperCase() + text.slice(1)

function doc(comment: string, indent = '') {
  const text = comment.replace(/\s*\n\s*/g, ' ').replaceAll('*/', '*\\/')
  return text && `${indent}/** ${text} */\n`
}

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
  // Leave out those of Google's own messages that our codec does not support. Our schemas do not use them.
  const messages = file.messages.map((message, i) => message.fields.some(faultOf) ? '' : messageCode(message, i))
  return [imports, ...enums, ...messages].join('')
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
