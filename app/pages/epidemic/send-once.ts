import type { StatusResponse } from '@proto/plague'
import { createOnce } from '@kit/data'
import { formatDate } from '@kit/date'
import { toServerTime } from '@kit/server-time'
import { successReply } from './replies'

/** The date on the services' clock: the phone's own date may be wrong. */
export const today = () => formatDate(toServerTime(Date.now()))

/**
 * Returns a function that adds a record which cannot be changed later. If the reply is lost, `find` searches for stored
 * records that equal the request, so that the same record is not added twice. If there is none, the app asks the user
 * before it sends the request again.
 */
export function sendOnce<Request extends { toObject: () => object }>(
  send: (request: Request) => Promise<StatusResponse>,
  find: (sent: ReturnType<Request['toObject']>, since: number) => Promise<unknown[]> = async () => [],
  separateBy?: (sent: ReturnType<Request['toObject']>) => unknown,
) {
  const addOnce = createOnce(find, successReply, { isFinal: true, separateBy })
  return (request: Request) => addOnce(request.toObject() as ReturnType<Request['toObject']>, () => send(request))
}
