/*
 * Checks which changes on the screen make elements ignore taps, and for how long. Most tests click
 * once, change the DOM and then look at the `pointer-events` style that the observer of
 * `watchTaps` has set. They replace `document.elementFromPoint`, as its answer decides what counts
 * as lying under the finger. The listeners and the module's state outlast a test, so each of these
 * tests begins with a click that sets the watched tap anew.
 */
import { expect, it, vi } from 'vitest'
import { haveMoved, pausePage, watchTaps } from './pause-taps'

const [apples, pears, plums] = ['苹果', '梨', '李子'].map((name, count) => ({ name, count }))

// The first index at which the rows differ decides. With the changed pears on top, index 0 differs
// and the old first row, apples, is still in the new list: moved. With only a new count for
// apples, neither differing row occurs in the other list: not moved. Rows added below differ only
// past the end of the old list.
it.each([
  ['a row has been removed', [apples, pears, plums], [pears, plums], true],
  ['a row has been added above', [apples, pears], [plums, apples, pears], true],
  ['a changed row has moved to the top', [apples, pears], [{ ...pears, count: 9 }, apples], true],
  ['rows inside an object have been swapped', { list: [apples, pears] }, { list: [pears, apples] }, true],
  ['a count has changed', [apples, pears], [{ ...apples, count: 9 }, pears], false],
  ['rows have been added below', [apples], [{ ...apples }, pears, plums], false],
  ['the last row has been removed', [apples, pears], [apples], false],
  ['the first rows have been loaded', undefined, [apples, pears], false],
])('tells whether rows have moved when %s', (_, before, now, moved) => {
  expect(haveMoved(before, now)).toBe(moved)
})

it('ignores taps on every cell of a table row that has just replaced the tapped row', async () => {
  const fill = (name: string) => document.body.innerHTML = `<table><tr><td><button>${name}</button></td><td>3</td></tr></table>`
  watchTaps()
  for (const tapped of ['button', 'td:last-child']) {
    fill('省')
    document.elementFromPoint = () => document.querySelector(tapped)
    document.querySelector(tapped)!.dispatchEvent(new MouseEvent('click', { bubbles: true, detail: 1 }))
    fill('县')
    // Mutation observers report in a microtask, so they have run before this timer fires.
    await new Promise(resolve => setTimeout(resolve))
    expect(document.querySelector('tr')!.style.pointerEvents).toBe('none')
  }
})

it('ignores a touch on a row that has just appeared, although the browser then clicks the row beside it, but not a touch between them', async () => {
  document.body.innerHTML = '<ul><li class="list-row">省</li><li class="list-row">市</li></ul>'
  const [tapped, beside] = document.querySelectorAll('li')
  const open = vi.fn()
  beside!.addEventListener('click', open)
  watchTaps()
  function touch(clicked: Element, clientY = 40) {
    // The touch comes first because it records whether a paused element lies under the finger. The
    // click only reads and resets that.
    document.dispatchEvent(Object.assign(new Event('touchstart'), { touches: [{ clientX: 50, clientY }] }))
    clicked.dispatchEvent(new MouseEvent('click', { bubbles: true, detail: 1 }))
  }
  document.elementFromPoint = () => tapped!
  touch(tapped!)

  const row = document.createElement('li')
  row.className = 'list-row'
  // The pause compares the touch with this rectangle: a touch at y = 40 is inside it, one at 53 is
  // below its bottom edge of 50.
  row.getBoundingClientRect = () => new DOMRect(0, 0, 100, 50)
  // A browser finds no element that ignores taps.
  document.elementFromPoint = () => row.style.pointerEvents ? row.parentElement : row
  tapped!.replaceWith(row)
  await new Promise(resolve => setTimeout(resolve))
  // The click's target is the neighbour, which is not paused itself. Only the preceding touch
  // shows that the finger was on the new row.
  touch(beside!)
  expect(open).not.toHaveBeenCalled()
  touch(beside!, 53)
  expect(open).toHaveBeenCalledOnce()
})

