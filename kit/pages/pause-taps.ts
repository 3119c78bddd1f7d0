import type { Page } from './stack'
import { getCurrentInstance, watch } from 'vue'
import { isRecord, isSame } from '../records'

/*
 * Ignores taps that would hit something else than the user was aiming at.
 *
 * The screen may change just before a tap, or between the two taps of a double tap: a list reloads and another row lies
 * under the finger, a dialog opens, or the button "上架" (put on sale) has become "下架" (withdraw). So whatever has just
 * appeared or moved ignores taps for a moment:
 * - a new page (`pausePage`);
 * - an element that has appeared where the last tap was, and the whole screen when a popup opens or
 *   closes (`watchTaps`);
 * - the whole screen when a write finds changed data, which the user has to check first (`useWrite`);
 * - rows that have moved up or down, with everything below them (`usePausedRows`).
 *
 * The second tap of a double tap hits the same place as the first. So when the whole screen ignores taps, a tap
 * elsewhere ends that early (`resumeScreen`). Rows that have moved ignore taps in any place, because a tap there would
 * hit the wrong row.
 */

/** In ms: longer than the time between the two taps of a slow double tap. */
const pauseTime = 450
/**
 * In ms: how long the pause lasts at least after a further tap. It is shorter than `pauseTime`, so that a user who taps
 * every 400 ms gets through.
 */
const furtherPauseTime = 300
/**
 * In ms: how long the back arrow of a new page ignores taps. It is shorter because the user may go back several pages
 * in a row. But on a page with a form, the arrow ignores them for `pauseTime`: a slow double tap on it would close that
 * page too, and discard what the user has typed.
 */
const backPauseTime = 250
/** In ms: how long the screen ignores taps elsewhere. Such an early tap was probably aimed at what was there before. */
const elsewherePauseTime = { page: 250, popup: 320 }
/** In px: a tap this far from the last one is not the second tap of a double tap. */
const elsewhereDistance = 60
/**
 * Rows of lists, forms and tables, and what else is ignored as a whole. A tap on a text or picture inside a row counts
 * as a tap on the row. Each chip of a form is a row of its own, so that the user can quickly tap several.
 */
const rows = '.van-cell, .list-row, tr, .picture-tile, .chips button'
const targets = `button, a, .van-overlay, ${rows}`

/**
 * The position of the last tap and the element there, which is checked until the time `end`. Undefined after the user
 * has scrolled or typed: the next tap is then not the second one of a double tap.
 */
let watchedTap: { x: number, y: number, target?: Element, meaning?: string, end: number } | undefined
/** Whether the finger has touched an element that ignores taps. It is checked and reset at the click. */
let hasTouchedPaused = false
/** The position of the last tap that the app has not ignored. */
let acceptedTap = { x: Infinity, y: Infinity }
/** The time from which a tap elsewhere ends the pause of the whole screen. */
let elsewhereFrom = 0

const timers = new WeakMap<HTMLElement, ReturnType<typeof setTimeout>>()
/** The elements that were last made to ignore taps, and until when they do. */
let paused: { elements: HTMLElement[], end: number } = { elements: [], end: 0 }

let pageFrame = 0
let pageTimers: ReturnType<typeof setTimeout>[] = []
const pausedPageClass = 'page-paused'
const pausedBackClass = 'back-paused'

/**
 * Ignores taps for a moment after another page has appeared. Further taps do not extend the pause. The page can be
 * scrolled at once.
 */
export function pausePage(page?: Page) {
  const { classList } = document.body
  const hasForm = page?.scroller.value?.querySelector('.van-form')
  cancelAnimationFrame(pageFrame)
  pageTimers.forEach(clearTimeout)
  classList.add(pausedPageClass, pausedBackClass)
  elsewhereFrom = Infinity
  watchedTap = undefined
  // Start to count when the page has been drawn: on a slow phone, this may take longer than the pause.
  pageFrame = requestAnimationFrame(() => pageTimers = [setTimeout(() => {
    elsewhereFrom = Date.now() + elsewherePauseTime.page
    pageTimers = [
      setTimeout(() => classList.remove(pausedBackClass), hasForm ? pauseTime : backPauseTime),
      setTimeout(() => classList.remove(pausedPageClass), pauseTime),
    ]
  })])
}

/** Ignores taps for a moment after a popup has opened or closed, or after a change in its data has stopped a write. */
export function pauseScreen() {
  elsewhereFrom = Date.now() + elsewherePauseTime.popup
  pauseTaps([document.body])
}

function isElsewhere({ clientX, clientY }: Touch | MouseEvent) {
  return Math.hypot(clientX - acceptedTap.x, clientY - acceptedTap.y) > elsewhereDistance
}

/**
 * While the whole screen ignores taps, they hit the root element. Vant would take them for taps outside of a menu, and
 * close the menu that the first tap of a double tap has opened.
 */
function hideFromMenus(event: Event) {
  if (document.body.style.pointerEvents && event.target === document.documentElement)
    event.stopPropagation()
}

/** Called when the finger touches the screen, so that the tap already hits the button under it. */
function resumeScreen({ touches: [touch] }: TouchEvent) {
  if (Date.now() < elsewhereFrom || !isElsewhere(touch!))
    return
  document.body.classList.remove(pausedPageClass, pausedBackClass)
  document.body.style.pointerEvents = ''
}

function pauseTaps(elements: HTMLElement[], end = Date.now() + pauseTime) {
  // Use timers: a CSS animation of `pointer-events` does not work on older iPhones.
  for (const element of elements) {
    clearTimeout(timers.get(element))
    element.style.pointerEvents = 'none'
    timers.set(element, setTimeout(() => element.style.pointerEvents = '', end - Date.now()))
  }
  watchedTap = undefined
  paused = { elements, end }
}

