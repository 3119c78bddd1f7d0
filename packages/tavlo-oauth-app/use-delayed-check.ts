import type { Ref } from 'vue'
import { onUnmounted, watch } from 'vue'

/** Runs a check once the user has stopped typing for a second. */
export function useDelayedCheck(typed: Ref<string>, check: () => void) {
  let timer: ReturnType<typeof setTimeout>
  watch(typed, () => {
    clearTimeout(timer)
    timer = setTimeout(check, 1000)
  })
  onUnmounted(() => clearTimeout(timer))
}
