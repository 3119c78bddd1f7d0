import type { PaymentOrder } from './phone-services'

/** Has the user pay, in WeChat, an order that the service has prepared. Fails with a text for him when it cannot be paid. */
export async function requestPayment({ orderInfo }: { provider: 'wxpay', orderInfo: PaymentOrder }) {
  const wechat = window.qeltiaPhone?.wechat
  if (!wechat?.pay)
    throw new Error('本机无法使用微信支付')
  return wechat.pay(orderInfo)
}
