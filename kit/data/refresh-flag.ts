import { ref, watch } from 'vue'
import { onShow, usePage } from '../pages/page-hooks'
import { storage } from '../storage'

const requests = ref(0)

/** Reloads the list on the page below. For a form or detail page that has changed one of its rows. */
export function askRefresh(key = 'isDoRefresh') {
  storage.set(key, 1)
  requests.value++
}

/** Calls `refresh` when the page is shown after `askRefresh`, or at once if the page is already shown because the write ended late. */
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
