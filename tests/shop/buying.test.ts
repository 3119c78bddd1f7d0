/*
 * Plays buyers and sellers of the shop, from the product page, the basket and the checkout to
 * payment, orders and addresses. A test changes what the service knows either by editing the
 * records behind `goodsNamed`, `linesOf`, `basketOf` and `addresses`, which the service reads
 * live, or by replacing single methods with `platform.answer`. Many cases concern money: after a
 * lost reply, a late payment report or a change on another phone, the app must neither order nor
 * charge twice. Paying needs `giveWallet` before the page loads, and `hold`, `trouble` and
 * `loseConnection` must be in place before the tap that they affect.
 */
import type { Goods } from '@platform/xccs/records'
import type { Page } from 'playwright-core'
import { saleState, shopOrder } from '@codes/xccs'
import { accountOf } from '@platform/users'
import { addresses, goods, orders } from '@platform/xccs/records'
import { xccsService } from '@proto/xccs/service'
import { choose, comeBackLater, elapse, expect, fill, hold, it, loseConnection, onTop, platform, press, sees, signIn, tapTwice, text, top } from '../app'
import { basketOf, goodsNamed, linesOf, shop } from './shop'

/**
 * Looks the record up on each call. Tests write to the returned object, for instance to its
 * `stock`, to change what the service offers.
 */
const tomatoes = () => goodsNamed('沙瓤西红柿')
/**
 * `textContent` waits for the element, so awaiting this also proves that the product is in the
 * list. The result is text, so callers convert it before they calculate.
 */
const countOf = (page: Page, name: string) => top(page).getByLabel(`${name}的数量`).textContent()
/**
 * `allInnerTexts` does not wait and returns an empty array for a list that is still loading.
 * Callers poll it or first wait for something on the page.
 */
const listed = (page: Page) => top(page).locator('.list-row .title').allInnerTexts()
const back = (page: Page) => press(page, '返回')

const addressesOf = (user: string) => addresses.where({ createUserId: accountOf(user).userId }).all
/**
 * Tells the home address of test4 from their other one by its text, so it no longer recognises the
 * record after a test has changed that text.
 */
const isHome = ({ address }: { address: string }) => address === '6组15号'

/** Simulates a phone with WeChat, so that the user can pay. `name` is their WeChat account. */
const giveWallet = (page: Page, name = 'wallet') => page.addInitScript(name => sessionStorage.setItem('wechat', name), name)

/** Simulates that WeChat has reported the user's payments to the app, but not to the service yet. */
const delayReport = () => linesOf('test3').forEach(line => line.orderType = shopOrder.unpaid)

/**
 * Signs in as test3 and orders three units at 2.50, which makes 7.50. It waits for the total and
 * the recipient first, because the sheet loads the address separately and refuses an order without
 * one. It stops right after the tap on 微信支付, so the caller decides how the payment goes, and any
 * wallet, hold or fault must be set up before the call.
 */
async function buyNow(page: Page) {
  await signIn(page, 'test3', `${shop}/productDetail/productDetail?id=${tomatoes().productId}`)
  await press(page, '立即购买')
  await page.getByRole('spinbutton').fill('3')
  await sees(page, '7.50', accountOf('test3').realName)
  await press(page, '微信支付')
}

it('keeps an order under 待支付 after a cancelled and a failed payment, and lets the user pay it there', async ({ page }) => {
  await giveWallet(page)
  await buyNow(page)
  await sees(page, '微信支付 · 沙瓤西红柿')
  await press(page, '取消支付')
  await sees(page, '支付已取消', /待支付/)
  await press(page, '暂不支付')

  await page.goto(`/#${shop}/userCenter/userCenter`)
  await text(page, '全部订单').click()
  await sees(page, '未完成', '立即支付')
  expect(await text(page, '再来一单').count()).toBe(0)
  await back(page)
  // An order that was never paid must not count as completed, so this list is still empty. After
  // the payment the same order appears here and has gone from 待支付.
  await press(page, '已完成')
  await sees(page, '暂无数据')
  await back(page)
  await press(page, '待支付')
  await sees(page, '未完成', '合计: ￥7.50')
  await press(page, '立即支付')
  await press(page, '用余额不足的卡支付')
  await sees(page, '支付失败', '余额不足。')
  await press(page, '重新支付')
  await press(page, '确认支付')
  await sees(page, '支付成功')
  await press(page, '我知道了')
  await sees(page, '暂无数据')
  await back(page)
  await press(page, '已完成')
  await sees(page, '合计: ￥7.50')
  // One line in the records shows that the cancelled, the failed and the successful payment belong
  // to the same order.
  expect(linesOf('test3')).toMatchObject([{ orderType: '1', tradeNum: 3, linkName: accountOf('test3').realName }])
})

it('offers only the unpaid lines of an order for payment, although the service still lists the paid ones as unpaid', async ({ page }) => {
  await giveWallet(page)
  await buyNow(page)
  await press(page, '取消支付')
  await press(page, '暂不支付')
  // Builds an order of two lines by copying the stored one under a common `togetherOrderId`. Each
  // line costs 7.50, so the order is listed with 15.00.
  const line = linesOf('test3')[0]!
  line.togetherOrderId = '20240301000099'
  orders.add({ ...line, orderId: 'second' })

  await page.goto(`/#${shop}/userCenter/userCenter`)
  await press(page, '待支付')
  await sees(page, '合计: ￥15.00')
  await press(page, '立即支付')
  await press(page, '确认支付')
  // The lines are paid one after the other: the first payment goes through and the second is
  // cancelled. This leaves an order that is half paid.
  await press(page, '取消支付')
  await sees(page, '支付已取消')
  // Puts the stored lines back to unpaid, as if the report from WeChat were late. The app must
  // rely on its own knowledge of the payment and ask for 7.50, not for 15.00 again.
  delayReport()
  await press(page, '暂不支付')
  await sees(page, '合计: ￥7.50')
  await press(page, '立即支付')
  await press(page, '确认支付')
  await sees(page, '支付成功')
  delayReport()
  await press(page, '我知道了')
  await sees(page, '暂无数据')

  await back(page)
  await text(page, '全部订单').click()
  await sees(page, '合计: ￥15.00')
  // The list of orders must not call the lines unpaid either, although the service still does.
  expect(await text(page, /未完成|立即支付/).count()).toBe(0)
})

it('does not suggest to pay again if the user has returned from WeChat without its answer, and notices when it reports the payment late', async ({ page }) => {
  await giveWallet(page)
  // The page's timers have to be replaced before it loads; otherwise `fastForward` below could not
  // skip the time that the app waits for WeChat.
  await page.clock.install()
  await buyNow(page)
  await press(page, '取消支付')
  await press(page, '暂不支付')
  await page.goto(`/#${shop}/userCenter/orderCenter/orderNoPay`)
  await sees(page, '立即支付')
  // Replaces the payment by one that stays open until the test answers it. The resolvers are
  // collected in order, so `answers[0]` belongs to the first attempt and `answers[1]` to the
  // second.
  await page.evaluate(() => {
    const answers: unknown[] = []
    Object.assign(window, { answers })
    window.qeltiaPhone!.wechat!.pay = () => new Promise(resolve => answers.push(resolve))
  })
  // The missing button is part of the check: while a payment may have gone through, the dialog
  // must not invite the user to pay again.
  const seesWarning = async () => {
    await sees(page, '未收到支付结果', /^如已付款，请勿重复支付/)
    expect(await text(page, '重新支付').count()).toBe(0)
  }

  await press(page, '立即支付')
  await expect.poll(() => page.evaluate('answers.length')).toBe(1)
  // Pretends that the user has come back to the app. WeChat has not answered, so after three
  // seconds the app has to stop waiting and say that the result is unknown.
  await page.evaluate(() => document.dispatchEvent(new Event('visibilitychange')))
  await page.clock.fastForward(3000)
  await seesWarning()
  await press(page, '我知道了')

  await press(page, '立即支付')
  await press(page, '继续支付')
  await expect.poll(() => page.evaluate('answers.length')).toBe(2)
  // The second attempt is cancelled for certain, but the first is still open and may have been
  // paid. The warning therefore has to stay.
  await page.evaluate('answers[1]("cancelled")')
  await seesWarning()
  // The answer to the first attempt comes late and still counts: the order leaves the list of
  // unpaid ones.
  await page.evaluate('answers[0]("paid")')
  await press(page, '我知道了')
  await sees(page, '暂无数据')
})

