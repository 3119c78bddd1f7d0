import type { XccsOrderInfoDto } from '@proto/xccs'
import { shopOrder } from '@codes/xccs'
import { findWallet, requestPayment, wechatAnswer } from '@kit/device'
import { log } from '@kit/log'
import { confirm, messageOf, showResult } from '@kit/messages'
import { storage } from '@kit/storage'
import { UnifiedorderRequestProto } from '@proto/xccs'
import { JyxcAppPromiseClient } from './clients'
import { findOrders, paidLines } from './orders'

type Line = Pick<XccsOrderInfoDto.AsObject, 'orderId' | 'totalPrice' | 'productName'>

/**
 * The ids of the order lines that the user may have paid: WeChat was opened, and has not answered that the payment was
 * cancelled or has failed. So the app must neither say that they are unpaid nor suggest to pay them again. The phone
 * stores the last 20, because it may end the app while WeChat is open.
 */
const unreportedLines = () => storage.get<string[]>('unreportedLines') || []
const storeUnreported = (ids: string[]) => storage.set('unreportedLines', ids.slice(-20))

async function payLine({ orderId, totalPrice, productName }: Line) {
  const reply = await JyxcAppPromiseClient.unifiedOrderForApp(
    UnifiedorderRequestProto.from({ orderId, totalPrice, productName }),
  )
  const orderInfo = reply.toObject()
  if (!orderInfo.issuccess)
    throw new Error(orderInfo.resultmsg)
  const before = unreportedLines()
  const others = before.filter(id => id !== orderId)
  storeUnreported([...others, orderId])
  // If the line was stored before, keep it: an earlier attempt may have paid it.
  const forget = () => before.includes(orderId) || storeUnreported(others)
  const payment = requestPayment({ provider: 'wxpay', orderInfo })
  // Do this here, not in `payAll`: WeChat may report the payment after `wechatAnswer` has stopped waiting.
  payment.then(outcome => outcome === 'paid' && paidLines.add(orderId), () => {})
  try {
    const outcome = await wechatAnswer(payment)
    if (outcome === 'cancelled')
      forget()
    return outcome
  }
  catch (error) {
    forget()
    throw error
  }
}

/**
 * Pays the order lines in `due` one after the other, and removes each paid one from `due`. If a payment fails or is
 * cancelled, stops and returns the problem.
 */
async function payAll(due: Line[]) {
  try {
    await findWallet()
    while (due[0]) {
      const outcome = await payLine(due[0])
      log('支付结果', outcome)
      // Without an outcome, `pay` shows a warning instead of this title.
      if (outcome !== 'paid')
        return { title: '支付已取消', reason: '' }
      due.shift()
    }
  }
  catch (error) {
    log('支付失败', error)
    return { title: '支付失败', reason: `${messageOf(error, '暂时无法支付')}。` }
  }
}

/**
 * The ids of the order lines on the page 待支付. The server may not list a new order there. So `pay` mentions this page to
 * the user only if it shows their order.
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
  const mayBePaid = () => due.some(line => unreportedLines().includes(line.orderId))
  const warning = '如已付款，请勿重复支付。'
  if (mayBePaid() && !await confirm({ title: '该订单可能已付款', message: warning, confirmText: '继续支付', cancelText: '暂不支付' }))
    return
  // Start this request before the payment, so that the user does not have to wait for it afterwards.
  const unpaid = findUnpaid()
  const problem = await payAll(due)
  if (!problem)
    return void await showResult({ title: '支付成功', message: '商家将尽快为您备货。' })
  if (mayBePaid()) {
    return void await showResult({
      kind: 'error',
      title: '未收到支付结果',
      message: `${problem.reason}${warning}请稍后在“我的 - 全部订单”中核对。`,
    })
  }

  const listed = await unpaid
  // After an error the order may be paid, for example on another phone.
  const otherwise = problem.reason ? '请先在“我的 - 全部订单”中核对是否已支付。' : '订单已提交，但尚未支付。'
  const message = problem.reason + (due.every(line => listed.includes(line.orderId)) ? '订单可在“我的 - 待支付”中查看。' : otherwise)
  if (await showResult({ kind: 'error', title: problem.title, message, confirmText: '重新支付', cancelText: '暂不支付' }))
    await pay(due)
}
