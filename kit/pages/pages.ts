import { createStack } from './stack'

export const stack = createStack()
export const { pages } = stack

/** Scrolls the top page to a place (px), without motion. */
export function scrollPage(top: number) {
  stack.top.value?.scroller.value?.scrollTo(0, top)
}
