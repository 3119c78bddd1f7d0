import type { HttpCall } from '../http'
import { shopOrder } from '@codes/xccs'
import { xccsService } from '@proto/xccs/service'
import { now } from '../clock'
import { Failure } from '../failure'
import { serveHttp } from '../http'
import { freshId } from '../ids'
import { serve } from '../serve'
import { printAtStart } from '../settings'
import { table } from '../table'
import { available, place } from '../xccs/order-lines'
import { purchasesOf } from '../xccs/orders'
import { orders } from '../xccs/records'
import { refusable, refuse } from '../xccs/refusal'

printAtStart(site => `To pay in the fresh-food shop, give the browser a WeChat wallet: ${site}/?wechat=anything`)

const prepayments = table<{ prepayid: string, sign: string, orderId: string }>('prepayments')

/** Finds the unpaid order line that a signed payment belongs to. */
async function lineToPay({ body }: HttpCall) {
  const { prepayid, sign } = JSON.parse(String(await body()))
  const prepared = prepayments.peek(prepayid)
  const line = prepared?.sign === sign && orders.peek(prepared?.orderId)
  if (!line || line.orderType !== shopOrder.unpaid)
    throw new Failure(9, '订单已支付或已失效')
  return line
}

/** Simulates WeChat Pay. `pay` also places the order, because WeChat Pay reports a payment directly to the service. */
serveHttp({
  'POST /outside/wallet/bill': async (call) => {
    const { productName, totalPrice } = await lineToPay(call)
    return { title: productName, amount: totalPrice.toFixed(2) }
  },
  'POST /outside/wallet/pay': async (call) => {
    const line = await lineToPay(call)
    // `place` changes the price on the order line to the current price of the goods. Restore the price that was paid.
    const { price, totalPrice } = line
    const outcome = refusable(() => Object.assign(place(line), { price, totalPrice }))
    if (outcome.code)
      throw new Failure(9, outcome.message)
    return {}
  },
})

export default serve(xccsService, {
  unifiedOrderForApp({ orderId, totalPrice }, { user }) {
    const reply = refusable(() => {
      const line = purchasesOf(user).where({ orderId, orderType: shopOrder.unpaid }).all[0] ?? refuse('订单已支付或已失效')
      if (totalPrice !== line.totalPrice)
        refuse('支付金额与订单不符')
      available(line)
      return prepayments.add({ prepayid: freshId(), sign: freshId(), orderId })
    })
    return 'code' in reply
      ? { issuccess: false, resultmsg: reply.message }
      : {
          ...reply,
          issuccess: true,
          appid: 'development',
          partnerid: 'development',
          packagevalue: 'Sign=WXPay',
          noncestr: freshId(),
          timestamp: String(Math.floor(now() / 1000)),
        }
  },
})
