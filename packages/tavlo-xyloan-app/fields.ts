// A loan form is described by a list of rows: fields, and kinds of documents. While the form is open, all values
// are texts. The `kind` of a field determines how its value is converted from the stored record to text, and back
// for the request.
import type { Choices, Option } from '@kit/forms'
import type { FieldRule } from 'vant'
import type { FileKind, LoanFile } from './files'
import { check, choicesOf, decimal, digits, readOf, required, textLength, whenTyped } from '@kit/forms'
import { BigDecimalValue, Timestamp } from '@proto/types'
import { holdsFiles } from './files'
import { dateFormat } from './filters'
import { inWan } from './money'

export type Values = Record<string, string>

export interface Field<Name extends string = string> {
  name: Name
  label: string
  /** By default a text field, or with `options` a select field. `wan`: the user types 万元, but the request has yuan. */
  kind?: keyof typeof kinds
  options?: Choices<string | Option<string>>
  unit?: string
  /** By default "请输入" or "请选择" with the label. */
  placeholder?: string
  /** The error message for an empty field. True stands for "请输入" or "请选择" with the label. */
  required?: boolean | string
  /** The field is only required if this other field is filled in. */
  requiredWith?: Name
  /** Replaces the rules that come with `kind`. */
  rules?: FieldRule[] | ((values: Values) => FieldRule[])
  /** Another field on which the rules depend. When it changes, this field is validated again. */
  partner?: Name
  initial?: string
  /** The phone's keyboard for the field (`inputmode`). */
  keys?: 'text' | 'numeric' | 'decimal' | 'tel'
  /** Changes the text while the user types, like the `formatter` of a `<van-field>`. */
  formatter?: (text: string) => string
  /** Shows the label above the field, for texts that need the whole width. */
  wide?: boolean
  /** Adds a gap before the field. */
  opensGroup?: boolean
  /** Whether the field is shown. A hidden field is not validated. */
  when?: (values: Values) => boolean
}

/** A field, or a kind of document whose pictures can be uploaded. */
export type Row<Name extends string = string> = Field<Name> | FileKind

