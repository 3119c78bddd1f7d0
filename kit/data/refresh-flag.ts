import { ref, watch } from 'vue'
import { onShow, usePage } from '../pages/page-hooks'
import { storage } from '../storage'

const requests = ref(0)

/** Has the list below load again: for a form or a detail page that has changed one of its rows. */
export function askRefresh(key = 'isDoRefresh') {
  storage.set(key, 1)
  requests.value++
}

/** Runs when the page is shown after `askRefresh`; at once when a slow write ends after the user has come back. */
export function onRefresh(refresh: () => unknown, key = 'isDoRefresh') {
  const { shown } = usePage()
  function tryFind() {
    if (!shown.value || Number(storage.get(key)) !== 1)
      return
    storage.remove(key)
    refresh()
  }
  onShow(tryFind)
  watch(requests, tryFind)
}
