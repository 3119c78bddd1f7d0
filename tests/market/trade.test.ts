/*
 * Drives the market pages in a browser as sellers, buyers and a leader, from publishing goods to
 * ordering, confirming, reviewing and asking questions. A test signs in as a test account, acts
 * through the visible labels, and then checks the page, the shared records or the last request
 * that the platform received. It sets the scene by changing records such as `orders` behind the
 * page's back, by replacing replies with `platform.answer`, or by delaying and breaking them with
 * `hold`, `platform.trouble` and `loseConnection`. Such a delay or failure must be set up before
 * the tap that sends the request, and a held reply must be released before the test waits for its
 * effect.
 */
import { mark } from '@codes/xccs'
import { accountOf } from '@platform/users'
import { goods, leaveWords, orders } from '@platform/xccs/records'
import { xccsService } from '@proto/xccs/service'
import { choose, elapse, expect, field, fill, givePicture, hold, it, loseConnection, platform, press, sees, signIn, tapTwice, text, top } from '../app'
import { watchDialler } from '../boards'
import { chooseCategory, detailOf, fillRelease, goodsNamed, home, market, pressIn, rowOf } from './market'

// Three phones take part: the seller's page, the buyer's and that of the leader, whose cockpit
// counts the volume. Each stage needs the records of the one before: batch, trace record,
// published goods, order, confirmation, review.
it('lets a seller publish and sell goods with a trace record (溯源), and lets the buyer review them', { timeout: 180_000 }, async ({ page: seller, phoneOf }) => {
  await signIn(seller, 'test4', `${market}/tracSource/tracSource`)
  await press(seller, '增加管理')
  // Without a batch the record has nothing to belong to, so the page must ask for one first.
  await press(seller, '溯源添加')
  await sees(seller, '请先选择批次')
  await chooseCategory(seller, '水果', '梨')
  await press(seller, '新增批次')
  await fill(seller, { 批次: '秋梨一批' })
  await press(seller, '确定')
  await sees(seller, '新增批次成功', '秋梨一批')
  // Opens the form a second time only to prove that the name of the first batch is not left in it.
  await press(seller, '新增批次')
  expect(await field(seller, '批次').inputValue()).toBe('')
  await press(seller, '取消')
  await press(seller, '溯源添加')
  await press(seller, '08 虫害防治', 'radio')
  await press(seller, '确定')
  await fill(seller, { 虫害种类: '梨木虱', 负责人: '老张' })
  // The picker is confirmed as it opens, so the record takes the time that it offers.
  await press(seller, '发生时间 请选择')
  await press(seller, '确定')
  await givePicture(seller)
  // Saving waits until the picture can be viewed, because the buyer looks for it in this record
  // further down.
  await top(seller).getByRole('button', { name: '查看图片' }).waitFor()
  await press(seller, '保存')
  await sees(seller, '已确认')

  await seller.goto(`/#${market}/release/release`)
  await fillRelease(seller)
  await press(seller, '存草稿')
  await sees(seller, '在售中')
  // The reload discards what the page holds in memory, so the title can come back only from the
  // stored draft. It is polled because the form may be filled in after it appears.
  await seller.reload()
  await press(seller, '商品发布')
  await expect.poll(() => field(seller, '商品标题').inputValue()).toBe('霜降雪梨')
  await top(seller).getByRole('radiogroup', { name: '是否溯源' }).getByRole('radio', { name: '是' }).click()
  await choose(seller, '商品批次', '秋梨一批')
  await choose(seller, '溯源记录', '虫害防治')
  await press(seller, '立即发布')
  await sees(seller, '发布成功', '乡村超市')
  // Publishing must remove the draft, or the next release would start with the data of these
  // goods.
  expect(await seller.evaluate(() => localStorage.getItem('app:zcGoodInfo'))).toBeNull()

  const buyer = await phoneOf('test5', home)
  await press(buyer, '水果', 'tab')
  // The pear could also be seen in the unfiltered list. Only when the eggs have gone is it certain
  // that the list of the category is showing.
  await rowOf(buyer, '土鸡蛋').waitFor({ state: 'hidden' })
  await sees(buyer, '霜降雪梨')
  expect(await top(buyer).getByRole('tab', { name: '发布' }).count()).toBe(0)
  await press(buyer, '搜索')
  await top(buyer).getByRole('searchbox').fill('雪梨')
  await buyer.keyboard.press('Enter')
  await press(buyer, '霜降雪梨')
  await text(buyer, '经某区块链认证').click()
  await text(buyer, '虫害防治').click()
  await sees(buyer, '梨木虱')
  // Waits for the loaded picture, not just for its place in the gallery.
  await top(buyer).locator('.gallery .picture-loaded').waitFor()
  await press(buyer, '返回')
  await press(buyer, '收藏')
  await sees(buyer, '收藏成功')
  await press(buyer, '关注商家')
  await sees(buyer, '已关注')
  await press(buyer, '我想要')
  // 6 is more than the stock and must be refused with the sheet left open, so that the buyer can
  // correct it to 3. The total then shows 7.5, which is 3 × 2.5.
  await buyer.getByRole('spinbutton').fill('6')
  await press(buyer, '确认')
  await sees(buyer, '商品数量已经超出库存量')
  await buyer.getByRole('spinbutton').fill('3')
  await sees(buyer, '￥ 7.5元')
  await press(buyer, '确认')
  await sees(buyer, '下单成功，请等待卖家确认', '买家订单管理', '数量：×3')

  const leader = await phoneOf('test1', '/pages/cockpit/cockpit')
  // Reads the digits after the label. Without a match the result is NaN, and `toBe` takes NaN as
  // equal to NaN, so the comparison further down would prove nothing. The label must therefore be
  // on the page before the first reading.
  const volume = async () => Number(/总成交量\s*(\d+)/.exec(await top(leader).textContent() ?? '')?.[1])
  await sees(leader, '总成交量')
  const before = await volume()

  await top(seller).getByRole('tab', { name: /我的/ }).click()
  // The name must contain a 3 before the label here. After the sale is confirmed, the exact name
  // without a number is expected.
  await top(seller).getByRole('button', { name: /3.*卖家订单管理/ }).click()
  await pressIn(seller, '霜降雪梨', '确认交易')
  await sees(seller, '交易成功')
  await press(seller, '返回')
  await top(seller).getByRole('button', { name: '卖家订单管理', exact: true }).waitFor()
  await press(seller, '卖家统计')
  await rowOf(seller, '霜降雪梨').getByText('总成交额 7.5元').waitFor()
  // The leader's page was opened before the sale, so it has to load again. The volume grows by the
  // quantity of 3, not by one order.
  await leader.reload()
  await expect.poll(volume).toBe(before + 3)

  await pressIn(buyer, '霜降雪梨', '再来一单')
  await sees(buyer, '2斤')
  await press(buyer, '评价', 'tab')
  // The review is markup that would run a script if it were inserted as HTML. The page must show
  // it literally, as the last check of this test expects.
  await fill(buyer, { 欢迎大家评论: '<img src=x onerror=alert(1)>好吃' })
  await press(buyer, '发送')
  await sees(buyer, '用户评价（1）', '好评(1)', '<img src=x onerror=alert(1)>好吃')
})

