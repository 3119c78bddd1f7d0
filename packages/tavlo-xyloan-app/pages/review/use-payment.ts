import { useLoaded } from '@kit/use-loaded'
import { StringValue } from '@proto/types'
import { xyloanActivitiClient } from '../../clients'
import { useXyloanStore } from '../../stores/xyloan'

/** The premium payment that the task list has left in the store. */
export function usePayment() {
  const { payId } = useXyloanStore()
  return useLoaded(async () => {
    const { item, pay, files } = (await xyloanActivitiClient.getCheckItemInfo(StringValue.of(payId))).toObject()
    return item && pay && { item, pay, proofs: files?.listList ?? [] }
  })
}