it('warns the user before they pay for an order again after the phone has ended the app behind WeChat, but not after a cancelled payment', async ({ page }) => {
  // Changing the address alone keeps the app running. The reload ends it, so what it knows about
  // earlier payments afterwards must come from the phone's storage or the service.
  const payAfterRestart = async () => {
    await page.goto(`/#${shop}/userCenter/orderCenter/orderNoPay`)
    await page.reload()
    await press(page, '立即支付')
  }
  await giveWallet(page)
  await buyNow(page)
  await press(page, '取消支付')
  await sees(page, '支付已取消')
  await payAfterRestart()
  // This button is reached without a warning in between, because the attempt before the restart
  // was clearly cancelled.
  await press(page, '确认支付')
  await sees(page, '支付成功')
  // To the service the order now looks unpaid again. Only what the phone has remembered across the
  // restart can lead to the warning.
  delayReport()
  await payAfterRestart()
  await sees(page, '该订单可能已付款', /^如已付款，请勿重复支付/)
  // The order stays doubtful, although this attempt is cancelled.
  await press(page, '继续支付')
  await press(page, '取消支付')
  await sees(page, '未收到支付结果')
  await payAfterRestart()
  await sees(page, '该订单可能已付款')
})

// Each row names a reason in the title and supplies the function that brings it about in the
// stored goods.
it.for([
  ['were withdrawn', (item: Goods) => Object.assign(item, { sellStatus: saleState.offShelf })],
  ['are too few by now', (item: Goods) => Object.assign(item, { stock: '2' })],
  ['no longer exist', (item: Goods) => goods.delete([item.productId])],
] as const)('asks before the payment of an older order whose goods %s', async ([, change], { page, allowedErrors }) => {
  allowedErrors.push(/NOT_FOUND|不存在/)
  // An order of three units makes the second row work, where the stock drops to 2.
  linesOf('test4').find(line => line.orderType === shopOrder.unpaid)!.tradeNum = 3
  change(goodsNamed('林下散养土鸡'))
  // The number in the reply shows how often a payment was prepared. 第1次支付 at the end means that
  // the tap which the user broke off with 暂不支付 prepared none.
  let payments = 0
  platform.answer(xccsService, { unifiedOrderForApp: () => ({ resultmsg: `第${++payments}次支付` }) })
  await giveWallet(page)
  await signIn(page, 'test4', `${shop}/userCenter/orderCenter/orderNoPay`)
  await press(page, '立即支付')
  await sees(page, '林下散养土鸡', '该商品已下架或库存不足，付款后可能无法发货，本应用不办理退款。')
  await press(page, '暂不支付')
  await press(page, '立即支付')
  await press(page, '仍要支付')
  await sees(page, /第1次支付/)
})

it('does not open WeChat if the user has left the unpaid orders, and does not wait for ever for the goods', async ({ page }) => {
  await giveWallet(page)
  await page.clock.install()
  await signIn(page, 'test4', `${shop}/userCenter/orderCenter/orderNoPay`)
  // Listens and taps together, so that the request cannot slip by before the listener exists. On
  // return, the check of the goods is under way.
  const startPaying = () => Promise.all([page.waitForRequest('**/getProductDetailInfo'), press(page, '立即支付')])
  platform.trouble('getProductDetailInfo', 'hang')
  await startPaying()
  // The check of the goods never gets a reply. After ten seconds the payment has to open without
  // it.
  await page.clock.fastForward(10_000)
  await sees(page, '确认支付')
  await press(page, '取消支付')
  await press(page, '暂不支付')

  // This time the reply does come, but only after the user has gone back. It must not open a
  // payment on a page that they have left.
  const release = await hold(page, 'getProductDetailInfo')
  await startPaying()
  await back(page)
  // The home screen is still loading: until it opens, the user has not left the page.
  await text(page, '立即支付').first().waitFor({ state: 'hidden' })
  release()
  await sees(page, '您已离开页面，操作未提交')
})

it('does not ask the user to pay for the first order again if a second order of the same goods is lost', async ({ page, allowedErrors }) => {
  allowedErrors.push(/Failed to load resource|UNAVAILABLE/)
  await giveWallet(page)
  await buyNow(page)
  await press(page, '确认支付')
  await press(page, '我知道了')
  await press(page, '立即购买')
  // The second order fails with a gateway error, which leaves open whether it was stored. The app
  // must not mistake the first, paid order for the second one when it looks for it.
  platform.trouble('addXccsOrderInfo', { http: 504 })
  await press(page, '微信支付')
  await sees(page, '可能已经成功')
  await press(page, '我知道了')
  await press(page, '微信支付')
  await sees(page, '上次提交的内容可能已经保存，这次仍要提交吗？')
  // The sheet below the question has a 取消 of its own, so the last one is the button of the
  // question.
  await page.getByRole('button', { name: '取消' }).last().click()
  expect(linesOf('test3').length).toBe(1)
})

// The third value is the state in which the service holds the order when the user taps again, and
// the fourth is what they must read then.
it.for([
  ['asks for the payment if the order is unpaid', shopOrder.unpaid, '确认支付'],
  ['says that the order was placed if it was paid on another phone', shopOrder.placed, '订单已提交，可在“我的”中查看'],
])('after a lost reply, the next tap on "微信支付" %s', async ([, orderType, words], { page, allowedErrors }) => {
  allowedErrors.push(/Failed to load resource|UNAVAILABLE/)
  await giveWallet(page)
  // The order is stored although the app hears nothing back. `revive` restores the connection, so
  // that the next tap can find the order.
  const revive = loseConnection('addXccsOrderInfo')
  await buyNow(page)
  await press(page, '我知道了')
  revive()
  linesOf('test3')[0]!.orderType = orderType!
  await press(page, '微信支付')
  await sees(page, words!)
  // The tap after the lost reply has to pick up the stored order and not add another one.
  expect(linesOf('test3').length).toBe(1)
})

it('after a lost reply, does not ask for the payment on the page of the product if the user has just paid under 待支付', async ({ page, allowedErrors }) => {
  allowedErrors.push(/Failed to load resource|UNAVAILABLE/)
  await giveWallet(page)
  // The product page still believes that its order is uncertain, while the user pays for it
  // elsewhere in the app. Both pages must share the knowledge of that payment.
  const revive = loseConnection('addXccsOrderInfo')
  await buyNow(page)
  await press(page, '我知道了')
  revive()
  await page.goto(`/#${shop}/userCenter/orderCenter/orderNoPay`)
  await press(page, '立即支付')
  await press(page, '确认支付')
  await sees(page, '支付成功')
  // Without this, the service itself would report the order as paid and the test would not show
  // whether the app remembers it.
  delayReport()
  await press(page, '我知道了')
  await back(page)
  await press(page, '微信支付')
  await sees(page, '订单已提交，可在“我的”中查看')
})

it('keeps the "buy now" sheet open if the user taps 取消 while the order is being sent, and asks them to wait', async ({ page }) => {
  await giveWallet(page)
  const release = await hold(page, 'addXccsOrderInfo')
  await buyNow(page)
  // The tap comes while the reply is held. The sheet has to stay, since closing it would hide an
  // order that may already exist.
  await page.getByRole('button', { name: '取消' }).last().click()
  await sees(page, '正在提交，请稍候', '收货地址')
  release()
  await sees(page, '确认支付')
})

it('does not report an unpaid order as a success if the user has left the page before the reply', async ({ page }) => {
  await giveWallet(page)
  const release = await hold(page, 'addXccsOrderInfo')
  const sent = page.waitForRequest('**/addXccsOrderInfo')
  await buyNow(page)
  await sent
  // The user moves on while the order is still unanswered. The message they get later must say
  // that payment is missing, as no payment dialog was shown.
  await page.goto(`/#${shop}/userCenter/userCenter`)
  await sees(page, '全部订单')
  release()
  await sees(page, '订单已提交，但尚未支付')
})

it('after a lost reply, asks for the payment of a new order even if the service lists the order as "placed", not as "unpaid"', async ({ page, allowedErrors }) => {
  allowedErrors.push(/Failed to load resource|UNAVAILABLE/)
  // Passes on the true lines and their `createTime` and changes only the state. The app knows that
  // it has not asked for a payment yet, so it must not take "placed" as paid.
  platform.answer(xccsService, {
    getOrderInfoJyxc: () => ({ resultsList: linesOf('test3').map(line => ({ createTime: line.createTime, resultsList: [{ ...line, orderType: shopOrder.placed }] })) }),
  })
  platform.trouble('addXccsOrderInfo', 'lost')
  await giveWallet(page)
  await buyNow(page)
  await sees(page, '确认支付')
})

