import { getCurrentInstance, watch } from 'vue'
import { isRecord, isSame } from '../records'

/** In ms: long enough for the second of two hasty taps. */
const moment = 300
/** What a tap may hit; a text or a picture in a row stands for the row. */
const rows = '.van-cell, .list-row, tr'
const targets = `button, a, .van-overlay, ${rows}`

/** The last tap, until something has moved: its place, and what lay there. */
let tap: { x: number, y: number, target?: Element, meaning?: string } | undefined

const timers = new WeakMap<HTMLElement, ReturnType<typeof setTimeout>>()
/** What rests until a finger has paused, and until when. */
let resting: { elements: HTMLElement[], end: number } = { elements: [], end: 0 }

let pageTimer: ReturnType<typeof setTimeout>
const pageRests = 'page-rests'

/** Whoever goes back several pages taps in a row: a new page rests but once, and shorter. It can be scrolled at once. */
export function restPage() {
  clearTimeout(pageTimer)
  document.body.classList.add(pageRests)
  pageTimer = setTimeout(() => document.body.classList.remove(pageRests), 250)
  tap = undefined
}

/** What has just appeared or moved takes no tap for a moment: the finger was on its way to something else. */
function rest(...elements: HTMLElement[]) {
  // No animation of the style: older iPhones have none for it.
  for (const element of elements) {
    clearTimeout(timers.get(element))
    element.style.pointerEvents = 'none'
    timers.set(element, setTimeout(() => element.style.pointerEvents = '', moment))
  }
  tap = undefined
  resting = { elements, end: Date.now() + moment }
}

/** Has all rest that comes under the finger, and the whole screen when a sheet or a dialog opens or closes. */
export function watchTaps() {
  document.addEventListener('click', ({ target, detail, clientX: x, clientY: y }) => {
    // Who taps on and on has not looked yet.
    if (Date.now() < resting.end && resting.elements.some(element => (target as Node).contains(element)))
      rest(...resting.elements)
    // Keys and screen readers have no finger on the screen. A tap on a page that rests has hit nothing, and begins no new rest.
    else if (!document.body.classList.contains(pageRests))
      tap = detail ? { x, y, ...lyingAt(x, y) } : undefined
  }, true)
  document.addEventListener('scroll', () => tap = undefined, { capture: true, passive: true })
  document.addEventListener('animationstart', event => (event.target as Element).matches('.van-overlay') && rest(document.body))
  new MutationObserver(look).observe(document.body, { subtree: true, childList: true, characterData: true, attributeFilter: ['style'] })
}

function look() {
  if (!tap)
    return
  const { target, meaning } = lyingAt(tap.x, tap.y)
  // A button that is busy takes no tap anyway, and is then itself again.
  if (target && !target.matches('.van-button--loading') && (target !== tap.target || meaning !== tap.meaning))
    rest(target.closest<HTMLElement>(rows) ?? target)
}

/** Of a button also what it says: "上架" has turned into "下架". Figures may change, as a count does. */
function lyingAt(x: number, y: number) {
  const target = document.elementFromPoint(x, y)?.closest<HTMLElement>(targets) ?? undefined
  return { target, meaning: target?.matches('button') ? target.textContent!.replace(/[\d\s]/g, '') : undefined }
}

/** Whether a row stands where another stood. One that has only changed has not moved. */
export function haveMoved(before: unknown, now: unknown): boolean {
  if (!Array.isArray(before) || !Array.isArray(now))
    return isRecord(before) && isRecord(now) && Object.keys(now).some(key => haveMoved(before[key], now[key]))
  const at = now.findIndex((row, index) => !isSame(row, before[index]))
  return at >= 0 && at < before.length
    && (now.length !== before.length || before.some(row => isSame(row, now[at])) || now.some(row => isSame(row, before[at])))
}

/** For a component that shows rows: when they have moved up or down, they rest with all that follows them. */
export function useRestingRows(rows: () => unknown) {
  const { proxy } = getCurrentInstance()!
  watch(rows, (now, before) => {
    if (!haveMoved(before, now))
      return
    const following: HTMLElement[] = []
    for (let node: Node | null = proxy!.$el; node; node = node.nextSibling)
      node instanceof HTMLElement && following.push(node)
    rest(...following)
  }, { flush: 'post' })
}
