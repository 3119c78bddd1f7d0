import type { ComponentPublicInstance, SetupContext, VNode } from 'vue'
import { Tab } from 'vant/es'
import { useTabStatus } from 'vant/es/composables/use-tab-status'
import { cloneVNode, defineComponent, getCurrentInstance, h, inject, nextTick, onMounted, watch } from 'vue'
import { pageKey } from './page-hooks'
import 'vant/es/tab/style/index'

interface Own extends ComponentPublicInstance { renderTitle: (onClick: unknown) => VNode }

const { setup } = Tab as unknown as { setup: (props: object, context: SetupContext) => unknown }

/** The strips that have shown a tab: only the next one takes another's place. */
const opened = new WeakSet<Element>()

/** What a tab holds. All tabs scroll with one page: each gets its own place back, and begins at its top. */
const TabContent = defineComponent((_, { slots }) => {
  const { proxy } = getCurrentInstance()!
  const isShown = useTabStatus()!
  const scroller = inject(pageKey, undefined)?.scroller
  const panel = () => proxy!.$el.parentElement as HTMLElement
  let place = 0

  /** How much of the tab has gone below the strip, in px. */
  function gone() {
    panel().style.transform = ''
    return panel().closest('.van-tabs')!.firstElementChild!.getBoundingClientRect().bottom - panel().getBoundingClientRect().top
  }

  function restore() {
    const strip = panel().closest('.van-tabs')!
    if (!opened.has(strip))
      return void opened.add(strip)
    const now = gone()
    if (now > 0 || place > 0)
      scroller?.value?.scrollBy(0, place - now)
  }

  /** While tabs are swiped the one beside is in sight, and must not jump when it is let go. */
  function lieBeside() {
    if (!isShown.value && panel().closest('.van-swipe'))
      panel().style.transform = `translateY(${Math.max(0, gone()) - place}px)`
  }

  onMounted(() => {
    panel().closest('.van-swipe')?.addEventListener('touchstart', lieBeside, { passive: true })
    // The tab itself is shown last of all.
    if (isShown.value)
      nextTick(restore)
  })
  watch(isShown, now => now ? nextTick(restore) : requestAnimationFrame(lieBeside))
  // Before the other tab takes the room.
  watch(isShown, now => now || (place = Math.max(0, gone())), { flush: 'sync' })
  return () => slots.default?.()
})

/** `<van-tab>`. In a bare strip of tabs Vant's own names a panel that is not there, which misleads those who have the screen read to them. */
export default {
  ...Tab,
  setup(props: object, context: SetupContext) {
    const { slots } = context
    const content = () => h(TabContent, null, slots.default)
    const render = setup(props, { ...context, slots: new Proxy(slots, { get: (_, name: string) => name === 'default' && slots.default ? content : slots[name] }) })
    const own = getCurrentInstance()!.proxy as Own
    const { renderTitle } = own
    if (!slots.default)
      own.renderTitle = onClick => cloneVNode(renderTitle(onClick), { controls: undefined })
    return render
  },
} as typeof Tab
