import type { InjectionKey } from 'vue'
import type { Page } from './stack'
import { inject, onBeforeMount, onBeforeUnmount, watch } from 'vue'

export const pageKey: InjectionKey<Page> = Symbol('page')
export const layerKey: InjectionKey<HTMLElement> = Symbol('layer')

/**
 * The page that contains the component, even if another page is on top. Check `shown` before navigating after a slow
 * call: the user may have left the page.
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
  // The page's scrolling element does not exist yet: `<Page>` is mounted later than the components in it.
  watch(injectPage().scroller, (scroller, _, onCleanup) => {
    if (!scroller)
      return
    const report = () => fn(scroller.scrollTop)
    scroller.addEventListener('scroll', report, { passive: true })
    onCleanup(() => scroller.removeEventListener('scroll', report))
  }, { immediate: true })
}

function injectPage() {
  const page = inject(pageKey)
  if (!page)
    throw new Error('Page hooks work inside a page only')
  return page
}
