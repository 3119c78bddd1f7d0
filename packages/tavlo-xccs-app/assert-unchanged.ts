import type { Loaded } from '@kit/data'
import { startDeadline, stop } from '@kit/data'
import { messageOf } from '@kit/messages'

interface Line { orderId: string, tradeNum: number, price: number, totalPrice: number }

/**
 * Call it before goods in a cart are ordered. The service orders what is in the cart now, and the user may have changed that on
 * another phone. So this loads the lines again by `find`. If the `ordered` lines have other amounts or prices now, it reloads `cart`,
 * the list on the page, and stops with the message `changed`.
 */
export async function assertUnchanged(cart: Loaded<unknown>, find: () => Promise<Line[]>, ordered: readonly Line[], changed: string) {
  const isLate = startDeadline()
  const current = await find().catch((failure) => {
    // Without `mayHaveArrived`, because nothing has been ordered yet.
    throw new Error(messageOf(failure))
  })
  if (isLate())
    stop('未能加载最新内容，请稍后重试')
  const textOf = ({ orderId, tradeNum, price, totalPrice }: Line) => [orderId, tradeNum, price, totalPrice].join()
  const texts = current.map(textOf)
  if (ordered.every(line => texts.includes(textOf(line))))
    return
  await cart.reload()
  stop(changed)
}
