import type { Ref } from 'vue'
import { useTabStatus } from 'vant/es/composables/use-tab-status'
import { inject, nextTick, onMounted, watch } from 'vue'
import { pageKey } from './pages/page-hooks'

/** Lists on tabs scroll with one page: each gets its own place back. A list that is opened anew begins at its first row. */
export function useOwnPlace(list: Readonly<Ref<HTMLElement | null>>) {
  const isShown = useTabStatus()
  const scroller = inject(pageKey)?.scroller
  let place = 0
  if (!isShown)
    return

  /** How much of the list has gone below the strip of tabs, in px. */
  const gone = () => list.value!.closest('.van-tabs')!.firstElementChild!.getBoundingClientRect().bottom - list.value!.getBoundingClientRect().top

  function restore() {
    const now = gone()
    if (now > 0 || place > 0)
      scroller?.value?.scrollBy(0, place - now)
  }

  // The tab itself is shown last of all.
  onMounted(() => nextTick(restore))
  watch(isShown, now => now && nextTick(restore))
  // Before the other list takes the room.
  watch(isShown, now => now || (place = Math.max(0, gone())), { flush: 'sync' })
}