it('after a cancelled payment, lets the user pay again, and does not refer them to 待支付 if the order is not listed there', async ({ page }) => {
  // An empty list means that the order cannot be found under 待支付, so the dialog after the
  // cancelled payment is the user's only way to pay.
  platform.answer(xccsService, { getOrderInfoJyxc: () => ({}) })
  await giveWallet(page)
  await buyNow(page)
  await press(page, '取消支付')
  await sees(page, /尚未支付/)
  await press(page, '重新支付')
  await press(page, '确认支付')
  await sees(page, '支付成功')
  expect(linesOf('test3')).toMatchObject([{ orderType: '1' }])
})

it('takes no payment for more units than are left, even if the service would accept the order', async ({ page }) => {
  Object.assign(tomatoes(), { stock: '2' })
  const sent: number[] = []
  // This service accepts any quantity and notes it, so a refusal that the test sees can only come
  // from the app's own check of the stock.
  platform.answer(xccsService, {
    addXccsOrderInfo({ tradeNum }) {
      sent.push(tradeNum)
      return { code: '200', orderId: 'o1', totalPrice: 5 }
    },
  })
  await giveWallet(page)
  await buyNow(page)
  const refusal = text(page, '商品数量已经超出库存量')
  await refusal.waitFor()
  // The old message has to vanish first, or the next wait would be satisfied by it instead of by a
  // new refusal.
  await refusal.waitFor({ state: 'hidden' })
  await page.getByRole('spinbutton').fill('2')
  // Another buyer is faster.
  Object.assign(tomatoes(), { stock: '1' })
  await press(page, '微信支付')
  await refusal.waitFor()
  await page.getByRole('spinbutton').fill('1')
  await press(page, '微信支付')
  await sees(page, '支付失败')
  // The attempts with 3 units at a stock of 2, and with 2 units at a stock of 1, never reached the
  // service.
  expect(sent).toEqual([1])
})

it('says on the page of a product that the seller has marked it as sold out', async ({ page }) => {
  Object.assign(tomatoes(), { sellStatus: saleState.soldOut })
  await signIn(page, 'test3', `${shop}/productDetail/productDetail?id=${tomatoes().productId}`)
  await sees(page, '已售完')
})

it('orders nothing without a WeChat wallet, and starts no payment if the service fails to prepare it', async ({ page, phoneOf }) => {
  // No wallet was given to this phone. The app must notice that before it places an order, or an
  // order would remain that cannot be paid here.
  await buyNow(page)
  await sees(page, '本机无法使用微信支付')
  expect(linesOf('test3')).toEqual([])

  const other = await phoneOf('test4')
  await giveWallet(other)
  platform.answer(xccsService, { unifiedOrderForApp: () => ({ resultmsg: '商户号已停用' }) })
  await other.goto(`/#${shop}/userCenter/orderCenter/orderNoPay`)
  // The script that provides the wallet runs only when a page loads, and this phone was loaded
  // before it was added. Without the reload there would be no WeChat.
  await other.reload()
  await press(other, '立即支付')
  await sees(other, /商户号已停用/)
})

it('ships a "buy now" order to the chosen address and contact, also if two contacts at this address have the same name', async ({ page }) => {
  // The second and third record agree in name and address and differ only in the phone number,
  // 13800000002 and 13800000003. The app has to add the last four digits to tell them apart.
  const records = [['1', '张三', '柳湾村'], ['2', '李四', '东坡村'], ['3', '李四', '东坡村']]
    .map(([addressId, linkName, village]) => ({ addressId, linkName, phone: `1380000000${addressId}`, area: `青山县 青禾镇 ${village}`, address: '3号' }))
  // Honours the `address` filter like a service that looks up one address, and returns the whole
  // list without it.
  platform.answer(xccsService, { findXccsAddressList: ({ address }) => ({ resultsList: records.filter(record => !address || record.address === address) }) })
  await giveWallet(page)
  await signIn(page, 'test3', `${shop}/productDetail/productDetail?id=${tomatoes().productId}`)
  await press(page, '立即购买')
  await sees(page, '张三')
  await page.getByRole('button', { name: /^收货地址/ }).click()
  // Three records but two options: the address in 东坡村 is offered once, and its two contacts are a
  // separate choice.
  await expect.poll(() => page.getByRole('option').allInnerTexts()).toEqual(['青山县青禾镇柳湾村3号', '青山县青禾镇东坡村3号'])
  await page.getByRole('option').last().click()
  await sees(page, '李四（尾号0002）')
  await choose(page, '联系人', '李四（尾号0003）')
  // Choosing the same address again must not switch back to its first contact. The order below has
  // to carry the number ending in 0003.
  await choose(page, '收货地址', '青山县青禾镇东坡村3号')
  await press(page, '微信支付')
  await press(page, '确认支付')
  await sees(page, '支付成功')
  expect(linesOf('test3')).toMatchObject([{ receiveAddress: '青山县 青禾镇 东坡村3号', linkName: '李四', orderRemark: '联系电话 13800000003' }])
})

it('sends no delivery address for goods that are picked up at the shop, and shows the recipient\'s name and phone number to the seller', async ({ page, phoneOf }) => {
  Object.assign(tomatoes(), { pickUpWay: '自提' })
  await giveWallet(page)
  await signIn(page, 'test5', `${shop}/productDetail/productDetail?id=${tomatoes().productId}`)
  await press(page, '立即购买')
  await press(page, '微信支付')
  await press(page, '确认支付')
  await press(page, '我知道了')
  // Nothing is shipped, so the address stays empty and the remark tells the seller that the buyer
  // comes to the shop.
  expect(linesOf('test5')).toMatchObject([{ receiveAddress: '', orderRemark: '门店自提' }])

  // The second half takes the other way to buy, through the basket of the shop, where the buyer
  // enters who will pick up the goods.
  await page.goto(`/#${shop}/storeHome/storeHome?id=${tomatoes().storeId}`)
  await press(page, '添加沙瓤西红柿')
  await press(page, '结算')
  await sees(page, /此处不收款/)
  await press(page, '门店自提', 'tab')
  await fill(page, { 提货人: '老张', 提货人手机: '13800000000', 订单备注: '要熟的' })
  await press(page, '支付')
  await sees(page, '购买成功')
  const seller = await phoneOf('test4', `${shop}/userCenter/buyOrderCenter/buyOrderCenter`)
  await sees(seller, '老张 13800000000', '自提地点', '商家门店', '沙瓤西红柿：门店自提，要熟的')
})

it('warns both the buyer and the seller that deleting an unconfirmed order also deletes it for the other side', async ({ page, phoneOf }) => {
  // Reads the stored records and not the screen, so it proves whether the order still exists for
  // both sides.
  const open = () => orders.where({ modelType: '1', orderType: '1', createUserId: accountOf('test4').userId }).all.map(line => line.productName)
  await signIn(page, 'test4', `${shop}/userCenter/orderCenter/orderFulfilled`)
  await sees(page, '农家猪排骨')
  await top(page).getByRole('button', { name: '删除' }).first().click()
  await sees(page, /买卖双方.*不办理退款/)
  await press(page, '保留订单')
  expect(open()).toEqual(['农家猪排骨'])

  const seller = await phoneOf('村民（二）', `${shop}/userCenter/buyOrderCenter/buyOrderCenter`)
  await press(seller, '取消')
  await sees(seller, /买卖双方.*不办理退款/)
  await sees(seller, `农家猪排骨（${accountOf('test4').realName}）`)
  await press(seller, '取消订单')
  await sees(seller, '删除成功！')
  expect(open()).toEqual([])
})

it('does not report an order as confirmed if the seller\'s confirmation was lost and the buyer has cancelled the order meanwhile', async ({ page, allowedErrors }) => {
  allowedErrors.push(/Failed to load resource|UNAVAILABLE/)
  await signIn(page, '村民（二）', `${shop}/userCenter/buyOrderCenter/buyOrderCenter`)
  await sees(page, '农家猪排骨')
  // The confirmation fails before it takes effect, and the hold leaves time to delete the order
  // meanwhile. When the app then looks for the order and finds none, it must not conclude that the
  // confirmation worked.
  platform.trouble('updateXccsOrderInfo', { http: 504 })
  const release = await hold(page, 'updateXccsOrderInfo')
  const sent = page.waitForRequest('**/updateXccsOrderInfo')
  await press(page, '确认')
  await sent
  orders.delete(linesOf('test4').find(line => line.productName === '农家猪排骨')!.orderId)
  release()
  await sees(page, '可能已经成功')
})

