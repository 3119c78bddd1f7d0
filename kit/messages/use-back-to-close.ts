import type { Ref } from 'vue'
import { inject, onBeforeUnmount, watch } from 'vue'
import { pageKey } from '../pages/page-hooks'

/** For a sheet, menu or dialog: while `open` is true, the back key sets it to false instead of closing the page. */
export function useBackToClose(open: Ref<boolean>) {
  const backPress = inject(pageKey, undefined)?.backPress

  function close() {
    open.value = false
    return true
  }

  watch(open, isOpen => isOpen ? backPress?.add(close) : backPress?.delete(close), { immediate: true })
  onBeforeUnmount(() => backPress?.delete(close))
}
