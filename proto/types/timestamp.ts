/* eslint-disable ts/no-namespace, ts/no-redeclare -- one name for the class, its type and its plain record */
import type { MessageType } from '../runtime'
import { Timestamp as Time } from '../gen/google/timestamp'

const dateParts = {
  /** Returns the parts of the local date. Month and day are texts with two digits if below 10, otherwise numbers. */
  DateFormat(date: Date | number) {
    const day = new Date(date)
    const twoDigits = (part: number) => part < 10 ? `0${part}` : part
    return { Y: day.getFullYear(), M: twoDigits(day.getMonth() + 1), D: twoDigits(day.getDate()) }
  },
}

/** A time. Despite its name, `seconds` contains milliseconds since 1970, in requests and replies. 0 means "no date". */
export const Timestamp = /* @__PURE__ */ Object.assign(Time as MessageType<Time & typeof dateParts>, {
  of: (date?: Date | string | number | null) => new Time().setSeconds(milliseconds(date)),

  /** Formats the local date as "YYYY-MM-DD". */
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

/**
 * Converts a date to milliseconds. A date without a time means midnight UTC. A date with a time, but without a time
 * zone, means local time. Dates such as "2021/10/1" and "2021-10-1 8:00" are parsed here, because the results of
 * `Date.parse` differ between browsers.
 */
function milliseconds(date?: Date | string | number | null): number {
  if (!date || typeof date !== 'string')
    return Number(date ?? 0)
  const pattern = /^(\d{4})[-/](\d{1,2})[-/](\d{1,2})(?:[T ](\d{1,2}):(\d{1,2})(?::(\d{1,2}(?:\.\d+)?))?)?$/
  const [, ...parts] = pattern.exec(date.trim()) ?? []
  const numbers = parts.map(part => part && Number(part)) as [number, number, ...number[]]
  const [year, month, day, hour, minute, second = 0] = numbers
  const midnight = Date.UTC(year, month - 1, day)
  const time = !parts.length
    ? Date.parse(date)
    : hour === undefined
      ? midnight
      : new Date(year, month - 1, day, hour, minute, 0, Math.round(second * 1000)).getTime()
  // Refuse texts that are not dates, and days that do not exist: JavaScript would turn "2021-02-30" into March 2.
  if (Number.isNaN(time) || (parts.length && new Date(midnight).getUTCDate() !== day))
    throw new RangeError(`"${date}" is no date`)
  // 0 would mean "no date", so 1 January 1970 becomes 1 ms.
  return time || 1
}