it('buys goods from the cart, and removes only the goods of the selected seller from the cart', async ({ page }) => {
  await signIn(page, 'test4', detailOf('西红柿'))
  await press(page, '加入购物车')
  await sees(page, '购物车添加成功', '买家订单管理')
  await rowOf(page, '西红柿').getByText('数量：×1').waitFor()
  // On another phone the user has added more of the same goods.
  orders.where({ productId: goodsNamed('西红柿').productId, orderType: '0' }).all.forEach(line => line.tradeNum += 4)
  // The page still shows 1, while the record now holds 1 + 4 = 5. The first tap must therefore
  // show the new quantity instead of buying, and only the second tap buys.
  await pressIn(page, '西红柿', '购买')
  await sees(page, '内容有更新，请核对后再操作', '数量：×5')
  await pressIn(page, '西红柿', '购买')
  await rowOf(page, '西红柿').waitFor({ state: 'hidden' })

  await rowOf(page, '核桃').click()
  // Listening starts before the tap, so a quick reply is not missed. The favourite is stored
  // before the cart's reply is held, which keeps the two requests apart.
  await Promise.all([page.waitForResponse(/updateXccsUserProductHistory/), press(page, '收藏')])
  // Has to be in place before the return, because that is what makes the cart load again.
  const release = await hold(page, 'getProductOrderInfo')
  await press(page, '返回')
  await press(page, '批量管理')
  await press(page, goodsNamed('核桃').productUserName, 'checkbox')
  // The reply to the reload of the cart arrives only now. It brings no changes, so it must not clear the selection.
  release()
  // Lets the released reply reach the page before the deletion. Otherwise the test could pass
  // without the reload having had a chance to clear the selection.
  await page.waitForLoadState('networkidle')
  await press(page, '删除')
  await sees(page, '删除成功！')
  await rowOf(page, '核桃').waitFor({ state: 'hidden' })
  // The eggs must stay in the cart, since only the seller of the walnuts was selected, and nothing
  // may remain selected after the deletion.
  await sees(page, '土鸡蛋', '全选(0)')
  await press(page, '购买成功', 'tab')
  await rowOf(page, '西红柿').getByText('待卖家确认').waitFor()
  expect(await text(page, '全选').count()).toBe(0)
  // The purchase must leave exactly one unread record for the tomatoes.
  expect(orders.where({ productId: goodsNamed('西红柿').productId, isRead: '0' }).all).toHaveLength(1)
})

