import type { Message, MessageType } from '@proto/runtime'
import { at, dateText } from './clock'
import { Failure } from './failure'
import { freshId, stableId } from './ids'
import { onReset } from './reset'
import { isRough } from './rough'

/**
 * How a field of the request selects rows: `contains` and `prefix` (for area codes) compare texts, `from` and `to` are
 * limits, `flag` compares yes/no values ("1", "0" or true).
 * With `oneOf`, the request's field is a list ("0,2") that must contain the row's value. With `has`, the row's field is
 * a list ("01,03") that must contain the request's value.
 */
type Kind = keyof typeof kinds

/**
 * How each field of the request selects rows: by a `Kind`, by `[Kind, field]` if the row's field has another name,
 * or by a function.
 */
export type Filters<Req, Row> = {
  [Name in keyof Req]?: (Name extends keyof Row ? Kind : never)
    | readonly [Kind, keyof Row]
    | ((row: Row, wanted: NonNullable<Req[Name]>) => boolean)
}

/** The field to sort by, with "-" for descending order. "-" alone sorts by the order of insertion, the latest first. */
export type Order<Row> = '-' | `${'' | '-'}${keyof Row & string}`

const isSet = (value: unknown) => value === true || value === '1'

const kinds = {
  equal: (value: unknown, wanted: unknown) => String(value) === String(wanted),
  contains: (value: unknown, wanted: unknown) => String(value).includes(String(wanted).trim()),
  prefix: (value: unknown, wanted: unknown) => String(value).startsWith(String(wanted)),
  from: (value: unknown, wanted: unknown) => compare(value, wanted) >= 0,
  to: (value: unknown, wanted: unknown) => compare(value, wanted) <= 0,
  flag: (value: unknown, wanted: unknown) => isSet(value) === isSet(wanted),
  oneOf: (value: unknown, wanted: unknown) => String(wanted).split(',').includes(String(value)),
  has: (value: unknown, wanted: unknown) => String(value).split(',').includes(String(wanted)),
}

/** Unwraps ids, decimals and dates: `{ value: '9.50' }` becomes '9.50'. Empty values, even 0 and false, become ''. */
function plain(value: any): unknown {
  if (value && typeof value === 'object') {
    if ('value' in value)
      return value.value || ''
    if ('seconds' in value)
      return value.seconds || ''
    return Array.isArray(value) && !value.length ? '' : value
  }
  return value || ''
}

function compare(a: unknown, b: unknown) {
  const difference = Number(a) - Number(b)
  return Number.isNaN(difference) ? String(a).localeCompare(String(b)) : difference
}

/** Returns one page of rows as the reply of a page query. If the request has no `pageSize`, a page has 1000 rows. */
export function pageOf<Row>(rows: Row[], { curPage = 1, pageSize = 0 }: { curPage?: number, pageSize?: number }) {
  const page = Math.max(curPage, 1)
  const size = pageSize > 0 ? pageSize : 1000
  const recordCount = isRough && page > 1 ? 0 : rows.length
  return {
    resultsList: rows.slice((page - 1) * size, page * size),
    curPage: page,
    pageSize: size,
    recordCount,
    totalDto: { recordCount },
  }
}

/** The rows of a whole table, or those that `where` has selected. */
export abstract class Rows<Row extends object> {
  /** The stored rows in the order of insertion. These are not copies: changing one changes the record. */
  abstract get all(): Row[]

  /**
   * Selects the rows with these values, or those for which the function returns true:
   * `leases.where({ userId: user.userId }).page(req)`.
   */
  where(test: Partial<Row> | ((row: Row) => boolean)): Rows<Row> {
    const passes = typeof test === 'function'
      ? test
      : (row: Row) => Object.entries(test).every(([name, value]) => plain(row[name as keyof Row]) === plain(value))
    return new Selection(this, passes)
  }