it('does not remove goods from the favourites when the user taps 收藏 again after a lost reply', async ({ page, allowedErrors }) => {
  allowedErrors.push(/Failed to load resource|UNAVAILABLE/)
  await signIn(page, 'test3', `${shop}/productDetail/productDetail?id=${tomatoes().productId}`)
  // The first tap has taken effect although its reply is lost. The button toggles, so sending the
  // second tap as an ordinary one would remove the product again.
  const revive = loseConnection('updateXccsUserProductHistory')
  await press(page, '收藏')
  await press(page, '我知道了')
  revive()
  await press(page, '收藏')
  await sees(page, '已收藏')
})

it('after a lost reply, asks the user to check the basket if they add the same product again in another quantity', async ({ page, allowedErrors }) => {
  allowedErrors.push(/Failed to load resource|UNAVAILABLE/)
  await page.clock.install()
  await signIn(page, 'test3', `${shop}/productDetail/productDetail?id=${tomatoes().productId}`)
  await text(page, '选择数量').click()
  await page.getByRole('spinbutton').fill('4')
  const revive = loseConnection('addXccsOrderInfo')
  await press(page, '确认')
  await press(page, '我知道了')
  revive()
  await page.getByRole('spinbutton').fill('2')
  const warning = text(page, '上次的商品已在菜篮子中，请核对数量')
  // Taps twice in a row up to the moment when the warning is visible. The second tap belongs to
  // the same gesture and must not count as a confirmation.
  await tapTwice(page, page.getByRole('button', { name: '确认' }), () => warning.isVisible())
  // The basket still holds the 4 units of the lost call; the 2 new ones wait until the user has
  // seen the warning.
  expect(basketOf('test3').map(line => line.tradeNum)).toEqual([4])
  // Hold back the reload of the product: the sheet must close without waiting for it.
  await hold(page, 'getProductDetailInfo')
  await press(page, '确认')
  await page.getByRole('spinbutton').waitFor({ state: 'hidden', timeout: 8000 })
  // The user has tapped again after the warning, so the new quantity is added to the old one: 4 +
  // 2 = 6.
  expect(basketOf('test3').map(line => line.tradeNum)).toEqual([6])
})

it('reloads the quantity in the basket after the connection was lost', async ({ page, allowedErrors }) => {
  allowedErrors.push(/Failed to load resource|UNAVAILABLE/)
  await signIn(page, 'test4', `${shop}/shoppingBasket/shoppingBasket`)
  const before = Number(await countOf(page, '水蜜桃'))
  // The first unit is stored but its reply is lost, so the app cannot trust the number on the
  // screen and offers to load it again.
  const revive = loseConnection('addXccsOrderInfo')
  await press(page, '添加水蜜桃')
  await sees(page, '网络不稳定，请核对商品数量', '加载失败，点击重试')
  revive()
  await press(page, '添加水蜜桃')
  // Both taps count, the lost one and the one after the connection is back.
  await expect.poll(() => countOf(page, '水蜜桃')).toBe(String(before + 2))
})

it('adds an address only once although the user reopens the form after a lost reply', async ({ page, allowedErrors }) => {
  allowedErrors.push(/Failed to load resource|UNAVAILABLE/)
  const texts = { '联系人:': '李大妈', '联系电话': '13812345678', '详细地址': '石桥村12号' }
  await signIn(page, 'test4', `${shop}/userCenter/addressCenter/addressCenter`)
  await press(page, '新增地址')
  await fill(page, texts)
  const revive = loseConnection('addXccsAddress')
  await press(page, '完成')
  await press(page, '我知道了')
  // Leaving the form discards its page, so the app has to recognise the repeated address by its
  // content.
  await back(page)
  revive()
  await press(page, '新增地址')
  await fill(page, texts)
  await press(page, '完成')
  await sees(page, '添加成功')
  // A second record would mean that the form sent the same address again without noticing that the
  // first one had arrived.
  expect(addresses.where({ linkName: '李大妈' }).all.length).toBe(1)
})

it('sends a change in the basket without waiting for another page that is still loading', async ({ page }) => {
  platform.trouble('getProductDetailInfo', 'hang')
  // Reads the quantity that the service has stored. It can only rise if the change was really sent
  // while the other page was still waiting.
  const held = () => basketOf('test4').find(line => line.productName === '黑猪五花肉')!.tradeNum
  const before = held()
  await Promise.all([page.waitForRequest('**/getProductDetailInfo'), signIn(page, 'test4', `${shop}/productDetail/productDetail?id=${tomatoes().productId}`)])
  await page.goto(`/#${shop}/shoppingBasket/shoppingBasket`)
  await press(page, '添加黑猪五花肉')
  await expect.poll(held).toBe(before + 1)
})

it('counts added goods only once when the reply arrives after the user has visited another page', async ({ page }) => {
  await signIn(page, 'test4', `${shop}/shoppingBasket/shoppingBasket`)
  const before = Number(await countOf(page, '黑猪五花肉'))
  const release = await hold(page, 'addXccsOrderInfo')
  await press(page, '添加黑猪五花肉')
  await press(page, '我的', 'tab')
  await sees(page, '我的订单')
  // The basket loads its quantities again when the user returns, and this reply may already
  // include the added unit. Adding the late reply of the tap on top would show one too many.
  const reread = page.waitForResponse('**/getProductOrderInfo')
  await back(page)
  await reread
  release()
  await expect.poll(() => countOf(page, '黑猪五花肉')).toBe(String(before + 1))
})

it('updates the quantity on the product page after a change in the basket', async ({ page }) => {
  const { productId, productName, tradeNum } = basketOf('test4')[0]!
  // Reads the number on the basket's icon. `top` limits it to the page in front, as pages below
  // stay in the document.
  const badge = () => top(page).getByRole('button', { name: '菜篮子' }).locator('.van-badge').textContent()
  await signIn(page, 'test4', `${shop}/productDetail/productDetail?id=${productId}`)
  await expect.poll(badge).toBe(String(tradeNum))
  await press(page, '菜篮子')
  await press(page, `添加${productName}`)
  await expect.poll(() => basketOf('test4')[0]!.tradeNum).toBe(tradeNum + 1)
  await back(page)
  await expect.poll(badge).toBe(String(tradeNum + 1))

  // Sets the stored quantity to 1 directly, so that a single tap on 减少 takes the product out of
  // the basket.
  basketOf('test4')[0]!.tradeNum = 1
  await press(page, '菜篮子')
  await expect.poll(() => countOf(page, productName)).toBe('1')
  await press(page, `减少${productName}`)
  await expect.poll(() => basketOf('test4').some(line => line.productName === productName)).toBe(false)
  await back(page)
  // With an empty basket the icon must have no number, not a 0.
  await top(page).locator('.van-badge').waitFor({ state: 'detached' })
  await press(page, '加入菜篮子')
  await expect.poll(badge).toBe('1')
})

