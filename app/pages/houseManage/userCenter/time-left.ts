import { parseDate } from '@kit/date'
import { getDeltaT } from '@kit/format'

/** The time until a lease's last day begins, in its largest unit: "2年", "5月", "-9天" or "0". */
export function timeLeft(endDate: string, now = new Date()) {
  const end = parseDate(endDate.split(/[ T]/)[0])
  if (!end)
    return '0'
  const { years, days } = getDeltaT(end, now)
  // The difference of calendar months. If the lease ends in the next year, this is not positive, and the days are shown.
  const months = end > now ? end.getMonth() - now.getMonth() : 0
  if (years)
    return `${years}年`
  if (months > 0)
    return `${months}月`
  return days ? `${days}天` : '0'
}