it('runs no scripts in a seller\'s description, and removes goods from the favourites without removing the user\'s recommendation', async ({ page }) => {
  await signIn(page, 'test4')
  // The goods carry two marks at once, `1,4`, so that removing one can be told apart from removing
  // both. The description mixes harmless formatting with a picture whose error handler would
  // change the title.
  platform.answer(xccsService, {
    getProductDetailInfo: () => ({ ...goodsNamed('西红柿'), recommend: '1,4', discriptiom: '<b>自家种的</b><img src="data:," onerror="document.title=1">' }),
    updateXccsUserProductHistory: () => ({ code: '200', message: '已取消收藏' }),
  })
  await page.goto(`/#${detailOf('西红柿')}`)
  await sees(page, '自家种的')
  // The text has been shown by now, so the description is rendered and the missing handler is not
  // just a matter of timing.
  expect(await top(page).locator('[onerror]').count()).toBe(0)
  await press(page, '收藏')
  await top(page).getByRole('button', { name: '收藏', pressed: false }).waitFor()
  await top(page).getByRole('button', { name: '推荐', pressed: true }).waitFor()
  // The request must name the one mark to remove. The other button staying pressed shows that the
  // page handles the two separately.
  expect(platform.lastRequest(xccsService, 'updateXccsUserProductHistory')).toMatchObject({ productId: goodsNamed('西红柿').productId, type: mark.collected })
})

it('reports that goods are no longer sold, and lets the user go back or view them anyway', async ({ page }) => {
  await signIn(page, 'test5', home)
  await sees(page, '西红柿')
  // Changed only after the list has loaded, so the list still offers the tomatoes and the page
  // that opens has to discover the new state.
  goodsNamed('西红柿').sellStatus = '2'
  await pressIn(page, '西红柿', goodsNamed('西红柿').productName)
  await sees(page, '该商品已下架')
  await page.getByRole('dialog').getByRole('button', { name: '返回' }).click()
  await sees(page, '乡村超市')

  // After "继续查看" the page stays open: buyers who have already ordered need the route to the seller, which is in the sheet that "我想要" opens.
  await page.goto(`/#${detailOf('西红柿')}`)
  await press(page, '继续查看')
  await press(page, '我想要')
  await sees(page, /导航去我家/)
})

// Each row gives a name for the test, the fields that replace those of the tomatoes, and the
// message that the user must see.
it.for([
  ['已售完', { sellStatus: '1' }, '该商品已售完'],
  ['已下架', { sellStatus: '2' }, '该商品已下架'],
  ['已删除', { sellStatus: '3' }, '该商品已删除'],
  ['已禁售', { sellStatus: '4' }, '该商品已禁售'],
  ['sold by a shop', { storeId: '1' }, '该商品请在“家有鲜菜”购买'],
] as const)('orders no goods that are %s, and does not put them into the cart', async ([, offer, reason], { page }) => {
  // An order would be answered with success, so if none is placed, it is the page that has held it
  // back and not the platform.
  platform.answer(xccsService, { getProductDetailInfo: () => ({ ...goodsNamed('西红柿'), ...offer }), addXccsOrderInfo: () => ({ code: '200' }) })
  await signIn(page, 'test5', detailOf('西红柿'))
  // For the states 1, 2 and 4 a notice covers the page and has to be dismissed first. For state 3
  // and for the goods of a shop the test has no such button to press.
  if ('sellStatus' in offer && offer.sellStatus !== '3')
    await press(page, '继续查看')
  const message = page.locator('.app-toast').filter({ hasText: reason })
  await press(page, '加入购物车')
  await message.waitFor()
  // The same message is expected again after the next taps. If the first toast were still there,
  // the second wait would be met by it.
  await message.waitFor({ state: 'detached' })
  await press(page, '我想要')
  await press(page, '确认')
  await message.waitFor()
  expect(platform.lastRequest(xccsService, 'addXccsOrderInfo')).toBeUndefined()
})

// The counterpart of the refusals above: an empty sale state and a `storeId` of `0` must count as
// goods that can be ordered, whereas a `storeId` of `1` does not.
it('orders goods without a sale state or shop', async ({ page }) => {
  platform.answer(xccsService, { getProductDetailInfo: () => ({ ...goodsNamed('西红柿'), sellStatus: '', storeId: '0' }) })
  await signIn(page, 'test5', detailOf('西红柿'))
  await press(page, '我想要')
  await press(page, '确认')
  await sees(page, '下单成功，请等待卖家确认')
})

it('after a lost request, does not mistake an earlier order of the same goods for the new one', async ({ page, allowedErrors }) => {
  allowedErrors.push(/Failed to load resource|UNAVAILABLE/)
  await signIn(page, 'test5', detailOf('西红柿'))
  // Places an identical order first, which the page could later confuse with the one whose request
  // fails.
  await press(page, '我想要')
  await press(page, '确认')
  await sees(page, '买家订单管理')
  await press(page, '返回')
  await press(page, '我想要')
  // After this failure the page cannot know whether the order was stored, so it must say that it
  // may have been, and ask before sending it again.
  platform.trouble('addXccsOrderInfo', { http: 504 })
  await press(page, '确认')
  await sees(page, '可能已经成功')
  await press(page, '我知道了')
  await press(page, '确认')
  await sees(page, '上次提交的内容可能已经保存，这次仍要提交吗？')
  const ordered = () => orders.where({ createUserId: accountOf('test5').userId, orderType: '1', productId: goodsNamed('西红柿').productId }).all
  // Counted after the failed attempt, so one more order can come only from the confirmation that
  // follows.
  const before = ordered().length
  await press(page, '确定')
  await sees(page, '买家订单管理')
  expect(ordered()).toHaveLength(before + 1)
})

