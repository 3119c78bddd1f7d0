/*
 * Checks what the market does when a request or its reply is lost, and when a reply arrives late.
 * The tests break a chosen method, let the user see the error, restore the connection and repeat
 * the action. They then compare the rows stored by the platform with the count from before,
 * because a success message alone does not show whether something was stored twice. Troubles and
 * held replies must be set up before the tap that sends the request.
 */
import type { Page } from 'playwright-core'
import { accountOf } from '@platform/users'
import { addresses, marks, orders, relations, traces } from '@platform/xccs/records'
import { xccsService } from '@proto/xccs/service'
import { expect, field, fill, hold, it, loseConnection, platform, press, sees, signIn, text } from '../app'
import { pickArea } from '../subsidy/pick-area'
import { detailOf, goodsNamed, market, pressIn } from './market'

/**
 * Loses the connection when `act` calls `method`, and restores it once the user has seen the error. The page keeps its old data until
 * the test calls the returned function, because the replies to the method `read` are held back.
 */
async function loseConnectionDuring(page: Page, method: string, read: string, act: () => Promise<unknown>) {
  const reconnect = loseConnection(method)
  await act()
  await sees(page, '可能已经成功')
  // The hold must be in place before the connection returns. Otherwise a reload could succeed at
  // once and give the page fresh data.
  const release = await hold(page, read)
  reconnect()
  await press(page, '我知道了')
  return release
}

const ofBuyer = { userId: accountOf('test5').userId }

// The last column is a function because the rows are counted anew before the first tap, after it
// and after the second one.
it.for([
  ['收藏', () => detailOf('西红柿'), 'updateXccsUserProductHistory', 'getProductDetailInfo', () => marks.where({ ...ofBuyer, actionType: '1' })],
  ['关注商家', () => detailOf('西红柿'), 'addXccsPeopleRelationship', 'getProductDetailInfo', () => relations.where(ofBuyer)],
  ['关注', () => `${market}/storeHome/storeHome?id=${goodsNamed('西红柿').productUserId}`, 'addXccsPeopleRelationship', 'findProducterPage', () => relations.where(ofBuyer)],
] as const)('does not undo "%s" with a second tap after the connection was lost', async ([name, route, method, read, rows], { page, allowedErrors }) => {
  allowedErrors.push(/UNAVAILABLE|50[34]/)
  await signIn(page, 'test5', route())
  const before = rows().all.length
  const release = await loseConnectionDuring(page, method, read, async () => {
    await press(page, name)
    // Wait until the page has failed to reload its data. On a slow connection, this reload could otherwise still succeed.
    await sees(page, /点击重试/)
  })
  // The first tap was stored although the user saw an error, so only its reply was lost.
  expect(rows().all).toHaveLength(before + 1)
  // The page still shows the state from before the first tap, so this tap asks for the same change
  // again.
  await press(page, name)
  release()
  await sees(page, '操作成功')
  // The second tap reports success, yet the count neither falls back to `before` nor reaches
  // `before + 2`.
  expect(rows().all).toHaveLength(before + 1)
})

it('stores an address only once although the connection is lost and the user enters it again', async ({ page, allowedErrors }) => {
  allowedErrors.push(/UNAVAILABLE|50[34]/)
  // Both tries enter exactly the same contact, so the app can recognise the second one as a
  // repetition.
  const send = async () => {
    await page.goto(`/#${market}/harvestAddress/personPage`)
    await fill(page, { '联系人:': '李四', '联系电话': '13811112222' })
    await pickArea(page, '所在区', 'Mirran市')
    await press(page, '完成')
  }
  await signIn(page, 'test4', `${market}/harvestAddress/harvestAddress?title=address`)
  const release = await loseConnectionDuring(page, 'addXccsAddress', 'findXccsAddressList', send)
  release()
  await press(page, '取消')
  await sees(page, '李四')
  await send()
  await sees(page, '添加成功')
  expect(addresses.where({ linkName: '李四' }).all).toHaveLength(1)
})

it('does not add goods to the cart twice if the user retries after a lost reply, even if they ordered the same goods in between', async ({ page, allowedErrors }) => {
  allowedErrors.push(/UNAVAILABLE|50[34]/)
  // The query runs at each call. Type '0' selects the lines of the cart and type '1' the orders
  // that were placed.
  const linesOf = (orderType: string) => orders.where({ createUserId: accountOf('test4').userId, productId: goodsNamed('核桃').productId, orderType }).all
  const before = linesOf('0')[0]!.tradeNum
  await signIn(page, 'test4', detailOf('核桃'))
  const reconnect = loseConnection('addXccsOrderInfo')
  await press(page, '加入购物车')
  await press(page, '我知道了')
  reconnect()
  // Only the reply to 加入购物车 (add to cart) was lost. The order is sent for the first time, so the app must not ask whether to send it again.
  await press(page, '我想要')
  await press(page, '确认')
  await sees(page, '下单成功，请等待卖家确认', '买家订单管理')
  await press(page, '返回')
  await press(page, '加入购物车')
  await sees(page, '购物车添加成功')
  // The cart was tapped twice but may grow by one: a `tradeNum` of 2 must become 3, not 4.
  // Comparing the whole array also rules out a second cart line for the same goods.
  expect([linesOf('0').map(line => line.tradeNum), linesOf('1').length]).toEqual([[before + 1], 1])
})

