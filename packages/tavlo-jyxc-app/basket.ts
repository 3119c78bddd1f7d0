import { modelType, shopOrder } from '@codes/xccs'
import { toastError } from '@kit/feedback'
import { accepted, isDone } from '@kit/replies'
import { XccsOrderInfo, XccsOrderInfoDto } from '@proto/xccs'
import { reactive } from 'vue'
import { JyxcAppPromiseClient } from './clients'

/** Goods, or the basket line that holds them. */
interface Line { productId: string, orderId?: string }

// The basket lives on the server. So that every answer is known to be before or after each change,
// the changes of one product go out in turn, and no reading runs beside a change.
const changes = new Map<string, Promise<unknown>>()
let readings: Promise<unknown> = Promise.resolve()

/** For a call whose reply tells what is in the basket. */
export function afterChanges<Reply>(read: () => Promise<Reply>) {
  const reply = Promise.allSettled(changes.values()).then(read)
  readings = Promise.allSettled([readings, reply]).then(() => {})
  return reply
}

/** The user's basket lines, of all shops or of one. */
export async function readBasket(storeId?: string) {
  const request = XccsOrderInfoDto.from({ type: 'buy', orderType: shopOrder.inBasket, modelType: modelType.shop, storeId })
  return (await afterChanges(() => JyxcAppPromiseClient.getProductOrderInfo(request))).toObject().xccsOrderInfoDtoList
}

/** Puts so many units in, or takes them out when `by` is negative. Fails when the service refuses. */
export function changeBasket({ productId, orderId }: Line, by: number) {
  const request = XccsOrderInfo.from({ orderType: shopOrder.inBasket, productId, tradeNum: Math.abs(by), ...by < 0 && { type: 'reduce', orderId } })
  const reply = Promise.allSettled([readings, changes.get(productId)]).then(async () => accepted(await JyxcAppPromiseClient.addXccsOrderInfo(request), isDone))
  changes.set(productId, reply)
  return reply
}

/** Counts that follow a tap at once and go back when its call fails. `reread` is called when only the server knows what a tap has done. */
export function useBasketCounts(reread: () => unknown) {
  const known = reactive(new Map<string, number>())
  const underWay = reactive(new Map<string, number>())
  const add = (counts: Map<string, number>, productId: string, by: number) => counts.set(productId, (counts.get(productId) ?? 0) + by)

  return {
    of: ({ productId }: Line) => Math.max(0, (known.get(productId) ?? 0) + (underWay.get(productId) ?? 0)),
    /** Whether the server has no unit left, and none is on its way. */
    isGone: ({ productId }: Line) => !known.get(productId) && !underWay.get(productId),
    /** Takes the count of a reply that came through `afterChanges`. */
    learn: ({ productId }: Line, count: number) => void known.set(productId, count),

    async step(line: Line, by: number) {
      const { productId } = line
      add(underWay, productId, by)
      try {
        await changeBasket(line, by)
        const before = known.get(productId) ?? 0
        known.set(productId, Math.max(0, before + by))
        // A line that was emptied and filled again has a new id.
        if (line.orderId && !before)
          reread()
      }
      catch (error) {
        toastError(error, by > 0 ? '添加失败!' : '操作失败')
        if ((error as { mayHaveArrived?: boolean }).mayHaveArrived)
          reread()
      }
      finally {
        add(underWay, productId, -by)
      }
    },
  }
}
