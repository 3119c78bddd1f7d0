import type { StatusResponse } from '@proto/plague'
import { createOnce } from '@kit/data'
import { itsReply } from './replies'

/** Sends once what nobody can change later. `find` returns all records that equal the request; without it nobody can tell whether it has arrived. */
export function sentOnce<Request extends { toObject: () => object }>(
  send: (request: Request) => Promise<StatusResponse>,
  find: (sent: ReturnType<Request['toObject']>, since: number) => Promise<unknown[]> = async () => [],
  separateBy?: () => unknown,
) {
  const store = createOnce(find, itsReply, { isFinal: true, separateBy })
  return (request: Request) => store(request.toObject() as ReturnType<Request['toObject']>, () => send(request))
}
