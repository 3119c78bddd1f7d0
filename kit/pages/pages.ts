import { watch } from 'vue'
import { createStack } from './stack'

export const stack = createStack()
export const { pages } = stack

/**
 * Call `const hasLeft = noteLeaving()` before an `await`: afterwards `hasLeft()` tells whether the user has left the
 * page. Check that before you open a page, ask a question or dial a number.
 */
export function noteLeaving() {
  let isLeft = false
  watch(stack.top, () => isLeft = true, { once: true, flush: 'sync' })
  return () => isLeft
}

/** Scrolls the top page to `top` px, without animation. */
export function scrollPage(top: number) {
  stack.top.value?.scroller.value?.scrollTo(0, top)
}
