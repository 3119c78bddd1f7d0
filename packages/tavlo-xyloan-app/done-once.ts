import { createOnce } from '@kit/data'
import { Empty } from '@proto/xyloan/application'

/**
 * For what nobody can take back: a decision, a payment, a drawdown. Where its reply was lost, `find` answers all that prove it; without
 * one no service tells. Only a drawdown and a repayment can be followed by another: there the equal ones are counted.
 */
export function doneOnce<Form>(find: (sent: Form, since: number) => Promise<unknown[]> = async () => [], { single = true } = {}) {
  return createOnce(find, () => new Empty(), { isFinal: true, single, undated: !single })
}
