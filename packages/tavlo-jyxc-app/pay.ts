import type { XccsOrderInfoDto } from '@proto/xccs'
import { requestPayment } from '@kit/device'
import { messageOf } from '@kit/feedback'
import { log } from '@kit/log'
import { showResult } from '@kit/result'
import { UnifiedorderRequestProto } from '@proto/xccs'
import { JyxcAppPromiseClient } from './clients'

type Line = Pick<XccsOrderInfoDto.AsObject, 'orderId' | 'totalPrice' | 'productName'>

async function payLine({ orderId, totalPrice, productName }: Line) {
  const orderInfo = (await JyxcAppPromiseClient.unifiedOrderForApp(UnifiedorderRequestProto.from({ orderId, totalPrice, productName }))).toObject()
  if (!orderInfo.issuccess)
    throw new Error(orderInfo.resultmsg)
  return requestPayment({ provider: 'wxpay', orderInfo })
}

/** Has the user pay these lines, one after the other, and tells him how it has ended. It never throws. */
export async function pay(lines: Line[]) {
  const kept = '订单可在“我的 - 待支付”中查看。'
  try {
    for (const line of lines) {
      const outcome = await payLine(line)
      log('支付结果', outcome)
      if (outcome === 'cancelled')
        return void await showResult({ kind: 'error', title: '支付已取消', message: kept })
    }
    await showResult({ title: '支付成功', message: '商家将尽快为您备货。' })
  }
  catch (error) {
    log('支付失败', error)
    await showResult({ kind: 'error', title: '支付失败', message: `${messageOf(error, '暂时无法支付')}。${kept}` })
  }
}
