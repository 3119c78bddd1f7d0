import { timestampToTime } from '@kit/format'

const MINUTE = 60_000
const HOUR = 60 * MINUTE
const DAY = 24 * HOUR

const spanOf = (time: number) => ({ days: Math.floor(time / DAY), hours: Math.floor(time % DAY / HOUR), minutes: Math.floor(time % HOUR / MINUTE) })

/** "3小时前"; after a month the date itself. */
export function timeAgo(time?: number, now = Date.now()) {
  const { days, hours, minutes } = spanOf(Math.max(now - (time ?? 0), 0))
  if (days > 30)
    return timestampToTime(time)
  return days ? `${days}天前` : hours ? `${hours}小时前` : minutes ? `${minutes}分钟前` : '刚刚'
}

/** How long an isolation still lasts; nothing for one without an end. */
export function timeLeft(end: number | undefined, isEnded: boolean, now = Date.now()) {
  if (!end)
    return ''
  const { days, hours, minutes } = spanOf(end - now)
  return isEnded || end <= now ? '已结束' : `还剩${days}天${hours}小时${minutes}分结束隔离`
}