it('after a lost reply, finds the order although it has taken the rest of the stock', async ({ page, allowedErrors }) => {
  allowedErrors.push(/UNAVAILABLE|50[34]/)
  const item = goodsNamed('西红柿')
  // The stock equals the quantity ordered below, so the stored order leaves 2 − 2 = 0. The second
  // attempt then meets goods that its own first attempt has sold out.
  item.stock = '2'
  await signIn(page, 'test5', detailOf('西红柿'))
  await press(page, '我想要')
  await page.getByRole('spinbutton').fill('2')
  const reconnect = loseConnection('addXccsOrderInfo')
  await press(page, '确认')
  await press(page, '我知道了')
  reconnect()
  // With the connection back, the page first gives notice of the changed goods. After that notice
  // is dismissed, confirming must find the stored order and report success, not refuse for lack of
  // stock.
  await press(page, '确认')
  await press(page, '继续查看')
  await press(page, '确认')
  await sees(page, '下单成功，请等待卖家确认', '买家订单管理')
  // One record proves that the repeated confirmation did not place a second order.
  expect(orders.where({ createUserId: accountOf('test5').userId, orderType: '1', productId: item.productId }).all).toHaveLength(1)
})

it('orders nothing if the buyer has emptied the quantity or typed 0, or taps twice after the seller has raised the price', async ({ page }) => {
  // Installed before the page loads, so that the test controls its timers during the double tap.
  await page.clock.install()
  await signIn(page, 'test5', detailOf('西红柿'))
  await press(page, '我想要')
  for (const quantity of ['', '0']) {
    await page.getByRole('spinbutton').fill(quantity)
    await press(page, '确认')
    await sees(page, '请输入数量')
    // Both quantities give the same message, so the toast of the first round must be gone before
    // the second round looks for its own.
    await page.locator('.app-toast').waitFor({ state: 'detached' })
  }
  await page.getByRole('spinbutton').fill('2')
  goodsNamed('西红柿').salePrice = '9.5'
  // The first tap discovers the raised price. The second must not count as consent to it: the new
  // total, 2 × 9.5 = 19, has to be shown, and no order may be sent until a separate tap.
  await tapTwice(page, page.getByRole('button', { name: '确认' }), () => text(page, '内容有更新，请核对后再操作').isVisible())
  await sees(page, '内容有更新，请核对后再操作', '￥ 19元')
  expect(platform.lastRequest(xccsService, 'addXccsOrderInfo')).toBeUndefined()
  await press(page, '确认')
  await sees(page, '下单成功，请等待卖家确认', '买家订单管理', '数量：×2')
  await press(page, '返回')
  // Going back after the order must not bring the buyer to a sheet that is still open and could
  // order again.
  expect(await page.getByRole('spinbutton').count()).toBe(0)
})

it('does not delete an order as unconfirmed that the seller has just confirmed', async ({ page }) => {
  const [order] = orders.where({ createUserId: accountOf('test5').userId, modelType: '0', orderType: '1' }).all
  const { productName } = order!
  await signIn(page, 'test5', `${market}/buyerOrder/buyerOrder?id=1`)
  await rowOf(page, productName).getByText('待卖家确认').waitFor()
  // The seller's confirmation is simulated in the record, while the page goes on showing the order
  // as waiting. The tap must compare the two before it sends anything.
  order!.orderType = '4'
  await pressIn(page, productName, '删除')
  await sees(page, '内容有更新，请核对后再操作')
  await rowOf(page, productName).getByText('交易成功').waitFor()
  expect(platform.lastRequest(xccsService, 'updateXccsOrderInfo')).toBeUndefined()

  // Puts the order back, to repeat the check for deletion by selection, which uses another
  // request.
  order!.orderType = '1'
  await page.reload()
  await rowOf(page, productName).getByText('待卖家确认').waitFor()
  await press(page, '批量管理')
  await press(page, productName, 'checkbox')
  // Limited to the footer, because the rows have delete buttons of their own.
  const remove = top(page).getByRole('contentinfo').getByRole('button', { name: '删除' })
  order!.orderType = '4'
  await remove.click()
  // The selection is cleared along with the notice, so the buyer has to choose the order again
  // knowing its new state.
  await sees(page, '内容有更新，请核对后再操作', '全选(0)')
  expect(platform.lastRequest(xccsService, 'batchDeleteXccsOrderInfo')).toBeUndefined()
  // The buyer still wants to delete the order. The seller has looked at it meanwhile, which does not matter.
  await press(page, productName, 'checkbox')
  // Only changes that matter to the buyer may stop the deletion. A changed read mark must let the
  // very next tap through.
  order!.isRead = '1'
  await remove.click()
  await sees(page, '删除成功！')
})

