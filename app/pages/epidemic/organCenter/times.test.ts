import { expect, it } from 'vitest'
import { timeAgo, timeLeft } from './times'

const now = new Date(2022, 2, 5, 8, 30).getTime()
const seconds = (count: number) => now + count * 1000

it.each([
  [seconds(2 * 86400 + 3 * 3600 + 15 * 60 + 40), false, '还剩2天3小时15分结束隔离'],
  [seconds(59), false, '还剩0天0小时0分结束隔离'],
  [seconds(0), false, '已结束'],
  [seconds(86400), true, '已结束'],
  [0, false, ''],
])('an isolation until %d (ended early: %s) shows "%s"', (end, isEnded, text) => {
  expect(timeLeft(end, isEnded, now)).toBe(text)
})

it.each([
  [seconds(90), '刚刚'],
  [seconds(-3599), '59分钟前'],
  [seconds(-86400), '1天前'],
  [seconds(-40 * 86400), '2022/01/24 08:30:00'],
  [undefined, ''],
])('shows how long ago %s was', (time, text) => {
  expect(timeAgo(time, now)).toBe(text)
})
