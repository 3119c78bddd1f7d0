import { holdsSent } from '@kit/data'
import { timeOf } from '@packages/tavlo-xccs-app/find-sent'

/** For `find` of `createOnce`: returns a function that checks whether a row has all values of `sent` and was created after `since`. The function also needs the row's creation time as text. */
export function holdsAll<Sent extends object>(sent: Sent, since: number) {
  const holds = holdsSent(sent, since)
  return (row: { [name in keyof Sent]?: unknown }, time: string) => holds({ ...row, createDate: { seconds: timeOf(time) } })
}
