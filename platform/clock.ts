import { options } from './options'

export const DAY = 24 * 60 * 60 * 1000

export const now = () => options.clock()

/**
 * Converts milliseconds, or a local time such as "2024-03-01 08:30", to a date as the services send it. Its field
 * `seconds` contains milliseconds.
 */
export function at(moment: number | string = now()) {
  const milliseconds = typeof moment === 'number'
    ? moment
    : new Date(moment.replace(' ', 'T') + (moment.length > 10 ? '' : 'T00:00')).getTime()
  return { seconds: milliseconds, nanos: 0 }
}

/** The date `days` days ago, in the format of `at`. A negative number gives a date in the future. */
export const daysAgo = (days: number) => at(now() - days * DAY)

/** Formats a time as local time: "2024-03-01 08:30:00". */
export function dateText(milliseconds = now()) {
  const local = new Date(milliseconds - new Date(milliseconds).getTimezoneOffset() * 60 * 1000)
  return local.toISOString().slice(0, 19).replace('T', ' ')
}

export const textDaysAgo = (days: number) => dateText(now() - days * DAY)
