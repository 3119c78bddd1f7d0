import type { StatusResponse } from '@proto/plague'
import { createOnce } from '@kit/data'
import { successReply } from './replies'

/** Sends a request once, for records that cannot be changed later. `find` returns all stored records that equal the request. Without `find`, the app cannot check after a lost reply whether the request has arrived. */
export function sentOnce<Request extends { toObject: () => object }>(
  send: (request: Request) => Promise<StatusResponse>,
  find: (sent: ReturnType<Request['toObject']>, since: number) => Promise<unknown[]> = async () => [],
  separateBy?: () => unknown,
) {
  const store = createOnce(find, successReply, { isFinal: true, separateBy })
  return (request: Request) => store(request.toObject() as ReturnType<Request['toObject']>, () => send(request))
}
