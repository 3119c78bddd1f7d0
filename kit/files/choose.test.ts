/*
 * Plays the part of the phone's file picker for `choosePictures`. Each test starts a choice, whose
 * hidden input is in the document as soon as the call returns; then `close` puts files on the
 * input and may fire an event. Fake timers cover the long waits.
 */
import { afterEach, expect, it, vi } from 'vitest'
import { choosePictures } from './choose'

const picture = new File(['x'], 'a.jpg')

/** Closes the open file picker with these files selected. Leave out `event` for a cancel on an old phone, which fires none. */
function close(files: File[], event?: 'change' | 'cancel') {
  const input = document.querySelector('input')!
  Object.defineProperty(input, 'files', { value: files })
  if (event)
    input.dispatchEvent(new Event(event))
}

afterEach(() => void vi.useRealTimers())

it('returns at most `count` of the selected pictures, or [] after a cancel', async () => {
  const several = choosePictures({ count: 2 })
  close([picture, picture, picture], 'change')
  expect(await several).toHaveLength(2)
  expect(document.body.textContent).toContain('后面的 1 张没有添加')

  const none = choosePictures()
  close([], 'cancel')
  expect(await none).toEqual([])
})

it('returns [] after a cancel on old phones too, although they fire no event', async () => {
  vi.useFakeTimers()
  const first = choosePictures()
  // `pick` listens for touches only after 1000 ms, so an earlier `pointerdown` would go unnoticed.
  await vi.advanceTimersByTimeAsync(1500)
  close([])
  dispatchEvent(new Event('pointerdown'))
  await vi.advanceTimersByTimeAsync(30_000)
  expect(await first).toEqual([])
})

it('returns pictures that the phone hands over only after the user has touched the page or opened the picker again', async () => {
  vi.useFakeTimers()
  const slow = choosePictures()
  await vi.advanceTimersByTimeAsync(1500)
  dispatchEvent(new Event('pointerdown'))
  await vi.advanceTimersByTimeAsync(5000)
  const next = choosePictures()
  // Two inputs are in the document now. `close` finds the older one, as new inputs are appended at
  // the end, so the picture goes to `slow`.
  close([picture], 'change')
  expect(await slow).toEqual([picture])
  close([], 'cancel')
  expect(await next).toEqual([])
})
