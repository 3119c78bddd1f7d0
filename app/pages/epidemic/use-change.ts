import type { WriteOptions } from '@kit/data'
import type { StatusResponse } from '@proto/plague'
import { useWrite } from '@kit/data'

/** Sends a change from a page that was opened from a list. The page closes 2 s after a success. */
export function useChange<Args extends unknown[]>(
  send: (...args: Args) => Promise<StatusResponse>,
  options: NoInfer<WriteOptions<Args, StatusResponse>>,
) {
  return useWrite(send, { wait: 2000, then: 'back', ...options })
}