it.each([
  ['a button that adds a favourite, and now removes it', () => document.querySelector('button')!.setAttribute('aria-pressed', 'true'), '#favourite'],
  ['the picture that has taken the place of a deleted one', () => document.querySelector('button')!.replaceWith(document.querySelector('.picture-tile')!), '.picture-tile'],
])('ignores taps on %s', async (_, change, paused) => {
  document.body.innerHTML = '<button id="favourite" aria-pressed="false">收藏</button><div class="picture-tile"><button>删除图片</button></div>'
  watchTaps()
  // Looked up at each call: after the deletion, this finds the delete button inside the tile, and
  // the pause then covers the whole tile as its row.
  document.elementFromPoint = () => document.querySelector('button')
  document.querySelector('button')!.dispatchEvent(new MouseEvent('click', { bubbles: true, detail: 1 }))
  change()
  await new Promise(resolve => setTimeout(resolve))
  expect(document.querySelector<HTMLElement>(paused)!.style.pointerEvents).toBe('none')
})

it('ignores taps after an overlay has appeared under the finger, but not all taps of a user who taps every 400 ms', async () => {
  vi.useFakeTimers()
  const closeMenu = vi.fn()
  document.body.innerHTML = '<button>我有地</button>'
  watchTaps()
  document.elementFromPoint = () => document.body.lastElementChild
  document.querySelector('button')!.dispatchEvent(new MouseEvent('click', { bubbles: true, detail: 1 }))
  document.body.insertAdjacentHTML('beforeend', '<div class="van-overlay"></div>')
  await vi.advanceTimersByTimeAsync(400)
  expect(document.body.style.pointerEvents).toBe('none')
  // A menu closes at a tap outside of it, but not at an ignored tap.
  document.addEventListener('click', closeMenu, { once: true })
  // This tap, 400 ms into a pause of 450 ms, moves its end to 400 + 300 = 700 ms. So the screen is
  // still paused at 600 ms but not at 800 ms.
  document.documentElement.dispatchEvent(new MouseEvent('click', { bubbles: true, detail: 1 }))
  expect(closeMenu).not.toHaveBeenCalled()
  await vi.advanceTimersByTimeAsync(200)
  expect(document.body.style.pointerEvents).toBe('none')
  await vi.advanceTimersByTimeAsync(200)
  expect(document.body.style.pointerEvents).toBe('')
  vi.useRealTimers()
})

it('accepts taps on a changed button again when the pause ends', async () => {
  vi.useFakeTimers()
  document.body.innerHTML = '<div class="chips"><button aria-pressed="false">农户</button></div>'
  const button = document.querySelector('button')!
  watchTaps()
  // A browser also finds no element that ignores taps.
  document.elementFromPoint = () => button.style.pointerEvents ? button.parentElement : button
  button.dispatchEvent(new MouseEvent('click', { bubbles: true, detail: 1 }))
  button.setAttribute('aria-pressed', 'true')
  await vi.advanceTimersByTimeAsync(440)
  expect(button.style.pointerEvents).toBe('none')
  // Ending the pause changes the button's style, which triggers the observer again. The button is
  // then found where its parent was found before, but the watch has expired together with the
  // pause, so no second pause starts.
  await vi.advanceTimersByTimeAsync(20)
  expect(button.style.pointerEvents).toBe('')
  vi.useRealTimers()
})

it('ignores taps on a new page until it has been on the screen for a moment, however long the phone needs to draw it', () => {
  vi.useFakeTimers()
  const frame = vi.spyOn(window, 'requestAnimationFrame').mockReturnValue(1)
  pausePage()
  vi.advanceTimersByTime(1000)
  expect(document.body.className).toContain('page-paused')
  // Runs the held-back frame callback by hand. Only now do the 450 ms begin, so the class is still
  // there after 400 ms and gone after 460 ms.
  frame.mock.lastCall![0](0)
  vi.advanceTimersByTime(400)
  expect(document.body.className).toContain('page-paused')
  vi.advanceTimersByTime(60)
  expect(document.body.className).toBe('')
  frame.mockRestore()
  vi.useRealTimers()
})