/**
 * Whether an element that ignores taps is at this position. `elementFromPoint` finds only what is behind it, such as
 * the list behind a row.
 */
function isPausedAt({ clientX: x, clientY: y }: Touch) {
  const behind = document.elementFromPoint(x, y)
  return Date.now() < paused.end && paused.elements.some((element) => {
    const { left, right, top, bottom } = element.getBoundingClientRect()
    return behind?.contains(element) && x >= left && x <= right && y >= top && y <= bottom
  })
}

export function watchTaps() {
  for (const gesture of ['touchstart', 'click'])
    document.addEventListener(gesture, hideFromMenus, { capture: true, passive: true })
  document.addEventListener('touchstart', resumeScreen, { capture: true, passive: true })
  document.addEventListener(
    'touchstart',
    ({ touches: [touch] }) => hasTouchedPaused = isPausedAt(touch!),
    { capture: true, passive: true },
  )
  document.addEventListener('click', (event) => {
    const { target, detail, clientX: x, clientY: y } = event
    const isPaused = Date.now() < paused.end
    // When the finger touches an element that ignores taps, the browser clicks what is behind it or, near its edge, the
    // row beside it. Ignore that click too.
    const isIgnored = isPaused && hasTouchedPaused
    hasTouchedPaused = false
    if (isIgnored) {
      event.preventDefault()
      event.stopPropagation()
    }
    if (isIgnored || (isPaused && paused.elements.some(element => (target as Node).contains(element)))) {
      // A user who still taps has not seen the change: extend the pause. But after a popup, a tap elsewhere is meant.
      if (paused.elements[0] !== document.body || !isElsewhere(event))
        pauseTaps(paused.elements, Math.max(paused.end, Date.now() + furtherPauseTime))
    }
    // While the whole page is paused, a tap hits no button, so don't remember it. Don't remember clicks by keyboard or
    // screen reader either (`detail` is 0): they have no position.
    else if (!document.body.classList.contains(pausedPageClass)) {
      watchedTap = detail ? { x, y, ...targetAt(x, y), end: Infinity } : undefined
      acceptedTap = watchedTap ?? acceptedTap
    }
  }, true)
  // Only the user's own scrolling counts: the browser also scrolls when a page that reloads becomes shorter.
  for (const gesture of ['touchmove', 'wheel', 'input'])
    document.addEventListener(gesture, () => watchedTap = undefined, { capture: true, passive: true })
  document.addEventListener(
    'animationstart',
    event => (event.target as Element).matches('.van-overlay') && pauseScreen(),
  )
  // When the keyboard opens, the page shrinks and its footer rises to where the user has tapped the field.
  addEventListener('resize', checkWatchedTap)
  new MutationObserver(checkWatchedTap).observe(document.body, {
    subtree: true,
    childList: true,
    characterData: true,
    attributeFilter: ['style', 'aria-pressed'],
  })
}

/** If another element, or a button with another text, is now where the last tap was, makes it ignore taps briefly. */
function checkWatchedTap() {
  if (!watchedTap || Date.now() >= watchedTap.end)
    return
  const { x, y } = watchedTap
  const { target, meaning } = targetAt(x, y)
  const isUnchanged = target === watchedTap.target && meaning === watchedTap.meaning
  // Don't pause a loading button: it ignores taps anyway, and becomes the same button again.
  if (!target || target.matches('.van-button--loading') || isUnchanged)
    return
  if (target.matches('.van-overlay'))
    return pauseScreen()
  pauseTaps([target.closest<HTMLElement>(rows) ?? target])
  // The page may still be loading: until the pause ends, a further reply can move another row there.
  watchedTap = { x, y, ...targetAt(x, y), end: paused.end }
}

/**
 * The tap target at this position. `meaning` is the text of a button and whether it is pressed, because the same button
 * may change from "上架" (put on sale) to "下架" (withdraw), or from adding a favourite to removing it. Digits are left
 * out, as a changed count does not change what the button does.
 */
function targetAt(x: number, y: number) {
  const target = document.elementFromPoint(x, y)?.closest<HTMLElement>(targets) ?? undefined
  return {
    target,
    meaning: target?.matches('button')
      ? `${target.textContent!.replace(/[\d\s]/g, '')} ${target.getAttribute('aria-pressed')}`
      : undefined,
  }
}

/** Whether rows have moved up or down. A row that has only changed its content has not moved. */
export function haveMoved(before: unknown, now: unknown): boolean {
  if (!Array.isArray(before) || !Array.isArray(now))
    return isRecord(before) && isRecord(now) && Object.keys(now).some(key => haveMoved(before[key], now[key]))
  const at = now.findIndex((row, index) => !isSame(row, before[index]))
  return at >= 0
    && at < before.length
    && (now.length !== before.length
      || before.some(row => isSame(row, now[at]))
      || now.some(row => isSame(row, before[at])))
}

/** For a component with rows: when they move, the component and everything below it ignore taps for a moment. */
export function usePausedRows(rows: () => unknown) {
  const { proxy } = getCurrentInstance()!
  watch(rows, (now, before) => {
    if (!haveMoved(before, now))
      return
    const following: HTMLElement[] = []
    for (let node: Node | null = proxy!.$el; node; node = node.nextSibling)
      node instanceof HTMLElement && following.push(node)
    pauseTaps(following)
  }, { flush: 'post' })
}
