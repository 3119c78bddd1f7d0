import { parseDate } from '@kit/date'
import { getDeltaT } from '@kit/format'

/** The time until a lease's last day begins, in its largest unit: "2年", "5个月", "-9天" or "0". */
export function timeLeft(endDate: string, now: Date) {
  const end = parseDate(endDate.split(/[ T]/)[0])
  if (!end)
    return '0'
  const { years, days } = getDeltaT(end, now)
  // A rough number of months, which ignores the days: 31 January to 1 February counts as one month. From December to
  // January it is negative, so the days are shown instead.
  const months = end > now ? end.getMonth() - now.getMonth() : 0
  if (years)
    return `${years}年`
  if (months > 0)
    return `${months}个月`
  return days ? `${days}天` : '0'
}
