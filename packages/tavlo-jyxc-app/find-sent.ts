import { holdsSent } from '@kit/data'
import { timeOf } from '@packages/tavlo-xccs-app/find-sent'

/**
 * Used after a lost reply, to find the record if the service has stored it: returns a function `(row, time)` that tells
 * whether a row has all values of `sent` and was created after `since`. `time` is the row's creation time as text.
 */
export function holdsAll<Sent extends object>(sent: Sent, since: number) {
  const holds = holdsSent(sent, since)
  return (row: { [name in keyof Sent]?: unknown }, time: string) =>
    holds({ ...row, createDate: { seconds: timeOf(time) } })
}
