import { useLoaded } from '@kit/data'
import { computed, watch } from 'vue'

/** `useLoaded` with parameters: it loads again when the result of `asked()` changes, and sends nothing while `asked()` returns false. */
export function useLive<Asked, Reply>(asked: () => Asked | false, fetch: (asked: Asked) => Promise<Reply>, options?: { lasting: boolean }) {
  // Convert the parameters to text, so that a new object with the same content does not cause a reload.
  const parameters = computed(() => JSON.stringify(asked()))
  const loaded = useLoaded(async () => {
    const now: Asked | false = JSON.parse(parameters.value)
    return now === false ? undefined : fetch(now)
  }, options)
  watch(parameters, loaded.reload)
  return loaded
}
