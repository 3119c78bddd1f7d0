import { ref, watch } from 'vue'
import { onShow, usePage } from '../pages/page-hooks'
import { storage } from '../storage'

/*
 * After a write, the other pages reload their data by themselves. This flag is for what they would miss:
 * - Reading can change a record, too: an opened report counts as read, so the list of reports has to reload.
 * - Somebody else has handled a report: the app writes nothing, but the list is stale.
 * - The page of second-hand goods does more than reload: it also shows all types again.
 */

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