// The same taps run on two pages, since both let the user change quantities in a list.
for (const [place, route] of [['basket', 'shoppingBasket/shoppingBasket'], ['category list', 'classifiedProductList/classifiedProductList?type=jyxr']]) {
  it(`shows the quantity that the server has stored after ten quick taps in the ${place}, some of which fail`, async ({ page, allowedErrors }) => {
    allowedErrors.push(/Failed to load resource|UNAVAILABLE|网络/)
    const held = () => basketOf('test4').find(line => line.productName === '黑猪五花肉')!
    held().tradeNum = 2
    await signIn(page, 'test4', `${shop}/${route}`)
    await expect.poll(() => countOf(page, '黑猪五花肉')).toBe('2')

    // Each tap is sent at once, but all replies come after the last tap. The third call is refused, the fifth fails, and the eighth is
    // carried out, but its reply is lost.
    let calls = 0
    // The `!` is needed because the variable is assigned inside the callback of the promise, which
    // the type checker cannot follow.
    let release!: () => void
    let answered = new Promise<void>(resolve => release = resolve)
    // The call is numbered when the request arrives, but its processing is chained behind the one
    // before. So the calls are carried out in the order of the taps, and a fault that is set
    // directly before its own `fetch` cannot hit another call.
    await page.route('**/addXccsOrderInfo', (route) => {
      const trouble = ({ 3: 'refuse', 5: 14, 8: 'lost' } as const)[++calls]
      return answered = answered.then(async () => {
        if (trouble)
          platform.trouble('addXccsOrderInfo', trouble)
        await route.fulfill({ response: await route.fetch() })
      })
    })
    // Seven taps add and three remove, so from 2 the screen has to reach 2 + 7 − 3 = 6 before any
    // reply is there.
    for (const sign of '+++-+-++-+')
      await press(page, `${sign === '+' ? '添加' : '减少'}黑猪五花肉`)
    expect(await countOf(page, '黑猪五花肉')).toBe('6')
    await expect.poll(() => calls).toBe(10)
    release()
    // The third and the fifth tap, both additions, have no effect, while the eighth counts
    // although its reply is lost. That leaves 6 − 2 = 4, both in the records and on the screen.
    await expect.poll(async () => [calls, held().tradeNum, await countOf(page, '黑猪五花肉')]).toEqual([10, 4, '4'])
  })
}

it('lets a first-time buyer enter an address, and leads back to the purchase', async ({ page }) => {
  // The user starts without any address, so the list offers only the entry that leads to the form.
  addresses.delete(addresses.where({ createUserId: accountOf('test4').userId }).all.map(record => record.addressId))
  await signIn(page, 'test4', `${shop}/productDetail/productDetail?id=${tomatoes().productId}`)
  await press(page, '立即购买')
  await choose(page, '收货地址', '暂无数据,请添加数据')
  await fill(page, { '联系人:': '李大妈', '联系电话': '13812345678', '详细地址': '石桥村12号' })
  await press(page, '完成')
  // Completing the form has to return to the open purchase with the new address filled in.
  await sees(page, '微信支付', '石桥村12号', '李大妈')
})

it('uses the corrected address and phone number for a "buy now" order', async ({ page }) => {
  await giveWallet(page)
  await signIn(page, 'test3', `${shop}/productDetail/productDetail?id=${tomatoes().productId}`)
  await press(page, '立即购买')
  await sees(page, accountOf('test3').realName)
  await page.getByRole('button', { name: '取消' }).last().click()
  await press(page, '菜篮子')
  await press(page, '我的', 'tab')
  await text(page, '收货地址').click()
  await press(page, '编辑')
  await fill(page, { 联系电话: '13812345678', 详细地址: '石桥村12号' })
  await press(page, '完成')
  await sees(page, /13812345678/)
  // Set before the user goes back, so that the sheet opens with the old address while the
  // corrected one is still on its way.
  const release = await hold(page, 'findXccsAddressList')
  // The three steps lead from the addresses over the user's page and the basket to the product.
  for (let step = 0; step < 3; step++)
    await back(page)
  await press(page, '立即购买')
  await press(page, '微信支付')
  release()
  // The first tap was made with the old address in view. The app must show the corrected one and
  // wait for another tap instead of sending either.
  await sees(page, '内容有更新，请核对后再操作', '石桥村12号')
  await press(page, '微信支付')
  await press(page, '确认支付')
  await sees(page, '支付成功')
  expect(linesOf('test3')).toMatchObject([{ receiveAddress: '石桥村12号', orderRemark: '联系电话 13812345678' }])
})

it('refuses the checkout and leaves the basket unchanged if nothing is selected, the address is missing or the stock is too low', async ({ page }) => {
  addresses.delete(addresses.where({ createUserId: accountOf('test4').userId }).all.map(record => record.addressId))
  // The service changes its records in place, so a copy is needed to compare with later.
  const before = structuredClone(basketOf('test4'))
  await signIn(page, 'test4', `${shop}/shoppingBasket/shoppingBasket`)
  await press(page, '管理')
  await press(page, '结算')
  await sees(page, '请先在菜篮子中选择要结算的商品')
  await back(page)

  await press(page, '操作')
  await press(page, '去结算')
  await press(page, '结算')
  await sees(page, '水蜜桃')
  await press(page, '支付')
  await sees(page, '请选择送货地址')

  // Add a contact without a detailed address. When the user chooses it, the app must open the form to complete it.
  addresses.add({ linkName: '张三', phone: '13800000000', area: '青山县 ', createUserId: accountOf('test4').userId })
  await text(page, '送至：').click()
  await press(page, '张三 13800000000')
  await sees(page, '请填写详细地址', '设为默认地址')
  await back(page)
  await press(page, '删除')
  await sees(page, '删除成功')
  await press(page, '新增地址')
  await fill(page, { '联系人:': '李大妈', '联系电话': '13812345678', '详细地址': '石桥村12号' })
  await press(page, '完成')
  await sees(page, '添加成功', '李大妈 13812345678')
  // After a restart, choosing an address must still lead back to the checkout from which the list
  // was opened.
  await page.reload()
  await press(page, '李大妈 13812345678')
  await sees(page, '送至： 石桥村12号')
  await text(page, '送至：').click()
  await press(page, '编辑')
  await fill(page, { 联系电话: '13912345678' })
  await press(page, '完成')
  await sees(page, '李大妈 13912345678')
  await back(page)
  await sees(page, '送至： 石桥村12号', '李大妈 13912345678')
  // The goods sell out after everything else is in order, so the refusal can only be about the
  // stock.
  goodsNamed('水蜜桃').stock = '0'
  await press(page, '支付')
  await sees(page, '水蜜桃库存不足')
  // None of the refused attempts may have changed a quantity or turned a line into an order.
  expect(basketOf('test4')).toEqual(before)

  await back(page)
  await press(page, '管理')
  await press(page, '添加水蜜桃')
  await sees(page, '商品数量已经超出库存量')
  // The tap is refused for lack of stock, so the number has to return to the stored one if the
  // screen was ahead of it.
  await expect.poll(() => countOf(page, '水蜜桃')).toBe(String(before.find(line => line.productName === '水蜜桃')!.tradeNum))
  await press(page, '水蜜桃', 'checkbox')
  await press(page, '删除')
  await expect.poll(() => basketOf('test4').map(line => line.productName)).toEqual(['黑猪五花肉'])
  await top(page).getByLabel('水蜜桃的数量').waitFor({ state: 'detached' })
})

it('lists each product of a category exactly once, and searches from the shop\'s home page', async ({ page }) => {
  await signIn(page, 'test5', `${shop}/index`)
  await press(page, '家有鲜菜')
  await sees(page, '39分钟', /月销量: \d/)
  // Scrolling to the last row makes the list load its next page. The loop ends with the closing
  // line; if that never came, the time limit of the test would stop it.
  while (!await onTop(page, '没有更多了').isVisible())
    await top(page).locator('.list-row').last().scrollIntoViewIfNeeded()
  const names = await top(page).locator('.list-row .title').allTextContents()
  // The first number finds missing products, the second finds repeated ones, because a set keeps
  // equal names only once.
  expect([names.length, new Set(names).size]).toEqual([33, 33])

  await back(page)
  await expect.poll(() => top(page).locator('footer [role=tab]').allInnerTexts()).toEqual(['首页', '菜篮子', '我的'])
  await page.getByRole('searchbox').fill('鸭蛋')
  await page.keyboard.press('Enter')
  await expect.poll(() => top(page).locator('.list-row:visible').count()).toBe(2)
  await back(page)
  await press(page, '家有鲜肉')
  await sees(page, '39分钟')
})

it('lists each product of a category exactly once, even if the service returns the same page for the page numbers 0 and 1', async ({ page }) => {
  const all = goods.where({ productCategoryId: 'jyxc' }).all
  platform.answer(xccsService, {
    // For the pages 0 and 1 the offset is 0, so both return the first 30 products; page 2 starts
    // at 30. A list that asks for 0 and then 1 has to drop the repetition and go on.
    getProductInfoByCategoryPage: ({ curPage }) => ({ curPage, recordCount: all.length, resultsList: all.slice(Math.max(0, curPage - 1) * 30).slice(0, 30) }),
  })
  await signIn(page, 'test5', `${shop}/classifiedProductList/classifiedProductList?type=jyxc`)
  await sees(page, '39分钟')
  await top(page).locator('.list-row').last().scrollIntoViewIfNeeded()
  await sees(page, '没有更多了')
  // Compares the names in order, so a page that was skipped or shown twice fails here.
  expect(await top(page).locator('.list-row .title').allTextContents()).toEqual(all.map(item => item.productName))
})

