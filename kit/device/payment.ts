import type { PaymentOrder } from './phone-services'

/** Fails with a text for the user when the phone has nothing to pay with. To be asked before there is an order. */
export async function findWallet() {
  const wechat = window.qeltiaPhone?.wechat
  if (!wechat?.pay || !(await wechat.services()).includes('weixin'))
    throw new Error('本机无法使用微信支付')
  return { pay: wechat.pay }
}

/** Has the user pay, in WeChat, an order that the service has prepared. Fails with a text for him when it cannot be paid. */
export async function requestPayment({ orderInfo }: { provider: 'wxpay', orderInfo: PaymentOrder }) {
  const wallet = await findWallet()
  return wallet.pay(orderInfo)
}
