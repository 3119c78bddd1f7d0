import { options } from './options'

export const DAY = 24 * 60 * 60 * 1000

export const now = () => options.clock()

/** A wire date (its seconds field holds milliseconds) from milliseconds or from local time such as "2024-03-01 08:30". */
export function at(moment: number | string = now()) {
  const milliseconds = typeof moment === 'number' ? moment : new Date(moment.replace(' ', 'T') + (moment.length > 10 ? '' : 'T00:00')).getTime()
  return { seconds: milliseconds, nanos: 0 }
}

/** A wire date so many days before now; negative for one to come. */
export const daysAgo = (days: number) => at(now() - days * DAY)

/** Local time as text: "2024-03-01 08:30:00". */
export function dateText(milliseconds = now()) {
  const local = new Date(milliseconds - new Date(milliseconds).getTimezoneOffset() * 60 * 1000)
  return local.toISOString().slice(0, 19).replace('T', ' ')
}

export const textDaysAgo = (days: number) => dateText(now() - days * DAY)
