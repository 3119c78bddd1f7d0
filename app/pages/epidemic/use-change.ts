import type { WriteOptions } from '@kit/data'
import type { StatusResponse } from '@proto/plague'
import { accepted, askRefresh, useWrite } from '@kit/data'
import { usePage } from '@kit/pages'
import { notRefused } from './replies'

/** A write on a page above a list: the list will load again, and the page closes once the user has read that it is done. */
export function useChange<Args extends unknown[]>(send: (...args: Args) => Promise<StatusResponse>, options: NoInfer<WriteOptions<Args, StatusResponse>>) {
  const { ok = notRefused } = options
  const { shown } = usePage()
  return useWrite(async (...args: Args) => {
    const reply = accepted(await send(...args), ok)
    // A list to which the user has gone back by now does so by itself.
    if (shown.value)
      askRefresh()
    return reply
  }, { wait: 2000, then: 'back', ...options, ok })
}
