/*
 * Runs the freeze check of `playStream` on a fake clock and a video element with a simulated
 * playing time.
 */
import { afterEach, expect, it, vi } from 'vitest'
import { playStream } from './play-stream'

afterEach(() => void vi.useRealTimers())

it.each([
  ['no failure while the video plays', 1, false, 0],
  ['one failure when the video freezes', 0, false, 1],
  ['no failure while the user has paused the video', 0, true, 0],
])('reports %s', (_, speed, paused, failures) => {
  // Has to come before `playStream`, so that its interval and `Date.now` follow the fake clock.
  vi.useFakeTimers()
  const start = Date.now()
  const video = Object.defineProperties(document.createElement('video'), {
    paused: { value: paused },
    currentTime: { get: () => 7 + speed * (Date.now() - start) },
    load: { value: () => {} },
  })
  const onFailure = vi.fn()
  const stop = playStream(video, 'camera.mp4', onFailure)
  // Covers eight checks, 15 s apart. At speed 0 the first compares 7 with -1 and passes; the
  // second finds 7 again and fails, which ends the checks.
  vi.advanceTimersByTime(120_000)
  stop()
  expect(onFailure).toHaveBeenCalledTimes(failures)
})
