import { computed, ref, watch } from 'vue'

/**
 * Row selection for a list. `keys` returns the keys of the selectable rows; set `all` to select or deselect them all.
 * Wrap the rows in `<van-checkbox-group v-model="ticked">`, use `<TickRow>` or any checkbox for a row, and
 * `<TickBar>` below the list.
 */
export function useTicks(keys: () => string[]) {
  const ticked = ref<string[]>([])
  const all = computed({
    get() {
      const chosen = new Set(ticked.value)
      const free = keys()
      return free.length > 0 && free.every(key => chosen.has(key))
    },
    set: isTicked => ticked.value = isTicked ? keys() : [],
  })
  // Deselect rows that are no longer visible, so that no action affects them.
  watch(keys, (free) => {
    const shown = new Set(free)
    ticked.value = ticked.value.filter(key => shown.has(key))
  })
  return { ticked, all }
}
