import { ReactiveEffect } from 'vue'

/**
 * A request to the services that is sent again and again. It remembers which reactive values it was built from,
 * so that rows found for one keyword are never mixed with, or mistaken for, those of another.
 */
export function query<Args extends unknown[], Reply>(send: (...args: Args) => Promise<Reply>) {
  let latest = 0
  let args: Args
  const sender = new ReactiveEffect(() => send(...args))
  sender.scheduler = () => {}

  return {
    /** True when a value that the last request was built from has changed since. */
    changed: () => sender.dirty,

    /** Starts a series of requests; `current()` is true until the next series starts. */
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