it('does not confirm an order that the buyer has just cancelled', async ({ page }) => {
  const order = orders.where({ productUserId: accountOf('test4').userId, modelType: '0', orderType: '1' }).all[0]!
  await signIn(page, 'test4', `${market}/sellerOrder/sellerOrder`)
  await sees(page, `购买人：${order.createUserName}`)
  // The buyer's cancellation reaches the record after the seller's list has loaded, so the button
  // is still offered and the tap has to notice it.
  order.orderType = '6'
  await pressIn(page, `购买人：${order.createUserName}`, '确认交易')
  await sees(page, '内容有更新，请核对后再操作')
  expect(platform.lastRequest(xccsService, 'updateXccsOrderInfo')).toBeUndefined()
})

it('says that an order was cancelled, not deleted, if the seller had not confirmed it', async ({ page }) => {
  await signIn(page, 'test5', `${market}/buyerOrder/buyerOrder?id=1`)
  // The row is found by its state, since the wording depends on that: an order still waiting for
  // the seller is cancelled, not just deleted.
  await pressIn(page, '待卖家确认', '删除')
  await sees(page, '订单已取消')
})

it('says that deleted orders were cancelled, also if the seller has left the selection mode before the reply', async ({ page }) => {
  await signIn(page, 'test4', `${market}/sellerOrder/sellerOrder`)
  await press(page, '批量管理')
  await page.getByRole('checkbox', { name: /全选/ }).click()
  const release = await hold(page, 'batchDeleteXccsOrderInfo')
  // Waits until the deletion is on its way before leaving the selection mode. The message must
  // then rest on what was sent, not on a selection that no longer exists.
  await Promise.all([page.waitForRequest(/batchDeleteXccsOrderInfo/), press(page, '删除')])
  await press(page, '批量管理')
  release()
  await sees(page, '删除成功，未确认的订单已取消')
})

it('reports that ordered goods no longer exist, and does not offer to buy them', async ({ page }) => {
  await signIn(page, 'test4', `${market}/buyerOrder/buyerOrder?id=1`)
  await sees(page, '西红柿')
  // Removed after the order list has loaded, so the order is still there while the goods it points
  // to are not.
  goods.delete(goodsNamed('西红柿').productId)
  await pressIn(page, '西红柿', '再来一单')
  await sees(page, '该商品已不存在')
  expect(await text(page, '我想要').count()).toBe(0)
})

it('rounds a total price, and says that a sale was cancelled or deleted by the buyer', async ({ page }) => {
  platform.answer(xccsService, {
    // In floating point 1.1 * 3 gives 3.3000000000000003, which must appear as 3.3. The row is
    // returned only when the request is not for state 1, so it shows up under the sales records.
    getProductOrderInfo: ({ orderType }) => ({ xccsOrderInfoDtoList: orderType === '1' ? [] : [{ orderId: '1', orderType: '6', totalPrice: 1.1 * 3 }] }),
  })
  await signIn(page, 'test4', `${market}/sellerOrder/sellerOrder`)
  await press(page, '销售记录', 'tab')
  await sees(page, '总价：3.3元', '买家已取消或删除')
})

it('leaves out of the sales records what was never sold, and rounds the amounts in the statistics of the seller', async ({ page }) => {
  // Each buyer is named after the state of the order, so the page tells which ones were kept. Of
  // the seven, 1, 4, 6 and the empty state remain, which makes the 4 in the heading; 0, 5 and 7
  // are left out.
  const states = [['0', '购物车'], ['1', '已下单'], ['4', '已成交'], ['5', '未付款'], ['6', '已删除'], ['7', '已拒绝'], ['', '无状态']] as const
  const totalPrice = '57.599999999999994'
  platform.answer(xccsService, {
    getProductOrderInfo: () => ({ xccsOrderInfoDtoList: states.map(([orderType, createUserName]) => ({ orderType, createUserName })) }),
    findTradeOrderNum: () => ({ totalPrice, totalPriceMonth: '1.2E7' }),
    findTradeOrderList: () => ({ tradeOrderListList: [{ productId: '1', totalPrice }] }),
  })
  await signIn(page, 'test5', detailOf('西红柿'))
  await press(page, '销售记录', 'tab')
  await sees(page, '销售记录(4)', '已下单', '已成交', '已删除', '无状态')

  await page.goto(`/#${market}/sellerStatistics/sellerStatistics`)
  // 57.599999999999994 is rounded to 57.6, while 1.2E7 stays as it was sent. The anchored patterns
  // demand the amount alone, so the labelled total cannot stand in for them.
  await sees(page, '总成交额 57.6元', /^57\.6元$/, /^1\.2E7元$/)
})

