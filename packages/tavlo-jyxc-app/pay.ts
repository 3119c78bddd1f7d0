import type { XccsOrderInfoDto } from '@proto/xccs'
import { shopOrder } from '@codes/xccs'
import { findWallet, requestPayment } from '@kit/device'
import { log } from '@kit/log'
import { messageOf, showResult } from '@kit/messages'
import { UnifiedorderRequestProto } from '@proto/xccs'
import { JyxcAppPromiseClient } from './clients'
import { findOrders, paidLines } from './orders'

type Line = Pick<XccsOrderInfoDto.AsObject, 'orderId' | 'totalPrice' | 'productName'>

async function payLine({ orderId, totalPrice, productName }: Line) {
  const orderInfo = (await JyxcAppPromiseClient.unifiedOrderForApp(UnifiedorderRequestProto.from({ orderId, totalPrice, productName }))).toObject()
  if (!orderInfo.issuccess)
    throw new Error(orderInfo.resultmsg)
  return requestPayment({ provider: 'wxpay', orderInfo })
}

/**
 * Pays the order lines in `due` one after the other, and removes each paid one from `due`. If a payment fails or is cancelled, stops and
 * returns the problem.
 */
async function payAll(due: Line[]) {
  try {
    await findWallet()
    while (due[0]) {
      const outcome = await payLine(due[0])
      log('支付结果', outcome)
      if (outcome === 'cancelled')
        return { title: '支付已取消', reason: '' }
      paidLines.add(due[0].orderId)
      due.shift()
    }
  }
  catch (error) {
    log('支付失败', error)
    return { title: '支付失败', reason: `${messageOf(error, '暂时无法支付')}。` }
  }
}

/**
 * The ids of the order lines on the page 待支付. The server may not list a new order there. So `pay` mentions this page to the user only if it
 * shows their order.
 */
async function findUnpaid() {
  try {
    return (await findOrders('buy', shopOrder.unpaid)).flatMap(order => order.resultsList.map(line => line.orderId))
  }
  catch {
    return []
  }
}

/** Lets the user pay these order lines, and shows the result. Never throws. */
export async function pay(lines: Line[]): Promise<void> {
  const due = [...lines]
  // Start this request before the payment, so that the user does not have to wait for it afterwards.
  const unpaid = findUnpaid()
  const problem = await payAll(due)
  if (!problem)
    return void await showResult({ title: '支付成功', message: '商家将尽快为您备货。' })

  const listed = await unpaid
  // After an error the user may have paid: WeChat's answer can be lost.
  const otherwise = problem.reason ? '请先在“我的 - 全部订单”中核对是否已支付。' : '订单已提交，但尚未支付。'
  const message = problem.reason + (due.every(line => listed.includes(line.orderId)) ? '订单可在“我的 - 待支付”中查看。' : otherwise)
  if (await showResult({ kind: 'error', title: problem.title, message, confirmText: '重新支付', cancelText: '暂不支付' }))
    await pay(due)
}
