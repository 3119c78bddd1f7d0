import { useLoaded } from '@kit/data'
import { usePage } from '@kit/pages'
import { StringValue } from '@proto/types'
import { xyloanActivitiClient } from '../../clients'
import { idLeftFor } from './task-actions'

/** The premium payment that the task list has left in the store. */
export function usePayment() {
  const payId = idLeftFor(usePage().query.taskId, 'payId')
  return useLoaded(async () => {
    if (!payId)
      return
    const { item, pay, files } = (await xyloanActivitiClient.getCheckItemInfo(StringValue.of(payId))).toObject()
    return item && pay && { item, pay, proofs: files?.listList ?? [] }
  // The rest changes with the check itself.
  }, { basis: ({ pay }) => [pay.paidInAmount, pay.createDate, pay.drawOnAmount] })
}
