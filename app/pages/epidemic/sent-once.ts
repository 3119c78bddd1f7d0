import type { StatusResponse } from '@proto/plague'
import { storedOnce } from '@kit/data'
import { itsReply } from './replies'

/** For `filter` of the records among which a lost one is looked for. */
export const createdSince = (since: number) => ({ createDate }: { createDate?: { seconds: number } }) => (createDate?.seconds ?? 0) >= since

/** For what nobody can change once it is stored: has it arrived although its reply was lost, then the same again succeeds without being sent. `isStored` compares all that the services give back: an earlier try, worded otherwise, may be stored too. */
export function sentOnce<Request extends { toObject: () => object }>(
  send: (request: Request) => Promise<StatusResponse>,
  isStored: (sent: ReturnType<Request['toObject']>, since: number) => Promise<boolean>,
) {
  const store = storedOnce(async (sent: ReturnType<Request['toObject']>, since) => await isStored(sent, since) || undefined, { done: itsReply() })
  return (request: Request) => store(request.toObject() as ReturnType<Request['toObject']>, () => send(request))
}
