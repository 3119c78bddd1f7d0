import type { InjectionKey } from 'vue'
import type { Page } from './stack'
import { inject, onBeforeMount, onBeforeUnmount, watch } from 'vue'

export const pageKey: InjectionKey<Page> = Symbol('page')
export const layerKey: InjectionKey<HTMLElement> = Symbol('layer')

/**
 * The page in which a component stands, whatever is on top.
 * A page that moves on after a slow call asks `shown` first: the user may have left it meanwhile.
 */
export function usePage(): Pick<Page, 'route' | 'query' | 'shown'> {
  return injectPage()
}

/** Each time the page becomes the top one, the first time between its setup and its first drawing. */
export function onShow(fn: () => unknown) {
  const { shown } = injectPage()
  onBeforeMount(() => shown.value ? fn() : undefined)
  watch(shown, now => now ? fn() : undefined, { flush: 'sync' })
}

export function onHide(fn: () => unknown) {
  watch(injectPage().shown, now => now ? undefined : fn(), { flush: 'sync' })
}

/** For `teleport` of a popup: above all of its page, and covered with it by the next one. */
export const usePageLayer = () => inject(layerKey, undefined) ?? '#app'

/** Answer true to keep the page when the user goes back. */
export function onBackPress(fn: () => unknown) {
  const { backPress } = injectPage()
  backPress.add(fn)
  onBeforeUnmount(() => backPress.delete(fn))
}

export function onPageScroll(fn: (top: number) => unknown) {
  onScroller((scroller) => {
    const tell = () => fn(scroller.scrollTop)
    scroller.addEventListener('scroll', tell, { passive: true })
    return () => scroller.removeEventListener('scroll', tell)
  })
}

/** So near the end (px), the end counts as reached. */
const nearness = 50

/** Once each time the page's end comes near, also when new content leaves the end in sight. */
export function onReachBottom(fn: () => unknown) {
  onScroller((scroller) => {
    let reachedAt: number | undefined
    let frame = 0
    const look = () => {
      frame = 0
      const end = scroller.scrollHeight
      if (scroller.scrollTop + scroller.clientHeight < end - nearness) {
        reachedAt = undefined
      }
      else if (reachedAt === undefined || Math.abs(end - reachedAt) > nearness) {
        reachedAt = end
        fn()
      }
    }
    const lookSoon = () => frame ||= requestAnimationFrame(look)
    const changes = new MutationObserver(lookSoon)
    changes.observe(scroller, { childList: true, subtree: true })
    scroller.addEventListener('scroll', lookSoon, { passive: true })
    lookSoon()
    return () => {
      cancelAnimationFrame(frame)
      changes.disconnect()
      scroller.removeEventListener('scroll', lookSoon)
    }
  })
}

/** The scroller is there once the page's <Page> is mounted: later than the components in it. */
function onScroller(listen: (scroller: HTMLElement) => () => void) {
  watch(injectPage().scroller, (scroller, _, onCleanup) => {
    if (scroller)
      onCleanup(listen(scroller))
  }, { immediate: true })
}

function injectPage() {
  const page = inject(pageKey)
  if (!page)
    throw new Error('Page hooks work inside a page only')
  return page
}
