import type { StatusResponse } from '@proto/plague'
import { storedOnce } from '@kit/data'
import { itsReply } from './replies'

/** Sends once what nobody can change any more. `find` answers all that holds what was sent; without it no service tells. */
export function sentOnce<Request extends { toObject: () => object }>(
  send: (request: Request) => Promise<StatusResponse>,
  find: (sent: ReturnType<Request['toObject']>, since: number) => Promise<unknown[]> = async () => [],
) {
  const store = storedOnce(find, itsReply, { isFinal: true })
  return (request: Request) => store(request.toObject() as ReturnType<Request['toObject']>, () => send(request))
}
