import { useLoaded } from '@kit/data'
import { computed, watch } from 'vue'

/** Loads, and loads anew whenever what is asked has changed. While that is false nothing is asked. */
export function useLive<Asked, Reply>(asked: () => Asked | false, fetch: (asked: Asked) => Promise<Reply>, nature?: { lasting: boolean }) {
  // As text: an area whose name has come since is no other question.
  const question = computed(() => JSON.stringify(asked()))
  const loaded = useLoaded(async () => {
    const now: Asked | false = JSON.parse(question.value)
    return now === false ? undefined : fetch(now)
  }, nature)
  watch(question, loaded.reload)
  return loaded
}
