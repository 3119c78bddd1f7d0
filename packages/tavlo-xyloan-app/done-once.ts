import { createOnce } from '@kit/data'
import { Empty } from '@proto/xyloan/application'

/**
 * `createOnce` for actions that cannot be undone: a decision, a payment, a drawdown. After a lost reply, `find` returns the records that prove
 * that the action was successful. Leave `find` out if no service returns such records. `single: false` is for a drawdown or repayment, which
 * can be followed by an equal one: the app then compares the number of equal records before and after.
 */
export function doneOnce<Form>(find: (sent: Form, since: number) => Promise<unknown[]> = async () => [], { single = true } = {}) {
  return createOnce(find, () => new Empty(), { isFinal: true, single, undated: !single })
}
