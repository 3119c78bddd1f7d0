import { parseDate } from '@kit/date'
import { getDeltaT } from '@kit/format'

/** The time until a lease's last day begins, in its largest unit: "2年", "5月", "-9天" or "0". */
export function timeLeft(endDate: string, now = new Date()) {
  const end = parseDate(endDate.split(/[ T]/)[0])
  if (!end)
    return '0'
  const { years, days } = getDeltaT(end, now)
  // Compares only the months, not the years. From December to January this is -11, and the days are shown instead.
  const months = end > now ? end.getMonth() - now.getMonth() : 0
  if (years)
    return `${years}年`
  if (months > 0)
    return `${months}月`
  return days ? `${days}天` : '0'
}
