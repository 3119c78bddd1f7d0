/*
 * Tests when `wechatAnswer` gives up on a call. The first two tests pass a promise that never
 * settles, so only the timer started by the user's return can end the wait. The third ends a call
 * by starting another.
 */
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { wechatAnswer } from './wechat-answer'

beforeEach(() => void vi.useFakeTimers())
afterEach(() => {
  vi.useRealTimers()
  vi.restoreAllMocks()
})

function setHidden(isHidden: boolean) {
  vi.spyOn(document, 'hidden', 'get').mockReturnValue(isHidden)
  document.dispatchEvent(new Event('visibilitychange'))
}

it('waits as long as the user is in WeChat, and 3 s after their return', async () => {
  const settled = vi.fn()
  void wechatAnswer(new Promise(() => {})).then(settled)
  setHidden(true)
  await vi.advanceTimersByTimeAsync(20 * 60_000)
  setHidden(false)
  await vi.advanceTimersByTimeAsync(2000)
  // The user has only looked into the app.
  setHidden(true)
  await vi.advanceTimersByTimeAsync(60_000)
  setHidden(false)
  await vi.advanceTimersByTimeAsync(2900)
  expect(settled).not.toHaveBeenCalled()
  // 2900 + 100 ms make the full 3000 since the last return. The earlier 2000 ms don't count,
  // because hiding the page cleared that timer.
  await vi.advanceTimersByTimeAsync(100)
  expect(settled).toHaveBeenCalledWith(undefined)
})

it('stops waiting if the user does not let the phone open WeChat', async () => {
  const answer = wechatAnswer(new Promise(() => {}))
  dispatchEvent(new Event('focus'))
  await vi.advanceTimersByTimeAsync(3000)
  expect(await answer).toBeUndefined()
})

it('does not take an unanswered call for a cancelled one when the plugin ends it because of the next call', async () => {
  let supersede!: (error: Error) => void
  const first = wechatAnswer(new Promise((_, reject) => supersede = reject))
  // This must come before `supersede`: it resolves the first call to undefined, so the later
  // rejection loses the race.
  const second = wechatAnswer(Promise.resolve('paid'))
  supersede(new Error('User cancelled the WeChat operation.'))
  expect(await Promise.all([first, second])).toEqual([undefined, 'paid'])
})
