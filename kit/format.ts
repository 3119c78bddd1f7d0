import { formatDate, parseDate } from './date'
import { log } from './log'
import { toast } from './messages/feedback'

type DateLike = Date | string | number | null

/**
 * 123456 becomes "12.3456万", followed by the unit. A missing value counts as 0. A value that is not a number becomes
 * "-". Rounds to 4 decimals: an average from a service may be 333.3333333333333.
 */
export function formatValue(value?: number | string | null, unit?: string | null) {
  log(value)
  const number = Number(value ?? 0)
  if (!Number.isFinite(number))
    return '-'
  const [size, sign] = number >= 1e8 ? [1e8, '亿'] : number >= 1e4 ? [1e4, '万'] : [1, '']
  const rounded = (number / size).toFixed(4)
  return (sign ? rounded : Number(rounded)) + sign + (unit ?? '')
}

/** Masks an ID card number, except for its first 6 and last 4 characters. */
export function tuominToIdcard(text?: string | null) {
  return (text || '').replace(/^(.{6})\d+.(.{4})$/, '$1****$2')
}

/** Masks a phone number anywhere in the text, except for its first 3 and last 4 digits. */
export function tuominToPhone(text?: string | null) {
  return (text || '').replace(/(\d{3})\d*(\d{4})/, '$1****$2')
}

/** Formats a time: "2021/10/01 08:30:00", or with the format "YYYY-MM-DD" only the date and a space: "2021/10/01 ". */
export function timestampToTime(time?: number | null, format = '') {
  return time ? formatDate(time, format === 'YYYY-MM-DD' ? 'YYYY/MM/DD ' : 'YYYY/MM/DD HH:mm:ss') : ''
}

export function tampToTime(time: number) {
  return formatDate(new Date(time), 'YYYY/MM/DD HH:mm')
}

/** True if all fields are empty. 0, false and an empty list count as empty too. */
export function objectEmpty(record?: object | null) {
  return Object.values(record ?? {}).every(value => !value || String(value) === '')
}

export function pageCount(total: number, size: number) {
  return total > 0 ? Math.ceil(total / size) : 0
}

/** Returns a text such as "33.33%", or "-" if one of the values is not a number. */
export function GetPercent(part: number | string, whole: number | string) {
  const [share, total] = [Number.parseFloat(String(part)), Number.parseFloat(String(whole))]
  if (Number.isNaN(share) || Number.isNaN(total))
    return '-'
  return total > 0 ? `${Math.round(share / total * 10000) / 100}%` : '0%'
}

/** If the end is before the start, tells the user and returns false. */
export function checkEndTime(start?: DateLike, end?: DateLike) {
  const isInOrder = !start || !end || !(toTime(start) > toTime(end))
  if (!isInOrder)
    toast('结束时间要大于开始日期')
  return isInOrder
}

/**
 * Returns the time between two dates in two ways: as `days`, `hours`, `minutes` and `seconds`, and as `years` (of 365
 * days) and `months`.
 */
export function getDeltaT(later: DateLike = new Date(), earlier: DateLike = new Date(2018, 11, 12)) {
  const seconds = (toTime(later) - toTime(earlier)) / 1000
  const days = Math.trunc(seconds / 86400)
  return {
    years: Math.trunc(seconds / 31536000),
    months: Math.max(wholeMonths(new Date(toTime(later)), new Date(toTime(earlier))), 0) % 12,
    days,
    hours: Math.trunc(seconds / 3600) - 24 * days,
    minutes: Math.trunc(seconds % 3600 / 60),
    seconds: Math.trunc(seconds % 60),
  }
}

export function findItem<T>(list: T[], key: keyof T, value: unknown) {
  return list.find(item => item[key] === value)
}

export function findItemIndex<T>(list: T[], key: keyof T, value: unknown) {
  return list.findIndex(item => item[key] === value)
}

function wholeMonths(later: Date, earlier: Date) {
  const begun = (later.getFullYear() - earlier.getFullYear()) * 12 + later.getMonth() - earlier.getMonth()
  return later.getDate() < earlier.getDate() ? begun - 1 : begun
}

function toTime(date: DateLike) {
  return (typeof date === 'string' ? parseDate(date) : date == null ? undefined : new Date(date))?.getTime()
    ?? Number.NaN
}
