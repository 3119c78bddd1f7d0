import { afterEach, expect, it, vi } from 'vitest'
import { playStream } from './play-stream'

afterEach(() => void vi.useRealTimers())

it.each([
  ['moves', 1, false, 0],
  ['stands still', 0, false, 1],
  ['stands still, as the user has paused it', 0, true, 0],
])('fails once when the picture of a stream stops: it %s', (_, speed, paused, failures) => {
  vi.useFakeTimers()
  const start = Date.now()
  const video = Object.defineProperties(document.createElement('video'), {
    paused: { value: paused },
    currentTime: { get: () => 7 + speed * (Date.now() - start) },
    load: { value: () => {} },
  })
  const onFailure = vi.fn()
  const stop = playStream(video, 'camera.mp4', onFailure)
  vi.advanceTimersByTime(120_000)
  stop()
  expect(onFailure).toHaveBeenCalledTimes(failures)
})