it.for([
  'sellerOrder/sellerOrder',
  'center/myFootprint',
])('selects all rows of a day with its checkbox, although a long list is rendered only as the user scrolls: %s', async (route, { page }) => {
  // The rows carry both kinds of id, so the same list serves both pages. The first 150 belong to
  // 2026-05-02 and the other 50 to the day before.
  const rows = Array.from({ length: 200 }, (_, index) => ({ orderId: `${index}`, historyId: `${index}`, createTime: index < 150 ? '2026-05-02 08:00:00' : '2026-05-01 08:00:00' }))
  platform.answer(xccsService, { getProductOrderInfo: () => ({ xccsOrderInfoDtoList: rows }), getProductInfoByKeyword: () => ({ productInfoResList: rows }) })
  await signIn(page, 'test4', `${market}/${route}`)
  await press(page, '批量管理')
  await press(page, '2026-05-02', 'checkbox')
  await sees(page, '全选(150)')
  // All 150 rows of the day are selected although fewer than 100 rows are in the page, so the
  // selection must come from the data and not from rendered checkboxes.
  expect(await top(page).locator('.list-row').count()).toBeLessThan(100)
})

it('confirms two orders in a row although the list is reloaded in between', async ({ page }) => {
  const lines = ['一', '二'].map(name => ({ orderId: name, productId: name, productName: `${name}号梨`, orderType: '1' }))
  const confirmed: string[] = []
  platform.answer(xccsService, {
    // Leaves out what has been confirmed, so the reload after the first confirmation removes that
    // row while the second tap is still waiting.
    getProductOrderInfo: () => ({ xccsOrderInfoDtoList: lines.filter(({ orderId }) => !confirmed.includes(orderId)) }),
    updateXccsOrderInfo: ({ orderId }) => {
      confirmed.push(orderId)
      return { code: '200' }
    },
  })
  await signIn(page, 'test4', `${market}/sellerOrder/sellerOrder`)
  await sees(page, '一号梨', '二号梨')
  const releaseWrite = await hold(page, 'updateXccsOrderInfo')
  await pressIn(page, '一号梨', '确认交易')
  // The platform has already carried out the first confirmation, and only its reply is held back.
  // The page must therefore still regard the action as unfinished.
  await expect.poll(() => confirmed).toEqual(['一'])
  const release = await hold(page, 'getProductOrderInfo')
  await pressIn(page, '二号梨', '确认交易')
  await sees(page, '上一项操作尚未完成，请稍候')
  // Opacity is compared as text, which works because a value such as 0.5 sorts before 1.
  const isDim = (row: string) => rowOf(page, row).getByRole('button', { name: '确认交易' }).evaluate(button => getComputedStyle(button).opacity < '1')
  expect([await isDim('一号梨'), await isDim('二号梨')]).toEqual([true, true])
  releaseWrite()
  release()
  // No further tap is made, so the second one must have been kept and carried out once the first
  // action was over.
  await expect.poll(() => confirmed).toEqual(['一', '二'])
  await rowOf(page, '二号梨').waitFor({ state: 'hidden' })
})

it('keeps a list sorted after a reload, and accepts taps on a product page that is being reloaded', async ({ page }) => {
  const { productUserId } = goodsNamed('苹果')
  await signIn(page, 'test5', `${market}/storeHome/storeHome?id=${productUserId}`)
  await sees(page, '苹果')
  await press(page, '销售量')
  await press(page, '销售量')
  const names = () => top(page).locator('.goods-row .title').allInnerTexts()
  const sorted = await names()
  await pressIn(page, '苹果', goodsNamed('苹果').productName)
  await press(page, '收藏')
  await sees(page, '收藏成功')
  // Listening starts before the return, which triggers the request. Only after the reply and a
  // little time for rendering is the order of the names compared with the one sorted earlier.
  const reloaded = page.waitForResponse(/getProductInfoByKeyword/)
  await press(page, '返回')
  await reloaded
  await elapse(page)
  expect(await names()).toEqual(sorted)

  await pressIn(page, '苹果', goodsNamed('苹果').productName)
  await press(page, '收藏')
  await press(page, '商家主页')
  await sees(page, '全部商品')
  // Keeps the product page in the middle of its reload, so that the tap on 推荐 falls into that time
  // and must still succeed after the release.
  const release = await hold(page, 'getProductDetailInfo')
  await press(page, '返回')
  await press(page, '推荐')
  release()
  await sees(page, '推荐成功')
  await top(page).getByRole('button', { name: '推荐', pressed: true }).waitFor()

  await press(page, '商家主页')
  await press(page, '关注')
  await sees(page, '关注成功')
  const releaseAgain = await hold(page, 'getProductDetailInfo')
  await press(page, '返回')
  // The product page is still reloading. Following the seller has not changed the offer (name, price, unit and sale state), so this tap
  // must work without asking the user to check the new data.
  await press(page, '推荐')
  releaseAgain()
  // The goods were recommended above, so this second tap takes the recommendation back.
  await top(page).getByRole('button', { name: '推荐', pressed: false }).waitFor()
})

