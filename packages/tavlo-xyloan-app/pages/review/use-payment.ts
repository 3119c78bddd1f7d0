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
  // The user's decision is not sent if one of these fields has changed since they saw it. Fields that the decision
  // itself changes are left out, so that the user can try again after a lost reply.
  }, { basis: ({ pay }) => [pay.paidInAmount, pay.createDate, pay.drawOnAmount] })
}
