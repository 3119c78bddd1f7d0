import type { Ref } from 'vue'
import { inject, onBeforeUnmount, watch } from 'vue'
import { pageKey } from '../pages/page-hooks'

/** While `open` is true, the back key closes the sheet and not the page. */
export function useBackToClose(open: Ref<boolean>) {
  const backPress = inject(pageKey, undefined)?.backPress

  function close() {
    open.value = false
    return true
  }

  watch(open, isOpen => isOpen ? backPress?.add(close) : backPress?.delete(close), { immediate: true })
  onBeforeUnmount(() => backPress?.delete(close))
}