it('shows the next products of all categories from their start, and after the last ones the first ones again', async ({ page }) => {
  // Puts the page number in front of each `productId`, so that the same goods count as different
  // products on the second page.
  const find = (productCategoryId: string, page = 0) => goods.where({ productCategoryId }).all.slice(0, 10).map(item => ({ ...item, productId: `${page}${item.productId}` }))
  // This service returns the number of the next page, and each category has two pages.
  platform.answer(xccsService, {
    // Only the pages 0 and 1 have content. The reply names the page to ask for next and not the
    // one that was asked for, which the app must not mistake for a page already shown.
    getProductInfoByCategoryPage: ({ curPage, productCategoryId }) => ({ curPage: curPage + 1, pageSize: 10, resultsList: curPage > 1 ? [] : find(productCategoryId, curPage) }),
  })
  await signIn(page, 'test5', `${shop}/index`)
  const products = () => top(page).locator('.strip button').count()
  await expect.poll(products).toBe(['jyxc', 'jyxr', 'jyxg', 'jyxd'].flatMap(type => find(type)).length)
  const before = await products()
  for (const strip of [0, 1].map(index => top(page).locator('.strip').nth(index))) {
    const reply = page.waitForResponse('**/getProductInfoByCategoryPage')
    await strip.evaluate(element => element.scrollLeft = element.scrollWidth)
    await reply
    await elapse(page)
    // The next products replace the shown ones. Had they been appended, the count would have
    // grown.
    expect(await products()).toBe(before)
    // The new products have to be seen from the first one, although the user had scrolled to the
    // far end.
    expect(await strip.evaluate(element => element.scrollLeft)).toBe(0)
  }
})

it('lists the products of a category although the shop of one of them no longer exists', async ({ page, allowedErrors }) => {
  allowedErrors.push(/NOT_FOUND|不存在/)
  // The product now refers to a shop that cannot be found. One failed lookup must not take the
  // rest of the category with it.
  goodsNamed('黑猪五花肉').storeId = 'gone'
  await signIn(page, 'test5', `${shop}/classifiedProductList/classifiedProductList?type=jyxr`)
  await sees(page, '黑猪五花肉', '农家猪排骨')
  await press(page, '黑猪五花肉')
  await sees(page, '商品详情', '加入菜篮子')
})

it('lets the buyer choose an address although the checkout page failed to load the addresses', async ({ page, allowedErrors }) => {
  allowedErrors.push(/UNAVAILABLE/)
  // The fault hits the first loading of the addresses, by the checkout page. The list of addresses
  // asks again by itself, so the user can still choose.
  platform.trouble('findXccsAddressList', 14)
  await signIn(page, 'test4', `${shop}/orderSettlement/orderSettlement?ids=${basketOf('test4')[0]!.orderId}`)
  await sees(page, '加载失败，点击重试')
  await press(page, '送至： 请选择')
  await text(page, /集市3号摊/).click()
  await sees(page, /^送至： .*集市3号摊/)
})

it('refuses an order without a quantity, and an order for delivery without an address', async ({ page }) => {
  await signIn(page, 'test3', `${shop}/productDetail/productDetail?id=${tomatoes().productId}`)
  await press(page, '立即购买')
  await sees(page, accountOf('test3').realName)
  for (const typed of ['', '0']) {
    await page.getByRole('spinbutton').fill(typed)
    await press(page, '微信支付')
    await sees(page, '请输入数量')
    // Both inputs lead to the same message. It has to disappear in between, or the second round
    // would pass on the message of the first.
    await text(page, '请输入数量').waitFor({ state: 'hidden' })
  }

  // The user's only address record has no detailed address, so the app must not use it for the delivery.
  platform.answer(xccsService, { findXccsAddressList: () => ({ resultsList: [{ addressId: '1', linkName: '张三', phone: '13800000000', area: '青山县 ' }] }) })
  await page.reload()
  await press(page, '立即购买')
  await press(page, '微信支付')
  await sees(page, '请选择送货地址')
  expect(linesOf('test3')).toEqual([])
})

it('does not order to a default address on the checkout page that was still loading when the buyer tapped "支付"', async ({ page }) => {
  const line = basketOf('test4')[0]!
  // Set before the sign-in, because the checkout asks for the addresses as soon as it opens.
  const release = await hold(page, 'findXccsAddressList')
  await signIn(page, 'test4', `${shop}/orderSettlement/orderSettlement?ids=${line.orderId}`)
  await sees(page, line.productName)
  await press(page, '支付')
  await elapse(page)
  release()
  // The address appears only after the tap. The buyer has not seen it when they pay, so the app
  // must show it and wait for a second tap.
  await sees(page, '请选择送货地址', /送至： .*6组15号/)
  // Asks the service side whether an order was sent, which the message on the screen alone would
  // not prove.
  expect(platform.lastRequest(xccsService, 'updateXccsOrderRelation')).toBeUndefined()
  await press(page, '支付')
  await sees(page, '购买成功')
})

it('sends no "buy now" order to a default address that was still loading when the buyer tapped "微信支付"', async ({ page }) => {
  await giveWallet(page)
  // The sheet opens without an address, since the list is held. The tap has to be refused and must
  // not be carried out later, when the address arrives.
  const release = await hold(page, 'findXccsAddressList')
  await signIn(page, 'test3', `${shop}/productDetail/productDetail?id=${tomatoes().productId}`)
  await press(page, '立即购买')
  await press(page, '微信支付')
  await sees(page, '请选择送货地址')
  release()
  await sees(page, accountOf('test3').realName)
  await text(page, '请选择送货地址').waitFor({ state: 'hidden' })
  // Checked after the address has arrived and the message has gone, so a delayed order would be
  // noticed.
  expect(linesOf('test3')).toEqual([])
  await press(page, '微信支付')
  await sees(page, '确认支付')
})

// Each row changes something that the buyer has on the screen. The last value is what the page
// must show afterwards and what the order must finally contain.
it.for([
  ['buyer has corrected the address on another phone', () => Object.assign(addressesOf('test4').find(isHome)!, { address: '6组51号' }), /6组51号/],
  ['seller no longer delivers the goods', () => Object.assign(tomatoes(), { pickUpWay: '自提' }), '门店自提'],
] as const)('sends no "buy now" order before the buyer has seen that the %s', async ([, change, words], { page }) => {
  await giveWallet(page)
  await signIn(page, 'test4', `${shop}/productDetail/productDetail?id=${tomatoes().productId}`)
  await press(page, '立即购买')
  await sees(page, /6组15号/)
  await page.getByRole('spinbutton').fill('3')
  // Has to be found before `change` runs: in the first row the home address becomes 6组51号, and
  // `isHome` would then no longer match it.
  const other = addressesOf('test4').find(record => !isHome(record))!
  change()
  await press(page, '微信支付')
  await sees(page, '内容有更新，请核对后再操作', words)
  expect(platform.lastRequest(xccsService, 'addXccsOrderInfo')).toBeUndefined()
  // The goods are not sent to this address, so the buyer need not check it.
  other.linkName = '张三'
  await press(page, '微信支付')
  await press(page, '确认支付')
  await sees(page, '支付成功')
  const { receiveAddress, orderRemark, tradeNum } = linesOf('test4').at(-1)!
  // An order that is picked up has an empty address, so the remark is compared instead. There 门店自提
  // has to appear.
  expect(receiveAddress || orderRemark).toMatch(words)
  // The quantity that the buyer typed must survive the update of the sheet.
  expect(tradeNum).toBe(3)
})

it('does not say that an order is unpaid that was paid on another phone', async ({ page }) => {
  await giveWallet(page)
  await buyNow(page)
  await press(page, '取消支付')
  await press(page, '暂不支付')
  await page.goto(`/#${shop}/userCenter/orderCenter/orderNoPay`)
  await sees(page, '合计: ￥7.50')
  // Changes the stored order behind the app's back, while the list on the screen still offers to
  // pay for it.
  linesOf('test3')[0]!.orderType = shopOrder.placed
  await press(page, '立即支付')
  // The tap must first find out the present state. The order is no longer unpaid, so the list
  // becomes empty and no payment opens.
  await sees(page, '内容有更新，请核对后再操作', '暂无数据')
  expect(await text(page, /尚未支付/).count()).toBe(0)
})

