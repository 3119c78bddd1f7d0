import { parseDate } from '@kit/date'

/**
 * Returns the question that the user must answer before a form is sent, if one of its times is more than a day ago. The
 * date picker keeps the year: on 31 December, a meeting on 1 January is easily set to last January.
 */
export function askIfPast(...times: string[]) {
  const past = times.find(time => parseDate(time)! < new Date(Date.now() - 24 * 3600_000))
  return past && `${past}已经过去，仍要提交吗？`
}