it('after a lost request, stores a new trace record (溯源) on the second try although an equal one already exists', async ({ page, allowedErrors }) => {
  allowedErrors.push(/UNAVAILABLE|504/)
  const { categoryBatchId } = goodsNamed('红富士')
  const record = { categoryBatchId, traceType: '施肥', fertilizerRecord: '羊粪', chargePerson: '老张' }
  // This equal record exists before the form is sent, so finding such a record proves nothing
  // about the lost request. The app has to ask the user.
  traces.add(record)
  await signIn(page, 'test4', `${market}/tracSource/tracSourceAdd?id=${categoryBatchId}&type=施肥&num=06`)
  await fill(page, { 化肥记录: '羊粪', 负责人: '老张' })
  platform.trouble('addXccsProductSource', { http: 504 })
  await press(page, '保存')
  await sees(page, '可能已经成功')
  await press(page, '我知道了')
  await press(page, '保存')
  await sees(page, '上次提交的内容可能已经保存，这次仍要提交吗？')
  await press(page, '确定')
  await sees(page, '保存成功')
  // One record was added by the test and one by the second try. The request that ended in 504
  // stored nothing, or there would be three.
  expect(traces.where(record).all).toHaveLength(2)
})

it('adds a variety only once although the reply is lost, and keeps the stock typed into the form for the goods', async ({ page, allowedErrors }) => {
  allowedErrors.push(/503|504|网络|暂时无法连接/)
  await signIn(page, 'test4', `${market}/release/release?id=${goodsNamed('红富士').productId}`)
  await sees(page, '大果')
  await fill(page, { 商品库存: '77' })
  await press(page, '新增品种')
  await fill(page, { 品种: '秦冠' })
  let added = 0
  await page.route('**/api/pzadd', async (route) => {
    added++
    // The request first reaches the platform, which stores the variety. Only then does the
    // platform go down and the page receive a 504, so the page cannot check the result straight
    // away.
    await route.fetch()
    platform.options.isDown = () => true
    await route.fulfill({ status: 504 })
  })
  await press(page, '确定')
  await sees(page, '可能已经成功')
  platform.options.isDown = () => false
  await press(page, '我知道了')
  // This tap must find the stored variety and report success without another request to `pzadd`,
  // which `added` confirms.
  await press(page, '确定')
  await sees(page, '增加成功')
  // Once the new variety is visible, its list has been reloaded. That reload must not replace the
  // typed stock of 77 with the stored one.
  await text(page, '秦冠').waitFor()
  expect(added).toBe(1)
  expect(await field(page, '商品库存').inputValue()).toBe('77')
  await press(page, '保存')
  await expect.poll(() => platform.lastRequest(xccsService, 'updateProductInfo')).toMatchObject({ stock: 77 })
  await sees(page, '编辑成功')
})

const ofApples = (page: string) => `${market}/${page}?id=${goodsNamed('红富士').productId}`

async function openReport(page: Page) {
  await press(page, '更多')
  await text(page, /^举报$/).click()
}

it.for([
  ['trace batch', 'tracSource/tracSoureList', (page: Page) => press(page, '新增批次'), '批次', '确定', 'addXccsCategoryBatch', '新增批次成功'],
  ['variety', 'release/release', (page: Page) => press(page, '新增品种'), '品种', '确定', 'pzadd', '增加成功'],
  ['report', 'goodDetail/goodDetail', openReport, '请填写举报原因', '举报', 'addXccsInform', '举报成功'],
] as const)('keeps the text typed for a second %s when the reply to the first one arrives, and clears the text once the second one is sent', async ([, route, open, label, send, method, done], { page }) => {
  // A locator searches the page at each use, so this one also finds the field after the dialog was
  // closed and opened again.
  const words = field(page, label)
  await signIn(page, 'test4', '/pages/user/user')
  await page.goto(`/#${ofApples(route)}`)
  await sees(page, /红富士|第一批次|大果/)
  await open(page)
  await words.fill('甲')
  const release = await hold(page, method)
  await press(page, send)
  await sees(page, '请稍候')
  // Going back closes the dialog while the first reply is still held. The page beneath stays, so
  // the dialog can be opened again.
  await page.evaluate(() => history.back())
  await words.waitFor({ state: 'hidden' })
  await open(page)
  await words.fill('乙')
  release()
  await sees(page, done)
  expect(await words.inputValue()).toBe('乙')

  // The second success has the same text as the first. Without this wait, the old toast could
  // satisfy the next check.
  await page.locator('.app-toast').waitFor({ state: 'detached' })
  await press(page, send)
  await sees(page, done)
  await words.waitFor({ state: 'hidden' })
  await open(page)
  expect(await words.inputValue()).toBe('')
})

it('does not report an order as confirmed if the buyer has cancelled it', async ({ page, allowedErrors }) => {
  allowedErrors.push(/UNAVAILABLE|504/)
  const order = orders.where({ productUserId: accountOf('test4').userId, orderType: '1', modelType: '0' }).all[0]!
  await signIn(page, 'test4', `${market}/sellerOrder/sellerOrder`)
  await sees(page, `购买人：${order.createUserName}`)
  platform.trouble('updateXccsOrderInfo', 'lost')
  // The handler cancels the order before it refuses the confirmation, and the reply is lost as
  // well. The app then finds an order that has left its old state, which must not count as a
  // confirmation.
  platform.answer(xccsService, {
    updateXccsOrderInfo() {
      order.orderType = '6'
      return { code: '500' }
    },
  })
  await pressIn(page, `购买人：${order.createUserName}`, '确认交易')
  await sees(page, '可能已经成功')
  // This shows that the handler ran, so the message above belongs to a request that reached the
  // service.
  expect(order.orderType).toBe('6')
})