it('shows a question that was stored although the reply was lost', async ({ page, allowedErrors }) => {
  allowedErrors.push(/504|UNAVAILABLE/)
  await signIn(page, 'test5', detailOf('苹果'))
  await press(page, '留言', 'tab')
  await top(page).getByPlaceholder('欢迎大家评论').fill('十斤能便宜吗')
  // The question is stored but its reply does not arrive. The page has to find that out and report
  // success, so that the user does not ask twice.
  platform.trouble('addXccsProductLeaveWords', 'lost')
  await press(page, '提交')
  await sees(page, '留言成功')
  await rowOf(page, '十斤能便宜吗').getByText('问', { exact: true }).waitFor()
})

it('copies the WeChat id of the seller in a web view that refuses to write to the clipboard', async ({ page, allowedErrors }) => {
  allowedErrors.push(/Write permission denied/)
  await page.context().grantPermissions(['geolocation', 'clipboard-read', 'clipboard-write'])
  await signIn(page, 'test5', detailOf('苹果'))
  await press(page, '我想要')
  await page.evaluate(async () => {
    // Empties the clipboard first, so that a value left from earlier cannot pass for a copied one.
    // From then on `writeText` refuses, and the app must copy in another way.
    await navigator.clipboard.writeText('')
    navigator.clipboard.writeText = () => Promise.reject(new Error('Write permission denied'))
  })
  await press(page, '复制')
  await sees(page, '已复制')
  expect(await page.evaluate('navigator.clipboard.readText()')).toBe(goodsNamed('苹果').wechat)
})

it('calls the seller, copies their WeChat id and opens the route to their address', async ({ page }) => {
  const { phone, wechat, address } = goodsNamed('西红柿')
  await page.context().grantPermissions(['geolocation', 'clipboard-read', 'clipboard-write'])
  await signIn(page, 'test5', detailOf('西红柿'))
  await press(page, '我想要')
  await press(page, '复制')
  await sees(page, '已复制')
  expect(await page.evaluate('navigator.clipboard.readText()')).toBe(wechat)

  // Records the address instead of opening a window. It returns an object, so the app does not
  // take the call for a blocked window.
  await page.evaluate('window.open = url => { window.opened = url; return {} }')
  await text(page, '导航去我家').click()
  expect(await (await page.waitForFunction(() => (window as { opened?: string }).opened)).jsonValue()).toContain(encodeURIComponent(address))

  const dialled = await watchDialler(page)
  await text(page, '打电话').click()
  await expect.poll(() => dialled).toEqual([phone])
})

it('filters and sorts the reviews of goods, shows more of them on request, and stores the answer to a question', async ({ page }) => {
  await signIn(page, 'test4', detailOf('西红柿'))
  // The first 20 reviews have 4 stars and the last 5 have 3, hence the counts 20 and 5. The
  // replacement pads days of one digit, turning `2024-03-1` into `2024-03-01`.
  const xccsAppraiseDtoList = Array.from({ length: 25 }, (_, at) => ({ content: `第${at + 1}条`, appraiseStar: at < 20 ? 4 : 3, createTime: `2024-03-${at + 1} 10:20:30.0`.replace(/-(\d) /, '-0$1 ') }))
  platform.answer(xccsService, { getProductAppraiseInfo: () => ({ xccsAppraiseDtoList }) })
  const shown = text(page, /^第\d+条$/)
  await press(page, '评价', 'tab')
  await sees(page, '用户评价（25）', '好评(20)', /^2024-03-01 10:20:30$/)
  // 10 reviews are shown at first, and two requests for more bring up the rest of the 25.
  expect(await shown.count()).toBe(10)
  await press(page, '查看更多')
  await press(page, '查看更多')
  await sees(page, '实在没有了...', '第25条')
  await press(page, '中/差评(5)')
  await press(page, '按时间排序')
  // By time the newest comes first, so the 25th review leads. In the default order the first of
  // the five is the 21st.
  expect([await shown.count(), await shown.first().textContent()]).toEqual([5, '第25条'])
  await press(page, '默认排序')
  expect(await shown.first().textContent()).toBe('第21条')
  await press(page, '按时间排序')
  await press(page, '中/差评(5)')
  expect(await shown.first().textContent()).toBe('第21条')

  await press(page, '留言', 'tab')
  await press(page, '回答')
  // An empty answer must be refused with the dialog left open, so that the text can still be
  // entered.
  await press(page, '确定')
  await sees(page, '请输入回答')
  await page.locator('.form-dialog textarea').fill('我上周去过，很好找')
  await press(page, '确定')
  await rowOf(page, '我上周去过').getByText('答', { exact: true }).waitFor()
})

