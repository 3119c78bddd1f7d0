import { useLoaded } from '@kit/use-loaded'
import { watch } from 'vue'

/** Loads, and loads anew whenever what is asked has changed. While that is false nothing is asked. */
export function useLive<Asked, Reply>(asked: () => Asked | false, fetch: (asked: Asked) => Promise<Reply>) {
  const loaded = useLoaded(async () => {
    const now = asked()
    return now === false ? undefined : fetch(now)
  })
  watch(() => JSON.stringify(asked()), loaded.reload)
  return loaded
}
