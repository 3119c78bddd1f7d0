import { computed, ref, watch } from 'vue'

/**
 * The ticked rows of a list, by key. `keys` gives those that may be ticked; `all` ticks or unticks them together.
 * `<van-checkbox-group v-model="ticked">` goes around the rows, `<TickRow>` or any check box makes a row, `<TickBar>` stands below.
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
  // What the user cannot see any more must not be acted on.
  watch(keys, (free) => {
    const shown = new Set(free)
    ticked.value = ticked.value.filter(key => shown.has(key))
  })
  return { ticked, all }
}
