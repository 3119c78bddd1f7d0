/**
 * Parses texts like "2024-3-5", "2024/03/05 08:30:00", "2024-03" and "2024" as local time, the same in all browsers.
 * Returns undefined for any other format, and for a date that does not exist ("2023-02-29").
 */
export function parseDate(text: string | undefined | null): Date | undefined {
  const parts = /^(\d{4})(?:[-/](\d{1,2})(?:[-/](\d{1,2})(?:[ T](\d{1,2}):(\d{1,2})(?::(\d{1,2}))?)?)?)?$/.exec(text?.trim() ?? '')
  if (!parts)
    return
  const [year, month, day, hour, minute, second] = parts.slice(1).map((part, at) => Number(part ?? (at < 3 ? 1 : 0)))
  const date = new Date(year!, month! - 1, day, hour, minute, second)
  const isReal = date.getMonth() === month! - 1 && date.getDate() === day && hour! < 24 && minute! < 60 && second! < 60
  return isReal ? date : undefined
}

/**
 * Formats a date, a time in ms, or a text that `parseDate` accepts. Returns '' if there is no valid date.
 * The pattern may contain YYYY, MM, DD, HH, mm and ss.
 */
export function formatDate(value: Date | number | string | undefined | null, pattern = 'YYYY-MM-DD') {
  const date = typeof value === 'string' ? parseDate(value) : value ? new Date(value) : undefined
  if (!date || Number.isNaN(date.getTime()))
    return ''
  const two = (number: number) => String(number).padStart(2, '0')
  const parts: Record<string, string> = {
    YYYY: String(date.getFullYear()).padStart(4, '0'),
    MM: two(date.getMonth() + 1),
    DD: two(date.getDate()),
    HH: two(date.getHours()),
    mm: two(date.getMinutes()),
    ss: two(date.getSeconds()),
  }
  return pattern.replace(/YYYY|MM|DD|HH|mm|ss/g, part => parts[part]!)
}
