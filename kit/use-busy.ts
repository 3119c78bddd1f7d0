import { ref } from 'vue'
import { toastError } from './feedback'

/**
 * For buttons that write: a second tap does nothing while the first call is under way.
 * A failure is shown with its own message, else with the given text.
 */
export function useBusy<Args extends unknown[]>(action: (...args: Args) => unknown, failure?: string) {
  const busy = ref(false)

  async function run(...args: Args) {
    if (busy.value)
      return
    busy.value = true
    try {
      await action(...args)
    }
    catch (error) {
      toastError(error, failure)
    }
    finally {
      busy.value = false
    }
  }

  return { busy, run }
}
