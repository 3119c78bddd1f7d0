import type { WriteOptions } from '@kit/data'
import type { StatusResponse } from '@proto/plague'
import { accepted, askRefresh, useWrite } from '@kit/data'
import { usePage } from '@kit/pages'

/** Sends a change from a page that was opened from a list. 2 s after a success the page closes, and the list reloads. */
export function useChange<Args extends unknown[]>(send: (...args: Args) => Promise<StatusResponse>, options: NoInfer<WriteOptions<Args, StatusResponse>>) {
  const { shown } = usePage()
  return useWrite(async (...args: Args) => {
    const reply = accepted(await send(...args), options.ok)
    // Reload the list when the user comes back to it. If they have already gone back, `useWrite` reloads it.
    if (shown.value)
      askRefresh()
    return reply
  }, { wait: 2000, then: 'back', ...options })
}
