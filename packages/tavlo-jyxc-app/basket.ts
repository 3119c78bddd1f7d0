import { modelType, shopOrder } from '@codes/xccs'
import { accepted, findIfLost, invalidateReads, isDone, mayHaveArrived, stop } from '@kit/data'
import { toast, toastError } from '@kit/messages'
import { pauseScreen, usePage } from '@kit/pages'
import { XccsOrderInfo, XccsOrderInfoDto } from '@proto/xccs'
import { reactive } from 'vue'
import { JyxcAppPromiseClient } from './clients'

/** A product, or a line of the basket (with `orderId`). */
interface Line { productId: string, orderId?: string }

/*
 * The basket is stored on the server. Each tap on + or − sends its change at once, even while other requests are
 * running. So a count that the app loads may already be wrong when it arrives: in that case `afterChanges` loads it
 * again. `useBasketCounts` shows the result of each tap at once, without waiting for the server.
 */

/** The changes that have been sent, but not answered. */
const changes = new Set<Promise<unknown>>()
/** Incremented when a change is sent and when it ends, so that `afterChanges` notices a change during its request. */
let version = 0

/**
 * Sends a request whose reply contains basket counts. First waits for running changes, at most 3 s. If the basket
 * changes during the request, sends it again.
 */
export async function afterChanges<Reply>(read: () => Promise<Reply>): Promise<Reply> {
  await Promise.race([Promise.allSettled(changes), new Promise(resolve => setTimeout(resolve, 3000))])
  const before = version
  const reply = await read()
  return version === before ? reply : afterChanges(read)
}

/** The user's basket lines, of all shops or of one. */
export async function readBasket(storeId?: string) {
  const request = XccsOrderInfoDto.from({
    type: 'buy',
    orderType: shopOrder.inBasket,
    modelType: modelType.shop,
    storeId,
  })
  return (await afterChanges(() => JyxcAppPromiseClient.getProductOrderInfo(request))).toObject().xccsOrderInfoDtoList
}

/** Adds `by` units of a product, or removes them if `by` is negative. Throws if the service refuses. */
export async function changeBasket({ productId, orderId }: Line, by: number) {
  const request = XccsOrderInfo.from({
    orderType: shopOrder.inBasket,
    productId,
    tradeNum: Math.abs(by),
    ...by < 0 && { type: 'reduce', orderId },
  })
  const reply = JyxcAppPromiseClient.addXccsOrderInfo(request)
  changes.add(reply)
  version++
  try {
    return accepted(await reply, isDone)
  }
  finally {
    changes.delete(reply)
    version++
  }
}

interface Units { productId: string, tradeNum: number }

/**
 * Creates `putIn(lines, basket)`, which adds several products to the basket and returns those that could not be added.
 * `basket` is what the basket contains before the call. If a reply is lost, the app looks into the basket to see
 * whether the product was added. It checks this again when the user retries, so that nothing is added twice.
 */
export function usePutIn() {
  /**
   * For each product id: how many units the last try should have added (`tradeNum`), and how many the basket contains
   * if it did (`count`). Kept only after a lost reply, so that the next try does not add them twice.
   */
  const expected = new Map<string, { tradeNum: number, count: number }>()
  const countIn = (lines: readonly Units[], productId: string) =>
    lines.find(line => line.productId === productId)?.tradeNum ?? 0

  return async function putIn<Line extends Units>(lines: readonly Line[], basket: readonly Units[]) {
    function addedBefore({ productId }: Line) {
      const former = expected.get(productId)
      return former?.count === countIn(basket, productId) ? former.tradeNum : undefined
    }
    // If the last try has added 2 units and the user now asks for 3, it is unclear whether they want 3 or 5 in total.
    // So ask them to check the basket.
    if (lines.some(line => ![undefined, line.tradeNum].includes(addedBefore(line)))) {
      expected.clear()
      // The next tap adds the products again. Ignore the second tap of a double tap, as the user has not read this yet.
      pauseScreen()
      stop('上次的商品已在菜篮子中，请核对数量')
    }

    async function putOnce(line: Line) {
      const { productId, tradeNum } = line
      const before = countIn(basket, productId)
      if (addedBefore(line))
        return
      expected.set(productId, { tradeNum, count: before + tradeNum })
      await findIfLost(changeBasket({ productId }, tradeNum), async () =>
        countIn(await readBasket(), productId) === before + tradeNum
          ? XccsOrderInfoDto.from({ code: '200' })
          : undefined)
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

/**
 * Shows why a change has failed. If only the reply was lost, the change may have been made, so the user is asked to
 * check the count.
 */
export function tellFailure(error: unknown, text: string) {
  if (mayHaveArrived(error))
    toast('网络不稳定，请核对商品数量')
  else
    toastError(error, text)
}

/** Returns `changeBasket` for the buttons + and −. After each change, the other open pages load their data again. */
export function useBasketSteps() {
  const page = usePage()
  return (line: Line, by: number) => changeBasket(line, by).finally(() => invalidateReads(page))
}

/**
 * The basket counts of a page. A count changes at once when the user taps + or −, and changes back if the request
 * fails. `reread` is called when a count has to be loaded from the server, for example after a lost reply.
 */
export function useBasketCounts(reread: () => unknown) {
  const change = useBasketSteps()
  const confirmed = reactive(new Map<string, number>())
  const pending = reactive(new Map<string, number>())
  /** How often `learn` has been called. It tells `step` whether a count was loaded during its request. */
  let learnCount = 0
  /** Whether the reply to a change was lost. The counts are then uncertain until the next `learn`. */
  let isUnsure = false
  const add = (counts: Map<string, number>, productId: string, by: number) =>
    counts.set(productId, (counts.get(productId) ?? 0) + by)
  const of = ({ productId }: Line) => Math.max(0, (confirmed.get(productId) ?? 0) + (pending.get(productId) ?? 0))

  return {
    of,
    /** Whether the product is no longer in the basket, and no change of it is running. */
    isGone: (line: Line) => !of(line) && !pending.get(line.productId),
    /**
     * Sets a count that was loaded through `afterChanges`. The count probably includes the changes that are still
     * running, so subtract them here: `of` adds them itself. When they have ended, `step` calls `reread` to load
     * the exact count.
     */
    learn({ productId }: Line, count: number) {
      learnCount++
      isUnsure = false
      confirmed.set(productId, count - (pending.get(productId) ?? 0))
    },

    async step(line: Line, by: number) {
      const { productId } = line
      const wasEmpty = !of(line)
      const before = learnCount
      add(pending, productId, by)
      try {
        await change(line, by)
        add(confirmed, productId, by)
        // Load the counts again if they may be wrong, or if the count was 0: the server has then created a new line
        // with another id.
        if ((line.orderId && wasEmpty) || learnCount !== before || isUnsure)
          reread()
      }
      catch (error) {
        tellFailure(error, by > 0 ? '添加失败!' : '操作失败')
        isUnsure ||= mayHaveArrived(error)
        if (by < 0 || learnCount !== before || isUnsure)
          reread()
      }
      finally {
        add(pending, productId, -by)
      }
    },
  }
}
