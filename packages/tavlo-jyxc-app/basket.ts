import { modelType, shopOrder } from '@codes/xccs'
import { accepted, findIfLost, invalidateReads, isDone, mayHaveArrived, stop } from '@kit/data'
import { toast, toastError } from '@kit/messages'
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

interface Units { productId: string, tradeNum: number }

/**
 * For a write that puts goods in, each of them once, also where replies are lost: then the basket tells, also at his next tap.
 * `held` is what it holds before. Answers the goods that cannot be had.
 */
export function usePutIn() {
  /** After a lost reply, by the goods: how many were put in, and how many there are if they have arrived. */
  const expected = new Map<string, { tradeNum: number, count: number }>()
  const countIn = (lines: readonly Units[], productId: string) => lines.find(line => line.productId === productId)?.tradeNum ?? 0

  return async function putIn<Line extends Units>(lines: readonly Line[], held: readonly Units[]) {
    function arrived({ productId }: Line) {
      const former = expected.get(productId)
      return former?.count === countIn(held, productId) ? former.tradeNum : undefined
    }
    // Whether he has corrected the number, or wants so many more, only he knows.
    if (lines.some(line => ![undefined, line.tradeNum].includes(arrived(line)))) {
      expected.clear()
      stop('上次的商品已在菜篮子中，请核对数量')
    }

    async function putOnce(line: Line) {
      const { productId, tradeNum } = line
      const before = countIn(held, productId)
      if (arrived(line))
        return
      expected.set(productId, { tradeNum, count: before + tradeNum })
      await findIfLost(changeBasket({ productId }, tradeNum), async () =>
        countIn(await readBasket(), productId) === before + tradeNum ? XccsOrderInfoDto.from({ code: '200' }) : undefined)
    }
    const outcomes = await Promise.allSettled(lines.map(putOnce))
    const failures = outcomes.flatMap(outcome => outcome.status === 'rejected' ? [outcome.reason] : [])
    const lost = failures.find(mayHaveArrived)
    if (!lost)
      expected.clear()
    if (lost || failures.length === lines.length)
      throw lost ?? failures[0]
    return lines.filter((_, index) => outcomes[index]!.status === 'rejected')
  }
}

/** Why a tap has changed nothing. Without an answer nobody knows, and the count is read again. */
export function tellFailure(error: unknown, text: string) {
  if (mayHaveArrived(error))
    toast('网络不稳定，请核对商品数量')
  else
    toastError(error, text)
}

/** For taps that go out whatever else is on its way: `changeBasket`, after which the other pages read their counts again. */
export function useBasketSteps() {
  const page = usePage()
  return (line: Line, by: number) => changeBasket(line, by).finally(() => invalidateReads(page))
}

/** Counts that follow a tap at once and go back when its call fails. `reread` is called when only the server knows what a tap has done. */
export function useBasketCounts(reread: () => unknown) {
  const change = useBasketSteps()
  const known = reactive(new Map<string, number>())
  const underWay = reactive(new Map<string, number>())
  /** How many counts have been read. */
  let looks = 0
  /** Until then nobody knows what a change without an answer has done. */
  let isUnsure = false
  const add = (counts: Map<string, number>, productId: string, by: number) => counts.set(productId, (counts.get(productId) ?? 0) + by)
  const of = ({ productId }: Line) => Math.max(0, (known.get(productId) ?? 0) + (underWay.get(productId) ?? 0))

  return {
    of,
    /** Whether the server has no unit left, and none is on its way. */
    isGone: (line: Line) => !of(line) && !underWay.get(line.productId),
    /** Takes the count of a reply that came through `afterChanges`. A change that is still on its way is mostly in it; its end has the count read again. */
    learn({ productId }: Line, count: number) {
      looks++
      isUnsure = false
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
        if ((line.orderId && wasEmpty) || looks !== before || isUnsure)
          reread()
      }
      catch (error) {
        tellFailure(error, by > 0 ? '添加失败!' : '操作失败')
        isUnsure ||= mayHaveArrived(error)
        if (by < 0 || looks !== before || isUnsure)
          reread()
      }
      finally {
        add(underWay, productId, -by)
      }
    },
  }
}
