import { watch } from 'vue'
import { createStack } from './stack'

export const stack = createStack()
export const { pages } = stack

/** `const hasLeft = noteLeaving()` before a wait: what would open, ask or dial after it does so only for who has stayed on his page. */
export function noteLeaving() {
  let isLeft = false
  watch(stack.top, () => isLeft = true, { once: true, flush: 'sync' })
  return () => isLeft
}

/** Scrolls the top page to a place (px), without motion. */
export function scrollPage(top: number) {
  stack.top.value?.scroller.value?.scrollTo(0, top)
}