  /**
   * Returns the rows that match the request in all fields that `filters` lists. Fields that are empty in the
   * request are ignored.
   */
  find<Req extends object>(req: Req, filters: Filters<Req, Row> = {}, order?: Order<Row>): Row[] {
    const tests = (Object.keys(filters) as (keyof Req)[]).flatMap((name) => {
      const filter = filters[name]
      const wanted = plain(req[name])
      if (!wanted || !filter)
        return []
      if (typeof filter === 'function')
        return (row: Row) => filter(row, req[name]!)
      const [kind, field] = (typeof filter === 'string' ? [filter, name] : filter) as [Kind, keyof Row]
      return (row: Row) => kinds[kind](plain(row[field]), wanted)
    })
    const found = this.all.filter(row => tests.every(test => test(row)))
    if (!order)
      return isRough ? found.reverse() : found
    const field = order.replace('-', '') as keyof Row
    const ascending = (a: Row, b: Row) => compare(plain(a[field]), plain(b[field]))
    // In descending order, rows with equal values begin with the one that was added last.
    return order.startsWith('-') ? found.reverse().sort((a, b) => ascending(b, a)) : found.sort(ascending)
  }

  /** Returns the reply of a page query (a message named …DtoPage). */
  page<Req extends { curPage?: number, pageSize?: number }>(req: Req, filters?: Filters<Req, Row>, order?: Order<Row>) {
    return pageOf(this.find(req, filters, order), req)
  }

  /** Returns the reply of a list query (a message named …DtoList). */
  list<Req extends object>(req: Req, filters?: Filters<Req, Row>, order?: Order<Row>) {
    return { resultsList: this.find(req, filters, order) }
  }
}

class Selection<Row extends object> extends Rows<Row> {
  constructor(private rows: Rows<Row>, private passes: (row: Row) => boolean) {
    super()
  }

  get all() {
    return this.rows.all.filter(this.passes)
  }
}

/** An id, as a plain value or as the message `{ value }`. */
type Id = string | number | { value: string } | undefined

/** A field of the message type that a table stores. */
interface Column { key: string, kind: string }

const tables: Table<any>[] = []

