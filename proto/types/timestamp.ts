/* eslint-disable ts/no-namespace, ts/no-redeclare -- one name for the class, its type and its plain record */
import type { MessageType } from '../runtime'
import { Timestamp as Time } from '../gen/google/timestamp'

const dateParts = {
  /** The local calendar date in parts; month and day below 10 are two digits of text. */
  DateFormat(date: Date | number) {
    const day = new Date(date)
    const twoDigits = (part: number) => part < 10 ? `0${part}` : part
    return { Y: day.getFullYear(), M: twoDigits(day.getMonth() + 1), D: twoDigits(day.getDate()) }
  },
}

/** A time. Its `seconds` hold milliseconds since 1970, in both directions; 0 is "no date". */
export const Timestamp = /* @__PURE__ */ Object.assign(Time as MessageType<Time & typeof dateParts>, {
  of: (date?: Date | string | number | null) => new Time().setSeconds(milliseconds(date)),

  /** The local calendar date, "YYYY-MM-DD". */
  DateFormat(date: Date | number): string {
    const { Y, M, D } = dateParts.DateFormat(date)
    return `${Y}-${M}-${D}`
  },
})
Object.assign((Time as unknown as { prototype: object }).prototype, dateParts)

export type Timestamp = Time
export declare namespace Timestamp {
  type AsObject = Time.AsObject
}

/** By hand: engines disagree about "2021/10/1" and "2021-10-1 8:00". A date alone is midnight UTC, a time without a zone is local. */
function milliseconds(date?: Date | string | number | null): number {
  if (!date || typeof date !== 'string')
    return Number(date ?? 0)
  const [, ...parts] = /^(\d{4})[-/](\d{1,2})[-/](\d{1,2})(?:[T ](\d{1,2}):(\d{1,2})(?::(\d{1,2}(?:\.\d+)?))?)?$/.exec(date.trim()) ?? []
  const [year, month, day, hour, minute, second = 0] = parts.map(part => part && Number(part)) as number[]
  const midnight = Date.UTC(year, month - 1, day)
  const time = !parts.length
    ? Date.parse(date)
    : hour === undefined ? midnight : new Date(year, month - 1, day, hour, minute, 0, Math.round(second * 1000)).getTime()
  // "2021-02-30" would become the second of March.
  if (Number.isNaN(time) || (parts.length && new Date(midnight).getUTCDate() !== day))
    throw new RangeError(`"${date}" is no date`)
  return time
}
