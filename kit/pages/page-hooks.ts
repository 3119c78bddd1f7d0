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

/** Calls `fn` each time the page is shown: before its first render, and whenever the user comes back to it. */
export function onShow(fn: () => unknown) {
  const { shown } = injectPage()
  onBeforeMount(() => shown.value ? fn() : undefined)
  watch(shown, now => now ? fn() : undefined, { flush: 'sync' })
}

export function onHide(fn: () => unknown) {
  watch(injectPage().shown, now => now ? undefined : fn(), { flush: 'sync' })
}

/** For the `teleport` prop of a popup: a layer that lies above the page's content, but below the next page. */
export const usePageLayer = () => inject(layerKey, undefined) ?? '#app'

/** Calls `fn` when the user presses the back key or the back arrow. If `fn` returns true, the page stays open. */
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

/** In px: a page that is scrolled this close to its end counts as scrolled to the end. */
const endMargin = 50

/** Calls `fn` once each time the user comes near the end of the page, and again if new content does not fill the screen. */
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

/** Calls `listen` as soon as the page's scrolling element exists: `<Page>` is mounted later than the components in it. */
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
