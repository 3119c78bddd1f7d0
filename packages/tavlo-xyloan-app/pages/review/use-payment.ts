import { useLoaded } from '@kit/data'
import { usePage } from '@kit/pages'
import { StringValue } from '@proto/types'
import { xyloanActivitiClient } from '../../clients'
import { idLeftFor } from './task-actions'

/** Loads the premium payment of the task that the user has opened. */
export function usePayment() {
  const payId = idLeftFor(usePage().query.taskId, 'payId')
  return useLoaded(async () => {
    if (!payId)
      return
    const { item, pay, files } = (await xyloanActivitiClient.getCheckItemInfo(StringValue.of(payId))).toObject()
    return item && pay && { item, pay, proofs: files?.listList ?? [] }
  // A decision is stopped if the data in `basis` have changed. Leave out the fields that change when the payment is checked.
  }, { basis: ({ pay }) => [pay.paidInAmount, pay.createDate, pay.drawOnAmount] })
}
