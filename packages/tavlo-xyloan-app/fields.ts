// A loan form is a table of rows. While it is open its values are texts; the kind of a field says how they travel.
import type { Choices, Option } from '@kit/forms'
import type { FieldRule } from 'vant'
import type { FileKind, LoanFile } from './files'
import { choicesOf, decimal, digits, readOf, required, textLength, whenTyped } from '@kit/forms'
import { BigDecimalValue, Timestamp } from '@proto/types'
import { holdsFiles } from './files'
import { dateFormat } from './filters'
import { inWan } from './money'

export type Values = Record<string, string>

export interface Field<Name extends string = string> {
  name: Name
  label: string
  /** Without it a text, or with `options` a choice in a sheet. `wan` is typed in 万元 and travels in yuan. */
  kind?: keyof typeof kinds
  options?: Choices<string | Option<string>>
  unit?: string
  /** Without it "请输入" or "请选择" and the label. */
  placeholder?: string
  /** Its message; true for "请输入" or "请选择" and the label. */
  required?: boolean | string
  /** It is required only while this other field is filled. */
  requiredWith?: Name
  /** In place of its kind's test. */
  rules?: FieldRule[] | ((values: Values) => FieldRule[])
  /** Another field that its rules look at. */
  partner?: Name
  initial?: string
  /** The keyboard for a text. */
  keys?: 'text' | 'numeric' | 'decimal' | 'tel'
  /** Its text needs the whole line, so the label stands above it. */
  wide?: boolean
  /** A gap comes before it. */
  opensGroup?: boolean
  /** A hidden field is not checked. */
  when?: (values: Values) => boolean
}

/** A field, or the pictures of a document. */
export type Row<Name extends string = string> = Field<Name> | FileKind

/** One record of a form. */
export interface Entry {
  /** Empty until it is stored. */
  id: string
  values: Values
  files: LoanFile[]
  /** The record from which its values were read. */
  stored: object
}

interface Kind {
  read: (stored: never) => string
  write: (text: string) => unknown
  rules?: FieldRule[]
  keys?: Field['keys']
}

type Decimal = BigDecimalValue.AsObject

export const malformed = '格式错误'
const text: Kind = { read: String, write: typed => typed }
// More digits would not fit the wire's 32 bits, or would be written with an exponent.
const count: Kind = { read: String, write: Number, rules: [whenTyped(digits(malformed)), whenTyped(textLength(1, 9, malformed))], keys: 'numeric' }
const figure = { rules: [whenTyped(decimal(malformed)), whenTyped(textLength(1, 16, malformed))], keys: 'decimal' as const }

/** A rounded amount ends in zeros, which would count as decimals; and what was typed without them would not be known again. */
const withoutZeros = (amount: string) => /\.\d+$/.test(amount) ? amount.replace(/\.?0+$/, '') : amount

const kinds = {
  text,
  longText: text,
  radio: text,
  region: text,
  count,
  /** A count of which 0 means "not given". */
  optionalCount: { ...count, read: (stored: number) => String(stored || '') },
  decimal: { ...figure, read: (stored: Decimal) => withoutZeros(stored.value), write: BigDecimalValue.of },
  wan: { ...figure, read: (stored: Decimal) => withoutZeros(inWan(stored)), write: BigDecimalValue.ofWan },
  yesNo: { read: (stored: boolean) => stored ? '是' : '否', write: (answer: string) => answer === '是' },
  date: { read: dateFormat, write: Timestamp.of },
} satisfies Record<string, Kind>

const kindOf = (field: Field): Kind => kinds[field.kind ?? 'text']
const isAmount = ({ kind }: Field) => kind === 'decimal' || kind === 'wan'
/** What was typed, as it will be read once it is stored: by that a new entry is known again. */
export const asStored = (field: Field, typed = '') => isAmount(field) ? withoutZeros(typed) : typed
export const isField = <Name extends string>(row: Row<Name>): row is Field<Name> => 'name' in row

export function optionsOf({ kind, options = kind === 'yesNo' ? ['是', '否'] : [] }: Field) {
  return choicesOf(readOf(options), found => found.map(option => typeof option === 'string' ? { value: option, label: option } : option))
}

export function promptOf({ label, kind = 'text', options }: Field) {
  return `${options || ['region', 'date', 'yesNo'].includes(kind) ? '请选择' : '请输入'}${label}`
}

export const keysOf = (field: Field) => field.keys ?? kindOf(field).keys

export function rulesOf(field: Field, values: Values): FieldRule[] {
  const own = typeof field.rules === 'function' ? field.rules(values) : field.rules ?? kindOf(field).rules ?? []
  const isRequired = field.requiredWith ? values[field.requiredWith] : field.required
  return isRequired ? [required(typeof field.required === 'string' ? field.required : promptOf(field)), ...own] : own
}

type Stored = Record<string, never>

/** The texts of a stored record; what it lacks starts as in a new form. */
export function toValues(rows: Row[], stored: object = {}): Values {
  return Object.fromEntries(rows.filter(isField).map((field) => {
    const value = (stored as Stored)[field.name]
    return [field.name, value == null ? field.initial ?? '' : kindOf(field).read(value)]
  }))
}

export function toEntry(rows: Row[], stored: object = {}, id?: { value: string }, files?: { listList: LoanFile[] }): Entry {
  return { id: id?.value ?? '', values: toValues(rows, stored), files: files?.listList ?? [], stored }
}

/** Whether a record, with its pictures, holds all that was sent of an entry. The services trim texts, and write amounts in their own way. */
export function holdsEntry(rows: Row[], { values, files }: Pick<Entry, 'values' | 'files'>, record: object = {}, stored: LoanFile[] = []) {
  const told = toValues(rows, record)

  function isTold(field: Field) {
    const [one = '', other = ''] = [told, values].map(texts => texts[field.name]?.trim())
    const { write } = kindOf(field)
    return one === other || (isAmount(field) ? Number(one) === Number(other) : write(one) === write(other))
  }

  return holdsFiles(stored, files) && rows.filter(isField).every(field => field.when?.(values) === false || isTold(field))
}

/** The fields as they travel, to spread into a message. What has not been changed goes back as it came: its text may say less. */
export function toRecord(rows: Row[], values: Values, stored: object = {}): Record<string, unknown> {
  return Object.fromEntries(rows.filter(isField).map((field) => {
    const { read, write } = kindOf(field)
    const value = (stored as Stored)[field.name]
    const text = values[field.name] ?? ''
    return [field.name, value != null && read(value) === text ? value : write(text)]
  }))
}