it('does not offer to cancel an order that the seller has just confirmed', async ({ page }) => {
  const line = linesOf('test4').find(({ orderType }) => orderType === shopOrder.placed)!
  await signIn(page, 'test4', `${shop}/userCenter/orderCenter/totalOrder`)
  const remove = top(page).locator('article').filter({ hasText: line.productName }).getByRole('button', { name: '删除' })
  await remove.waitFor()
  // The list on the screen still shows the order as unconfirmed, where deleting it would also
  // cancel it for the seller.
  line.orderType = shopOrder.confirmed
  await remove.click()
  await sees(page, '内容有更新，请核对后再操作')
  // Only now does the user see the confirmed state, so this tap gets the question that fits it.
  await remove.click()
  await sees(page, '确定删除该订单？')
})

it('does not show goods from the basket as orders, even if the service lists them together', async ({ page }) => {
  platform.answer(xccsService, {
    // The first order mixes a bought line with one from the basket, the second consists only of a
    // basket line. The page must show the first without its basket line, and nothing of the
    // second.
    getOrderInfoJyxc: () => ({ resultsList: [['1', '0'], ['0']].map((states, order) => ({
      togetherOrderId: `${order + 1}`,
      heJi: 30,
      resultsList: states.map(orderType => ({ orderId: `${order}${orderType}`, productName: orderType === '0' ? '水蜜桃' : '酥梨', price: 4, tradeNum: 3, orderType })),
    })) }),
  })
  await signIn(page, 'test4', `${shop}/userCenter/orderCenter/totalOrder`)
  await sees(page, '酥梨')
  expect(await listed(page)).toEqual(['酥梨'])
  expect(await text(page, /^订单号/).count()).toBe(1)
  // The total has to be worked out from the lines that are shown: 4 × 3 = 12.00, not the 30 that
  // the service reports for the mixture.
  await sees(page, /合计.*12\.00/)
})

it('charges price times quantity for an order line that the service returns without a total', async ({ page }) => {
  // The line has a price and a quantity but no total of its own, so the app has to calculate 3.35
  // × 3 = 10.05.
  platform.answer(xccsService, { getOrderInfoJyxc: () => ({ resultsList: [{ heJi: 10.05, resultsList: [{ orderId: 'o1', productId: tomatoes().productId, price: 3.35, tradeNum: 3 }] }] }) })
  await giveWallet(page)
  await signIn(page, 'test3', `${shop}/userCenter/orderCenter/orderNoPay`)
  await press(page, '立即支付')
  await sees(page, '支付失败')
  // The amount is read from the request, as that is what would be charged. The payment itself
  // fails here, which does not matter for the check.
  expect(platform.lastRequest(xccsService, 'unifiedOrderForApp')).toMatchObject({ orderId: 'o1', totalPrice: 10.05 })
})

// Each row opens a page with an unknown `id` and names the method that would load its record.
it.for([
  ['productDetail/productDetail', 'getProductDetailInfo', '该商品已不存在'],
  ['jyxcRelease/jyxcRelease', 'getProductDetailInfo', '该商品已不存在'],
  ['storeHome/storeHome', 'findXccsStoreById', '该店铺已不存在'],
  ['userCenter/storeHomeCenter/addStore/addStore', 'findXccsStoreById', '该店铺已不存在'],
  ['userCenter/addressCenter/addAddress/addAddress', 'findXccsAddressById', '该地址已不存在'],
])('says on %s that the record no longer exists', async ([route, method, words], { page }) => {
  // The reply succeeds but is empty, so no error tells the page that the record is missing. It has
  // to notice this from the reply.
  platform.answer(xccsService, { [method!]: () => ({}) })
  await signIn(page, 'test4', `${shop}/${route}?id=gone`)
  await sees(page, words!)
})

it('does not show 0 reviews for a shop if the reviews fail to load', async ({ page, allowedErrors }) => {
  allowedErrors.push(/Failed to load resource|UNAVAILABLE|网络/)
  platform.trouble('findXccsAppraiseList', 14)
  await signIn(page, 'test5', `${shop}/storeHome/storeHome?id=${tomatoes().storeId}`)
  // The anchors make sure that the tab has no number behind its name. A 0 would claim that there
  // are no reviews, although the app does not know.
  await sees(page, /^评论$/)
})

it('keeps the special offers of a shop when a reload fails, and shows no empty line if its address was deleted', async ({ page, allowedErrors }) => {
  allowedErrors.push(/Failed to load resource|UNAVAILABLE|网络/)
  addresses.delete(tomatoes().addressId)
  await signIn(page, 'test5', `${shop}/storeHome/storeHome?id=${tomatoes().storeId}`)
  const offers = () => top(page).locator('.strip').first().getByRole('button', { name: '沙瓤西红柿' }).count()
  await expect.poll(offers).toBe(1)
  // Only this one method is down, so the rest of the page can still load when the app comes back.
  platform.options.isDown = path => path.endsWith('/findStorePage')
  await comeBackLater(page)
  await sees(page, '加载失败，点击重试')
  // A failed reload must leave the products that are already shown in place, next to the offer to
  // try again.
  expect(await offers()).toBe(1)
  await press(page, '商家', 'tab')
  await sees(page, /配送时间/)
  // The shop's address record was deleted at the start, so the line with the location icon has to
  // be left out entirely.
  expect(await top(page).locator('.van-icon-location-o').count()).toBe(0)
})

it('does not report a refused deletion from the basket as a success after the user has left the basket', async ({ page }) => {
  await signIn(page, 'test4', `${shop}/shoppingBasket/shoppingBasket`)
  await press(page, '管理')
  await press(page, '水蜜桃', 'checkbox')
  // The refusal comes as an ordinary reply with its own code, not as a failed call, so the app has
  // to look into the reply.
  platform.answer(xccsService, { addXccsOrderInfo: () => ({ code: '500', message: '菜篮子暂时无法修改' }) })
  const release = await hold(page, 'addXccsOrderInfo')
  await press(page, '删除')
  await press(page, '我的', 'tab')
  await sees(page, '我的订单')
  release()
  await sees(page, '菜篮子暂时无法修改')
  // Gives a wrong message of success time to appear; without the pause the count would be 0 too
  // early.
  await elapse(page)
  expect(await text(page, /成功/).count()).toBe(0)
})

it('moves the line under a shop\'s tabs while the user swipes to the next tab', async ({ page }) => {
  await signIn(page, 'test5', `${shop}/storeHome/storeHome?id=${tomatoes().storeId}`)
  await sees(page, '月销量')
  const body = top(page).locator('.van-tab__panel').first()
  // Sends plain events with a made-up list of touches, because a swipe that stops halfway cannot
  // be expressed as a tap.
  const touch = (type: string, clientX: number) => body.dispatchEvent(type, { touches: [{ identifier: 0, clientX, clientY: 500 }] })
  const mark = () => top(page).locator('.van-tabs__line').boundingBox().then(box => Math.round(box!.x + box!.width / 2))

  // The centres of the tabs are at 60, 180 and 300 px. A swipe over 240 px, two thirds of the screen, moves the line two thirds of the way
  // to the next tab.
  await expect.poll(mark).toBe(60)
  await touch('touchstart', 340)
  await touch('touchmove', 100)
  // 60 + 2/3 × 120 = 140. The finger is still down, so the line has to follow it before the tab
  // changes.
  await expect.poll(mark).toBe(140)
  await touch('touchend', 100)
  await expect.poll(mark).toBe(180)
})

it('confirms the receipt of an order, and reorders the goods of another order, except those that are no longer sold', async ({ page }) => {
  await signIn(page, 'test4', `${shop}/userCenter/orderCenter/orderPending`)
  await top(page).getByRole('button', { name: '确认收货' }).first().click()
  // The confirmed order leaves the list. The poll is needed, as the list is loaded again after the
  // tap.
  await expect.poll(() => listed(page)).toEqual(['蜜心红薯'])

  // Takes one product of the old order out of sale, so reordering can only succeed in part.
  goodsNamed('酥梨').sellStatus = '2'
  await page.goto(`/#${shop}/userCenter/orderCenter/orderFulfilled`)
  await press(page, '展开(共3件)')
  await sees(page, '巨峰葡萄')
  await top(page).getByRole('button', { name: '再来一单' }).last().click()
  await sees(page, '酥梨未能加入菜篮子', '猜你喜欢')
  // Awaiting the quantities is the check here: both products must have arrived in the basket, or
  // the calls would time out.
  await countOf(page, '巨峰葡萄')
  await countOf(page, '红富士苹果')
})

