import { useLoaded } from '@kit/data'
import { computed, watch } from 'vue'

/**
 * The parameters without `choiceCount`, which counts the user's choices, so that choosing the same option again also
 * reloads. No request has this field.
 */
type Sent<Asked> = Asked extends { choiceCount: number } ? Omit<Asked, 'choiceCount'> : Asked

/** `useLoaded` with parameters: reloads when the result of `asked()` changes, and sends nothing while it is false. */
export function useLive<Asked, Reply>(
  asked: () => Asked | false,
  fetch: (asked: Sent<Asked>) => Promise<Reply>,
  options?: { lasting: boolean },
) {
  // Convert the parameters to text, so that a new object with the same content does not cause a reload.
  const parameters = computed(() => JSON.stringify(asked()))
  const loaded = useLoaded(async () => {
    const now: Sent<Asked> | false = JSON.parse(parameters.value)
    return now === false ? undefined : fetch(now)
  }, options)
  watch(parameters, loaded.reload)
  return loaded
}
