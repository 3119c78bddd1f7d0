import type { ComponentPublicInstance, SetupContext, VNode } from 'vue'
import { Tab } from 'vant/es'
import { useTabStatus } from 'vant/es/composables/use-tab-status'
import {
  cloneVNode,
  defineComponent,
  getCurrentInstance,
  h,
  inject,
  nextTick,
  onMounted,
  watch,
  watchPostEffect,
} from 'vue'
import { pageKey } from './page-hooks'
import 'vant/es/tab/style/index'

interface TabInstance extends ComponentPublicInstance { renderTitle: (onClick: unknown) => VNode }

const { setup } = Tab as unknown as { setup: (props: object, context: SetupContext) => unknown }

/** The tab bars that have already shown a tab. The first tab that a tab bar shows has no scroll position to restore. */
const usedTabBars = new WeakSet<Element>()

/** A tab's content. All tabs share the page's scroll position, so each saves its own and restores it when shown. */
const TabContent = defineComponent((_, { slots }) => {
  const { proxy } = getCurrentInstance()!
  const isShown = useTabStatus()!
  const scroller = inject(pageKey, undefined)?.scroller
  const panel = () => proxy!.$el.parentElement as HTMLElement
  let savedOffset = 0

  /** How far the tab's content is scrolled under the tab bar, in px. */
  function currentOffset() {
    panel().style.transform = ''
    return panel().closest('.van-tabs')!.firstElementChild!.getBoundingClientRect().bottom
      - panel().getBoundingClientRect().top
  }

  function restore() {
    const tabBar = panel().closest('.van-tabs')!
    if (!usedTabBars.has(tabBar))
      return void usedTabBars.add(tabBar)
    const now = currentOffset()
    if (now > 0 || savedOffset > 0)
      scroller?.value?.scrollBy(0, savedOffset - now)
  }

  /**
   * While the user swipes, the neighbouring tab is already visible. Show it at its saved scroll position, so that it
   * does not jump when it becomes the current tab.
   */
  function alignNeighbour() {
    if (!isShown.value && panel().closest('.van-swipe'))
      panel().style.transform = `translateY(${Math.max(0, currentOffset()) - savedOffset}px)`
  }

  onMounted(() => {
    panel().closest('.van-swipe')?.addEventListener('touchstart', alignNeighbour, { passive: true })
    // Restore the position later: Vant makes the tab visible only after this hook.
    if (isShown.value)
      nextTick(restore)
  })
  // Otherwise the Tab key would move the focus into another tab, and the browser would scroll its content into view.
  watchPostEffect(() => panel().inert = !isShown.value)
  watch(isShown, now => now ? nextTick(restore) : requestAnimationFrame(alignNeighbour))
  // `sync`: save the scroll position before Vue replaces this tab's content with that of the next tab.
  watch(isShown, now => now || (savedOffset = Math.max(0, currentOffset())), { flush: 'sync' })
  return () => slots.default?.()
})

/**
 * Replaces `<van-tab>`, to restore the scroll position of each tab. Also removes `aria-controls` from the title of a
 * tab without content: it refers to a panel that does not exist, which misleads screen readers.
 */
export default {
  ...Tab,
  setup(props: object, context: SetupContext) {
    const { slots } = context
    const content = () => h(TabContent, null, slots.default)
    const ownSlots = new Proxy(slots, {
      get: (_, name: string) => name === 'default' && slots.default ? content : slots[name],
    })
    const render = setup(props, { ...context, slots: ownSlots })
    const tab = getCurrentInstance()!.proxy as TabInstance
    const { renderTitle } = tab
    if (!slots.default)
      tab.renderTitle = onClick => cloneVNode(renderTitle(onClick), { controls: undefined })
    return render
  },
} as typeof Tab