it('reorders the goods of an order only once although the connection is lost during the first try', async ({ page, allowedErrors }) => {
  allowedErrors.push(/Failed to load resource|UNAVAILABLE/)
  const counts = () => basketOf('test4').filter(line => ['红富士苹果', '酥梨', '巨峰葡萄'].includes(line.productName)).map(line => line.tradeNum)
  // The quantities of the old order, to compare with the basket after the second try.
  const bought = linesOf('test4').filter(line => ['红富士苹果', '酥梨', '巨峰葡萄'].includes(line.productName)).map(line => line.tradeNum)
  await signIn(page, 'test4', `${shop}/userCenter/orderCenter/orderFulfilled`)
  const revive = loseConnection('addXccsOrderInfo')
  const buyAgain = () => top(page).getByRole('button', { name: '再来一单' }).last().click()
  await buyAgain()
  await sees(page, '可能已经成功')
  // The connection breaks at the first of the three products. That one is stored, the others are
  // not sent, and the app must not claim that it could not be added.
  expect([counts().length, await text(page, /未能加入/).count()]).toEqual([1, 0])
  await press(page, '我知道了')
  revive()
  await buyAgain()
  await sees(page, '猜你喜欢')
  // Equal quantities mean that the second try added the missing products without doubling the
  // first. Both lists are sorted because the order of the lines is not part of the promise.
  expect(counts().sort()).toEqual(bought.sort())
})

it('orders nothing if the basket has been changed on another phone, or if the app cannot find out', async ({ page, allowedErrors }) => {
  allowedErrors.push(/UNAVAILABLE/)
  const line = basketOf('test4')[0]!
  await signIn(page, 'test4', `${shop}/orderSettlement/orderSettlement?ids=${line.orderId}`)
  await sees(page, accountOf('test4').realName, line.productName)
  // Changes the live record, as another phone would. The checkout page still shows the old
  // quantity until the tap makes it look again.
  line.tradeNum += 2
  await press(page, '支付')
  await sees(page, '内容有更新，请核对后再操作', `共${line.tradeNum}${line.unit}`)
  platform.trouble('getXccsOrderRelationRead', 14)
  await press(page, '支付')
  await sees(page, '未能加载最新内容')
  // Covers both refusals: neither after the change nor after the failed check was an order sent.
  expect(platform.lastRequest(xccsService, 'updateXccsOrderRelation')).toBeUndefined()
  // The fault was used up by the tap before, so the check now succeeds, finds nothing new and the
  // order goes out.
  await press(page, '支付')
  await sees(page, '购买成功')
})

it('orders without asking the user to check again if only the label of their address or another address has changed', async ({ page }) => {
  const line = basketOf('test4')[0]!
  await signIn(page, 'test4', `${shop}/orderSettlement/orderSettlement?ids=${line.orderId}`)
  await sees(page, line.productName, /送至： .*6组15号/)
  // Neither this contact nor the label below affects where the goods go. Asking the buyer to check
  // again would make them look for a difference that they cannot see.
  addressesOf('test4').find(record => !isHome(record))!.linkName = '张三'
  addressesOf('test4').find(isHome)!.lable = '学校'
  await press(page, '支付')
  await sees(page, '购买成功')
  expect(line.receiveAddress).toContain('6组15号')
})

it('does not order goods again that the user has ordered on another phone', async ({ page }) => {
  const line = basketOf('test4')[0]!
  // Some servers also return lines that are no longer in the basket.
  platform.answer(xccsService, { getXccsOrderRelationRead: () => ({ xccsOrderInfoDtoList: [line] }) })
  await signIn(page, 'test4', `${shop}/orderSettlement/orderSettlement?ids=${line.orderId}`)
  await sees(page, accountOf('test4').realName, line.productName)
  // The replaced method goes on returning this line, now with another state. The app has to look
  // at the state and not just at whether the line is in the reply.
  line.orderType = shopOrder.placed
  await press(page, '支付')
  await sees(page, '内容有更新，请核对后再操作', '请先在菜篮子中选择要结算的商品')
  expect(platform.lastRequest(xccsService, 'updateXccsOrderRelation')).toBeUndefined()
})

it('says on the checkout page that the order may have been placed if the reply takes so long that the basket is loaded again', async ({ page }) => {
  await page.clock.install()
  const [line] = basketOf('test4')
  await signIn(page, 'test4', `${shop}/orderSettlement/orderSettlement?ids=${line!.orderId}`)
  await sees(page, accountOf('test4').realName, line!.productName)
  let release!: () => void
  const released = new Promise<void>(resolve => release = resolve)
  // Fetches first and waits afterwards, so the service places the order at once and only the reply
  // is late.
  await page.route('**/updateXccsOrderRelation', async (route) => {
    const response = await route.fetch()
    await released
    await route.fulfill({ response })
  })
  await press(page, '支付')
  await expect.poll(() => line!.orderType).toBe(shopOrder.placed)
  // Jumps past the time for which the page waits. The basket is then loaded again without the
  // goods, and the message must explain where they went.
  await page.clock.fastForward(11_000)
  await sees(page, '订单可能已提交，请在“我的”中查看')
  release()
  await sees(page, '购买成功')
})

it('keeps showing the goods on the checkout page until the app knows that the order was placed', async ({ page, allowedErrors }) => {
  allowedErrors.push(/Failed to load resource|UNAVAILABLE/)
  await signIn(page, 'test4', `${shop}/orderSettlement/orderSettlement?ids=${basketOf('test4').map(line => line.orderId).join(',')}`)
  await sees(page, accountOf('test4').realName, '水蜜桃')
  platform.trouble('updateXccsOrderRelation', 'lost')
  // The lost reply makes the app look for the order among the placed ones. This request marks the
  // moment in which it does not know the result yet.
  const look = page.waitForRequest('**/getOrderInfoJyxc')
  const release = await hold(page, 'getOrderInfoJyxc')
  await press(page, '支付')
  await look
  await sees(page, '水蜜桃')
  // An empty checkout page at this point would suggest that the goods are lost, so they must stay
  // until the lookup has ended.
  expect(await text(page, /请先在菜篮子中选择/).count()).toBe(0)
  release()
  await sees(page, '购买成功')
})

for (const [width, height] of [[360, 640], [430, 932]] as const) {
  it(`keeps the tabs and the basket bar of a shop visible while the user scrolls, on a screen of ${width} × ${height}`, async ({ page }) => {
    await page.setViewportSize({ width, height })
    await signIn(page, 'test5', `${shop}/storeHome/storeHome?id=${tomatoes().storeId}`)
    await sees(page, '月销量')
    await press(page, '价格')
    await press(page, '价格')
    expect((await listed(page)).slice(1, 3)).toEqual(['初生蛋30枚', '散养土鸡蛋'])

    // Measures the last match on the page in front. For the rows of goods, that is the end of the
    // list.
    const box = async (selector: string) => (await top(page).locator(selector).last().boundingBox())!
    const bottom = async (selector: string) => Math.round((await box(selector)).y + (await box(selector)).height)
    await page.mouse.move(width / 2, height - 100)
    // The list grows while it is scrolled, so the wheel turns on each try until the lower edge of
    // the last row meets the upper edge of the basket bar, a difference of 0.
    await expect.poll(async () => {
      await page.mouse.wheel(0, 600)
      return await bottom('.goods .list-row') - Math.round((await box('.page-footer')).y)
    }, { interval: 100 }).toBe(0)
    // After the scrolling, the tabs sit directly below the header and the basket bar ends at the
    // lower edge of the screen.
    expect([(await box('.van-tabs__wrap')).y, await bottom('.page-footer')]).toEqual([await bottom('.page-header'), height])

    await top(page).getByText('必点爆款').click()
    await expect.poll(async () => (await listed(page)).includes('顶花黄瓜')).toBe(false)
    await top(page).getByRole('tab', { name: /^评论\([1-9]/ }).click()
    await top(page).locator('.page-footer').waitFor({ state: 'detached' })
    // There is no basket bar under the reviews, so their content has to use the space down to the
    // lower edge.
    await expect.poll(() => bottom('.van-tabs__content')).toBe(height)
  })
}
