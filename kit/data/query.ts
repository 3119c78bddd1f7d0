import { ReactiveEffect } from 'vue'

/**
 * Wraps a request that is sent repeatedly, for example for each page of a list. Tracks the reactive values that the
 * request uses, such as a search term, so that the results of different search terms are never mixed.
 */
export function query<Args extends unknown[], Reply>(send: (...args: Args) => Promise<Reply>) {
  let latest = 0
  let args: Args
  const sender = new ReactiveEffect(() => send(...args))
  sender.scheduler = () => {}

  return {
    /** Whether a value that the last request depended on has changed since. */
    changed: () => sender.dirty,

    /** Starts a series of requests. `current()` is true until the next series starts. */
    start() {
      const own = ++latest
      return {
        current: () => own === latest,
        send: async (...values: Args) => {
          args = values
          return await sender.run()
        },
      }
    },
  }
}
