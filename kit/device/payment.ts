import type { PaymentOrder } from './phone-services'

/**
 * Returns WeChat's payment function. Rejects with a message for the user if the phone cannot pay, so call this before
 * an order is created.
 */
export async function findWallet() {
  const wechat = window.qeltiaPhone?.wechat
  if (!wechat?.pay || !(await wechat.services()).includes('weixin'))
    throw new Error('本机无法使用微信支付')
  return { pay: wechat.pay }
}

/** Opens WeChat to pay an order that the service has prepared. Rejects with a message for the user if this fails. */
export async function requestPayment({ orderInfo }: { provider: 'wxpay', orderInfo: PaymentOrder }) {
  const wallet = await findWallet()
  return wallet.pay(orderInfo)
}
