import { ref, watch } from 'vue'
import { onShow, usePage } from '../pages/page-hooks'
import { storage } from '../storage'

const requests = ref(0)

/** Makes the previous page run its `onRefresh` function when the user goes back, for example to reload its list. */
export function askRefresh(key = 'isDoRefresh') {
  storage.set(key, 1)
  requests.value++
}

/**
 * Calls `refresh` when the user comes back to the page after `askRefresh`. If they are already back when `askRefresh`
 * is called, calls `refresh` at once.
 */
export function onRefresh(refresh: () => unknown, key = 'isDoRefresh') {
  const { shown } = usePage()
  function refreshIfAsked() {
    if (!shown.value || Number(storage.get(key)) !== 1)
      return
    storage.remove(key)
    refresh()
  }
  onShow(refreshIfAsked)
  watch(requests, refreshIfAsked)
}
