import { modelType, shopOrder } from '@codes/xccs'
import { accepted, isDone, mayHaveArrived, noteWrite } from '@kit/data'
import { toastError } from '@kit/messages'
import { usePage } from '@kit/pages'
import { XccsOrderInfo, XccsOrderInfoDto } from '@proto/xccs'
import { reactive } from 'vue'
import { JyxcAppPromiseClient } from './clients'

/** Goods, or the basket line that holds them. */
interface Line { productId: string, orderId?: string }

// The basket lives on the server. A change goes out at the tap, whatever else is on its way.
const changes = new Set<Promise<unknown>>()
/** How many changes have been sent and answered. */
let steps = 0

/**
 * For a call whose reply tells what is in the basket. When a change beside it leaves open what it tells, it is made again.
 * A change without an answer holds it only for a moment.
 */
export async function afterChanges<Reply>(read: () => Promise<Reply>): Promise<Reply> {
  await Promise.race([Promise.allSettled(changes), new Promise(resolve => setTimeout(resolve, 3000))])
  const before = steps
  const reply = await read()
  return steps === before ? reply : afterChanges(read)
}

/** The user's basket lines, of all shops or of one. */
export async function readBasket(storeId?: string) {
  const request = XccsOrderInfoDto.from({ type: 'buy', orderType: shopOrder.inBasket, modelType: modelType.shop, storeId })
  return (await afterChanges(() => JyxcAppPromiseClient.getProductOrderInfo(request))).toObject().xccsOrderInfoDtoList
}

/** Puts so many units in, or takes them out when `by` is negative. Fails when the service refuses. */
export async function changeBasket({ productId, orderId }: Line, by: number) {
  const request = XccsOrderInfo.from({ orderType: shopOrder.inBasket, productId, tradeNum: Math.abs(by), ...by < 0 && { type: 'reduce', orderId } })
  const reply = JyxcAppPromiseClient.addXccsOrderInfo(request)
  changes.add(reply)
  steps++
  try {
    return accepted(await reply, isDone)
  }
  finally {
    changes.delete(reply)
    steps++
  }
}

/** For taps that go out whatever else is on its way: `changeBasket`, after which the other pages read their counts again. */
export function useBasketSteps() {
  const page = usePage()
  return (line: Line, by: number) => changeBasket(line, by).finally(() => noteWrite(page))
}

/** Counts that follow a tap at once and go back when its call fails. `reread` is called when only the server knows what a tap has done. */
export function useBasketCounts(reread: () => unknown) {
  const change = useBasketSteps()
  const known = reactive(new Map<string, number>())
  const underWay = reactive(new Map<string, number>())
  /** How many counts have been read. */
  let looks = 0
  const add = (counts: Map<string, number>, productId: string, by: number) => counts.set(productId, (counts.get(productId) ?? 0) + by)
  const of = ({ productId }: Line) => Math.max(0, (known.get(productId) ?? 0) + (underWay.get(productId) ?? 0))

  return {
    of,
    /** Whether the server has no unit left, and none is on its way. */
    isGone: (line: Line) => !of(line) && !underWay.get(line.productId),
    /** Takes the count of a reply that came through `afterChanges`. A change that is still on its way is mostly in it; its end has the count read again. */
    learn({ productId }: Line, count: number) {
      looks++
      known.set(productId, count - (underWay.get(productId) ?? 0))
    },

    async step(line: Line, by: number) {
      const { productId } = line
      const wasEmpty = !of(line)
      const before = looks
      add(underWay, productId, by)
      try {
        await change(line, by)
        add(known, productId, by)
        // A line that was emptied and filled again has a new id.
        if ((line.orderId && wasEmpty) || looks !== before)
          reread()
      }
      catch (error) {
        toastError(error, by > 0 ? '添加失败!' : '操作失败')
        if (by < 0 || looks !== before || mayHaveArrived(error))
          reread()
      }
      finally {
        add(underWay, productId, -by)
      }
    },
  }
}