it('on a double tap, does not send an empty review or question after the first one', async ({ page }) => {
  await page.clock.install()
  await signIn(page, 'test4', detailOf('西红柿'))
  // The last round leaves 500 milliseconds between the taps, the others none.
  for (const [tab, button, method, content, delay] of [
    ['评价', '发送', 'addXccsAppraise', '很新鲜', 0],
    ['留言', '提交', 'addXccsProductLeaveWords', '多少钱', 0],
    ['评价', '发送', 'addXccsAppraise', '很甜', 500],
  ] as const) {
    await press(page, tab, 'tab')
    await sees(page, button)
    await fill(page, { 欢迎大家评论: content })
    await tapTwice(page, top(page).getByRole('button', { name: button }), async () => {
      // Wait without advancing the phone's clock: however slow the connection is, the second tap comes soon after the first.
      await expect.poll(() => field(page, '欢迎大家评论').inputValue()).toBe('')
      await page.clock.runFor(delay)
      return true
    })
    // The field is empty at the second tap, so a second request would carry empty content. The
    // last one must still hold the typed text, and the page may not ask whether to send it again.
    expect([platform.lastRequest(xccsService, method)!.content, await text(page, /仍要发送吗/).count()]).toEqual([content, 0])
    // After a review, the page ignores taps for a moment.
    await elapse(page, 600)
  }
})

it('stores an answer with the right question, even if the answer is sent late', async ({ page }) => {
  await signIn(page, 'test4')
  await page.goto(`/#${detailOf('西红柿')}`)
  await press(page, '留言', 'tab')
  const ask = async (content: string) => {
    await field(page, '欢迎大家评论').fill(content)
    await press(page, '提交')
  }
  await ask('周末摘吗')
  await sees(page, '留言成功', '周末摘吗')
  // While a question is being sent, the user cannot answer another question.
  const releaseQuestion = await hold(page, 'addXccsProductLeaveWords')
  await page.locator('.app-toast').waitFor({ state: 'detached' })
  await ask('有小果吗')
  await text(page, '回答').first().click()
  await sees(page, '正在提交，请稍候')
  releaseQuestion()
  await sees(page, '有小果吗')
  expect(await field(page, '欢迎大家评论').inputValue()).toBe('')

  // The reply to the favourite is held so that the answer has to wait behind it and is sent only
  // after the user has left the dialog.
  const release = await hold(page, 'updateXccsUserProductHistory')
  await press(page, '收藏')
  // The newest question stands first, so the second button belongs to 周末摘吗. The stored answer must
  // point to that question although the page has moved on.
  await text(page, '回答').nth(1).click()
  await page.locator('.form-dialog textarea').fill('周六上午')
  await press(page, '确定')
  await page.evaluate(() => history.back())
  await elapse(page)
  release()
  await expect.poll(() => leaveWords.where({ content: '周六上午' }).all).toHaveLength(1)
  const [answer] = leaveWords.where({ content: '周六上午' }).all
  expect(leaveWords.get(answer!.parentLeaveWordId)!.content).toBe('周末摘吗')
})

it('keeps the tabs of the home page in place when the adverts and discounts cannot be loaded', async ({ page, allowedErrors }) => {
  allowedErrors.push(/UNAVAILABLE/)
  await signIn(page, 'test4', '/pages/user/user')
  // The failures are prepared and held, so that the tabs can be measured first, while the adverts
  // and discounts are still outstanding.
  const [releaseAdverts, releaseDiscounts] = await Promise.all(['finfAdvertXccs', 'findDiscountXccs'].map((method) => {
    platform.trouble(method, 14)
    return hold(page, method)
  }))
  await page.goto(`/#${home}`)
  await sees(page, '西红柿')
  const place = async () => (await top(page).getByRole('tablist').first().boundingBox())!.y
  const before = await place()
  releaseAdverts!()
  releaseDiscounts!()
  await sees(page, '加载失败，点击重试')
  expect(await place()).toBe(before)
})

it('offers to load the categories of the home page again, also when there are no adverts', async ({ page, allowedErrors }) => {
  allowedErrors.push(/UNAVAILABLE/)
  // With empty adverts and discounts, the offer to load again can come only from the categories.
  platform.answer(xccsService, { finfAdvertXccs: () => ({}), findDiscountXccs: () => ({}) })
  platform.trouble('findEnableLeafLayDict', 14)
  await signIn(page, 'test4', home)
  await sees(page, '西红柿')
  await press(page, '加载失败，点击重试')
  await sees(page, '水果')
})

it('renders a long list of goods as the user scrolls, and keeps their place when they return', async ({ page }) => {
  const productInfoResList = Array.from({ length: 200 }, (_, index) => ({ productId: `${index}`, productName: `第${index + 1}种` }))
  platform.answer(xccsService, { getProductInfoByCategory: () => ({ productInfoResList }) })
  await signIn(page, 'test4', home)
  await sees(page, '第1种')
  const body = top(page).locator('.page-body')
  const place = () => body.evaluate(({ scrollTop }) => scrollTop)
  const rows = top(page).locator('.goods-row')
  expect(await rows.count()).toBeLessThan(100)
  // Each attempt scrolls to the end anew, because the list grows as more rows are rendered and its
  // end moves further down.
  await expect.poll(async () => {
    await body.evaluate(body => body.scrollTo(0, body.scrollHeight))
    return rows.count()
  }).toBe(200)

  const before = await place()
  await press(page, '搜索')
  await sees(page, '热门推荐')
  await press(page, '返回')
  await sees(page, '第200种')
  // The list must come back with its rendered rows. With only the first ones, it would be too
  // short to hold the old position.
  expect(await place()).toBe(before)
})