/** One record in a form, such as one of several cars. */
export interface Entry {
  /** The id of the stored record, empty for a new one. */
  id: string
  values: Values
  files: LoanFile[]
  /** The stored record from which `values` were read. */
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
// A count has at most 9 digits, because it is sent as a 32-bit integer.
const count: Kind = {
  read: String,
  write: Number,
  rules: [whenTyped(digits(malformed)), whenTyped(textLength(1, 9, malformed))],
  keys: 'numeric',
}
/**
 * The rules that come with the kinds `decimal` and `wan`. An amount has at most 16 characters, because a much longer
 * one in 万元 would be sent with an exponent ("1e+21").
 */
export const amountRules = [whenTyped(decimal(malformed)), whenTyped(textLength(1, 16, malformed))]
const figure = { rules: amountRules, keys: 'decimal' as const }

/** A rule for the highest amount, in the unit of the field. If `limit` is missing or 0, any amount is valid. */
export function atMost(limit: string | undefined, message: string) {
  return check(typed => !Number(limit) || Number(typed) <= Number(limit), message)
}

/** The rule for the highest loan, in a field in 万元. */
export const withinHighestLoan = atMost('344', '最多344万')

/** "50.00" becomes "50". The services add such zeros, but the field should show the amount as the user has typed it. */
const withoutZeros = (amount: string) => /\.\d+$/.test(amount) ? amount.replace(/\.?0+$/, '') : amount

const kinds = {
  text,
  longText: text,
  radio: text,
  region: text,
  count,
  /** A count that may be left empty. It is then stored as 0, so a stored 0 is shown as an empty field. */
  optionalCount: { ...count, read: (stored: number) => String(stored || '') },
  decimal: { ...figure, read: (stored: Decimal) => withoutZeros(stored.value), write: BigDecimalValue.of },
  wan: { ...figure, read: (stored: Decimal) => withoutZeros(inWan(stored)), write: BigDecimalValue.ofWan },
  yesNo: { read: (stored: boolean) => stored ? '是' : '否', write: (answer: string) => answer === '是' },
  date: { read: dateFormat, write: Timestamp.of },
} satisfies Record<string, Kind>

const kindOf = (field: Field): Kind => kinds[field.kind ?? 'text']
const isAmount = ({ kind }: Field) => kind === 'decimal' || kind === 'wan'
/**
 * Removes trailing zeros from a typed amount, as `toValues` does for a stored one. Otherwise a reload of the form could
 * not match a new entry with its stored record, and would show the entry twice.
 */
export const asStored = (field: Field, typed = '') => isAmount(field) ? withoutZeros(typed) : typed
export const isField = <Name extends string>(row: Row<Name>): row is Field<Name> => 'name' in row

export function optionsOf({ kind, options = kind === 'yesNo' ? ['是', '否'] : [] }: Field) {
  return choicesOf(readOf(options), found =>
    found.map(option => typeof option === 'string' ? { value: option, label: option } : option))
}

export function promptOf({ label, kind = 'text', options }: Field) {
  return `${options || ['region', 'date', 'yesNo'].includes(kind) ? '请选择' : '请输入'}${label}`
}

export const keysOf = (field: Field) => field.keys ?? kindOf(field).keys

export function rulesOf(field: Field, values: Values): FieldRule[] {
  const own = typeof field.rules === 'function' ? field.rules(values) : field.rules ?? kindOf(field).rules ?? []
  const other = field.requiredWith && values[field.requiredWith]
  // A 0 in the other field requires nothing: no greenhouses cover no area. Some services store an empty area as 0.
  const isRequired = field.requiredWith ? other && Number(other) !== 0 : field.required
  return isRequired ? [required(typeof field.required === 'string' ? field.required : promptOf(field)), ...own] : own
}

type Stored = Record<string, never>

/** Converts a stored record to the texts that the form shows. A field missing in the record gets its initial value. */
export function toValues(rows: Row[], stored: object = {}): Values {
  return Object.fromEntries(rows.filter(isField).map((field) => {
    const value = (stored as Stored)[field.name]
    return [field.name, value == null ? field.initial ?? '' : kindOf(field).read(value)]
  }))
}

export function toEntry(
  rows: Row[],
  stored: object = {},
  id?: { value: string },
  files?: { listList: LoanFile[] },
): Entry {
  return { id: id?.value ?? '', values: toValues(rows, stored), files: files?.listList ?? [], stored }
}

/**
 * Whether a stored record and its pictures contain all that was sent. Ignores what the services change: spaces around a
 * text, and "50.00" for "50".
 */
export function holdsEntry(
  rows: Row[],
  { values, files }: Pick<Entry, 'values' | 'files'>,
  record: object = {},
  stored: LoanFile[] = [],
) {
  const storedTexts = toValues(rows, record)

  function isStored(field: Field) {
    const [one = '', other = ''] = [storedTexts, values].map(texts => texts[field.name]?.trim())
    const { write } = kindOf(field)
    return one === other || (isAmount(field) ? Number(one) === Number(other) : write(one) === write(other))
  }

  return holdsFiles(stored, files)
    && rows.filter(isField).every(field => field.when?.(values) === false || isStored(field))
}

/** Converts the texts to a request's fields. An unchanged field keeps its stored value: its text may be less exact. */
export function toRecord(rows: Row[], values: Values, stored: object = {}): Record<string, unknown> {
  return Object.fromEntries(rows.filter(isField).map((field) => {
    const { read, write } = kindOf(field)
    const value = (stored as Stored)[field.name]
    const text = values[field.name] ?? ''
    return [field.name, value != null && read(value) === text ? value : write(text)]
  }))
}
