import type { InjectionKey } from 'vue'
import type { Page } from './stack'
import { inject, onBeforeMount, onBeforeUnmount, watch } from 'vue'

export const pageKey: InjectionKey<Page> = Symbol('page')
export const layerKey: InjectionKey<HTMLElement> = Symbol('layer')

/**
 * The page that contains the component, even if another page is on top. Check `shown` before navigating after a slow call:
 * the user may have left the page.
 */
export function usePage(): Pick<Page, 'route' | 'query' | 'shown'> {
  return injectPage()
}

/** Called each time the page becomes the top one; the first time after its setup and before its first render. */
export function onShow(fn: () => unknown) {
  const { shown } = injectPage()
  onBeforeMount(() => shown.value ? fn() : undefined)
  watch(shown, now => now ? fn() : undefined, { flush: 'sync' })
}

export function onHide(fn: () => unknown) {
  watch(injectPage().shown, now => now ? undefined : fn(), { flush: 'sync' })
}

/** For the `teleport` prop of a popup: a layer above the page's content, which the next page covers. */
export const usePageLayer = () => inject(layerKey, undefined) ?? '#app'

/** `fn` returns true to prevent going back. */
export function onBackPress(fn: () => unknown) {
  const { backPress } = injectPage()
  backPress.add(fn)
  onBeforeUnmount(() => backPress.delete(fn))
}

export function onPageScroll(fn: (top: number) => unknown) {
  onScroller((scroller) => {
    const report = () => fn(scroller.scrollTop)
    scroller.addEventListener('scroll', report, { passive: true })
    return () => scroller.removeEventListener('scroll', report)
  })
}

/** The end of the page counts as reached this many px before it. */
const endMargin = 50

/** Called once each time the user comes near the end of the page, and again if new content does not fill the screen. */
export function onReachBottom(fn: () => unknown) {
  onScroller((scroller) => {
    let reachedAt: number | undefined
    let frame = 0
    const check = () => {
      frame = 0
      const end = scroller.scrollHeight
      if (scroller.scrollTop + scroller.clientHeight < end - endMargin) {
        reachedAt = undefined
      }
      else if (reachedAt === undefined || Math.abs(end - reachedAt) > endMargin) {
        reachedAt = end
        fn()
      }
    }
    const checkSoon = () => frame ||= requestAnimationFrame(check)
    const changes = new MutationObserver(checkSoon)
    changes.observe(scroller, { childList: true, subtree: true })
    scroller.addEventListener('scroll', checkSoon, { passive: true })
    checkSoon()
    return () => {
      cancelAnimationFrame(frame)
      changes.disconnect()
      scroller.removeEventListener('scroll', checkSoon)
    }
  })
}

/** Waits for the page's scrolling element, which exists only after `<Page>` is mounted: later than the components in it. */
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
