import { timestampToTime } from '@kit/format'

const MINUTE = 60_000
const HOUR = 60 * MINUTE
const DAY = 24 * HOUR

function spanOf(time: number) {
  return {
    days: Math.floor(time / DAY),
    hours: Math.floor(time % DAY / HOUR),
    minutes: Math.floor(time % HOUR / MINUTE),
  }
}

/** For example "3小时前". For times more than 30 days ago, the date and time. */
export function timeAgo(time?: number, now = Date.now()) {
  const { days, hours, minutes } = spanOf(Math.max(now - (time ?? 0), 0))
  if (days > 30)
    return timestampToTime(time)
  return days ? `${days}天前` : hours ? `${hours}小时前` : minutes ? `${minutes}分钟前` : '刚刚'
}

/** How long a person's isolation still lasts: "还剩2天3小时15分结束隔离" or "已结束". Empty if there is no end date. */
export function timeLeft(end: number | undefined, isEnded: boolean, now: number) {
  if (!end)
    return ''
  const { days, hours, minutes } = spanOf(end - now)
  return isEnded || end <= now ? '已结束' : `还剩${days}天${hours}小时${minutes}分结束隔离`
}