/** Replaces ids by "id", times by their date and "12.0" by "12", so that rows of two test runs can be compared. */
function withoutIdsAndTimes(row: string) {
  return row
    .replace(/("value":"\d+)\.0+"/g, '$1"')
    .replace(/[\da-f]{8}(?:-[\da-f]{4}){3}-[\da-f]{12}/g, 'id')
    .replace(/\b[12]\d{12}\b/g, time => dateText(Number(time)).slice(0, 10))
    .replace(/(\d{4}-\d\d-\d\d)[ T]\d\d:\d\d(?::\d\d)?/g, '$1')
}

/**
 * Returns the rows that are not in `others`. If `rows` contains the same row twice but `others` only once, one of
 * them is returned.
 */
function without(rows: string[], others: string[]) {
  const left = new Map<string, number>()
  others.forEach(row => left.set(row, (left.get(row) ?? 0) + 1))
  return rows.filter((row) => {
    const count = left.get(row) ?? 0
    left.set(row, count - 1)
    return count <= 0
  })
}

/**
 * Lists the differences between the records and the seed data: "+" marks a new row, "-" a deleted one. A changed row is
 * listed twice, in its old and its new form. Leaves out the tables of app starts, tokens and views of goods, which
 * change even if the user saves nothing.
 */
export function changes() {
  return tables
    .filter(({ name }) => !['accesses', 'tokens', 'views'].includes(name))
    .flatMap(table => table.changes())
    .sort()
}

/** A table of records in memory. The first field of a record is its id. */
export class Table<Row extends object> extends Rows<Row> {
  private rows?: Row[]
  private seeds: string[] = []
  private columns: Column[]

  constructor(readonly name: string, private Type: MessageType | undefined, private seed: Seed<Row>) {
    super()
    this.columns = Type ? (Type as unknown as { shape: { fields: Column[] } }).shape.fields : []
    onReset(() => {
      this.rows = undefined
      this.seeds = []
    })
    tables.push(this)
  }

  changes() {
    const now = this.rows?.map(row => JSON.stringify(row)) ?? []
    return [
      ...without(now, this.seeds).map(row => `+ ${this.name} ${withoutIdsAndTimes(row)}`),
      ...without(this.seeds, now).map(row => `- ${this.name} ${withoutIdsAndTimes(row)}`),
    ]
  }

  get all() {
    return this.rows ?? this.fill()
  }

  /** The stored record, or undefined. */
  peek(id: Id): Row | undefined {
    const wanted = plain(id)
    return wanted ? this.all.find(row => this.idOf(row) === wanted) : undefined
  }

  /** Returns the stored record, or ends the call with "not found". */
  get(id: Id): Row {
    const row = this.peek(id)
    if (!row)
      throw new Failure(5, '记录不存在或已删除')
    return row
  }

  /** Adds a record. If the table has a message type, a record without an id gets a new id. */
  add(record: Partial<Row>): Row {
    return this.insert(this.all, record, freshId())
  }

  /**
   * Stores a form's request: a new record if its id is empty, otherwise a change of the stored one.
   * Empty fields keep their stored value, because a form leaves fields empty that it does not show.
   * The fields named in `shown` are on the form, so they can also be emptied.
   */
  save(record: Partial<Row>, shown: (keyof Row)[] = []): Row {
    const id = this.idOf(record)
    if (!id)
      return this.add(record)
    const stored = this.get(id as string)
    const changes = Object.entries(structuredClone(record)) as [keyof Row, Row[keyof Row]][]
    for (const [name, value] of changes) {
      if (name !== this.key && (plain(value) || shown.includes(name)))
        stored[name] = value
    }
    this.stamp(stored, /^modify(Date|Time)$/, true)
    return stored
  }

  /** Deletes the record with this id, or all records with the ids in a list. Returns how many it has deleted. */
  delete(ids: Id | Id[]): number {
    const gone = new Set([ids].flat().map(plain))
    const kept = this.all.filter(row => !gone.has(this.idOf(row)))
    const count = this.all.length - kept.length
    this.rows = kept
    return count
  }

  private fill() {
    const rows: Row[] = []
    const seeds = typeof this.seed === 'function' ? this.seed() : this.seed
    seeds.forEach((record, index) => this.insert(rows, record, stableId(this.name, index)))
    this.seeds = rows.map(row => JSON.stringify(row))
    return this.rows = rows
  }

  private get key() {
    return (this.columns[0]?.key ?? Object.keys(this.rows?.[0] ?? {})[0]) as keyof Row
  }

  private idOf(record: Partial<Row>) {
    return plain(record[this.key])
  }

  private insert(rows: Row[], record: Partial<Row>, id: string) {
    const row = { ...this.Type && new this.Type().toObject(), ...structuredClone(record) } as Row
    const [idColumn] = this.columns
    if (idColumn && !this.idOf(row)) {
      const fresh = { message: { value: id }, string: id }[idColumn.kind]
        ?? Math.max(0, ...rows.map(row => Number(this.idOf(row)))) + 1
      row[this.key] = fresh as Row[keyof Row]
    }
    this.stamp(row, /^(create|modify)(Date|Time)$/)
    rows.push(row)
    return row
  }

  private stamp(row: Row, columns: RegExp, again = false) {
    for (const { key, kind } of this.columns) {
      const name = key as keyof Row
      if (columns.test(key) && (again || !plain(row[name])))
        row[name] = (kind === 'message' ? at() : dateText()) as Row[keyof Row]
    }
  }
}

type Seed<Row> = Partial<Row>[] | (() => Partial<Row>[])

/**
 * Creates a table of messages: `table('offers', HouseOfferDto, [{ title: '…' }])`. Seeds may omit any field, even the
 * id. Fields that are not in the message can be added with a second type: `table<HouseOfferDto, { owner: string }>(…)`.
 */
export function table<Type extends Message, Own = unknown>(
  name: string,
  type: MessageType<Type>,
  seed?: Seed<ReturnType<Type['toObject']> & NoInfer<Own>>,
): Table<ReturnType<Type['toObject']> & Own>
/**
 * Creates a table of records that are not messages: `table<Token>('tokens')`. Seeds and new records must contain all
 * fields, even the id.
 */
export function table<Row extends object>(name: string, seed?: Seed<Row>): Table<Row>
export function table(name: string, ...rest: unknown[]) {
  const type = typeof rest[0] === 'function' && 'deserializeBinary' in rest[0] ? rest.shift() as MessageType : undefined
  return new Table(name, type, (rest[0] ?? []) as Seed<object>)
}
