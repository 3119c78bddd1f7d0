import { holdsSent } from '@kit/data'
import { timeOf } from '@packages/tavlo-xccs-app/find-sent'

/** For `find` of `createOnce`: whether a row holds all that was sent, and was stored since then. This service tells its times as text. */
export function holdsAll<Sent extends object>(sent: Sent, since: number) {
  const holds = holdsSent(sent, since)
  return (row: { [name in keyof Sent]?: unknown }, time: string) => holds({ ...row, createDate: { seconds: timeOf(time) } })
}
