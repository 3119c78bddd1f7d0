/*
 * Tests the land exchange, where a villager offers a parcel or posts a wish for land, a neighbour
 * responds, and the author confirms. Several tests disturb the traffic: with `'lost'` the service
 * stores a call but its reply disappears, with `{ http: 504 }` the call never reaches the service,
 * and `hold` delays the reply. They then compare the rows of `offers` and `wishes` with what the
 * user was told, so that nothing is stored twice and nothing is wrongly reported as stored.
 */
import type { Page } from 'playwright-core'
import { offers } from '@platform/tddp/offers'
import { wishes } from '@platform/tddp/wishes'
import { accountOf } from '@platform/users'
import { parcels } from '@platform/zara/land'
import { tddpService } from '@proto/tddp/service'
import { zaraService } from '@proto/zara/service'
import { choose, expect, field, fill, hold, it, loseConnection, platform, press, sees, signIn, stopClock, tapTwice, text, top } from '../app'
import { addPicture, watchDialler } from '../boards'
import { testForms } from '../form-troubles'

const home = '/packages/tavlo-tddp-app/pages/index'
const villager = '/packages/tavlo-tddp-app/pages/villager'
/**
 * A function, so that each use reads the row as it is at that moment; the first test changes its
 * size.
 */
const freeParcel = () => parcels.all[2]!
const contact = { 联系人: '张玉勇', 联系电话: '13900000005' }

async function fillOffer(page: Page) {
  await choose(page, '地块名称', freeParcel().landName)
  await fill(page, { 流转年限: '2', 单价: '600.5', ...contact })
  await addPicture(page)
}

/**
 * Enters a complete wish but does not send it. Tests that need an invalid value overwrite a single
 * field afterwards.
 */
async function fillWish(page: Page) {
  await choose(page, '需求区域', '石桥村')
  await fill(page, { 流转年限: '5', 需求面积: '12.5', ...contact, 需求描述: '想种黄芪' })
}

it('lets a villager offer a parcel for rent and confirm the lease, and then shows the higher income', async ({ page, phoneOf }) => {
  // This size and the price in the next line fix the sums that are checked below.
  freeParcel().landArea = { value: '1.50' }
  Object.assign(offers.all[0]!, { acreNum: 1, unitPrice: 1000 })
  await signIn(page, 'test4')
  await press(page, '土地当铺')
  await press(page, '发布', 'tab')
  await press(page, '我要出租')
  await press(page, '发布')
  await sees(page, '请选择地块名称', '请上传土地图片')
  await fillOffer(page)
  // 1.5亩 × 600.5 × 2 years = 1801.50.
  await sees(page, '(1801.50)')
  // Each value breaks one rule: 2.5 is not an integer, 650.555 has three decimals, and the phone
  // number has ten digits.
  await fill(page, { 流转年限: '2.5', 单价: '650.555', 联系电话: '1390000000' })
  await sees(page, '请输入整数', '请填写正确的金额，最多2位小数', '请输入正确的手机号')
  await fill(page, { 流转年限: '2', 单价: '600.5', ...contact })
  await press(page, '发布')
  await sees(page, '发布成功')
  // The request must contain numbers, although the user typed texts and the parcel's size is the
  // text '1.50'.
  expect(platform.lastRequest(tddpService, 'addTddpSupplyInfo')).toMatchObject({ area: '柳湾村', acreNum: 1.5, transferYears: 2, unitPrice: 600.5 })
  await press(page, '柳湾村 1.5亩 2年')
  await sees(page, freeParcel().landName)
  // The author must not be able to respond to their own offer.
  expect(await text(page, '我想要').count()).toBe(0)

  const neighbour = await phoneOf('村民（二）', home)
  await press(neighbour, '柳湾村 1.5亩 2年')
  await sees(neighbour, '预估价: 1801.50元', freeParcel().landLevel)
  await press(neighbour, '我想要')
  await sees(neighbour, '土地提供方：张玉勇', '联系我：13900000005')

  await page.goBack()
  await press(page, '我的', 'tab')
  await sees(page, '2000.00元', '1000.00元')
  await press(page, '我的出租')
  await press(page, '待出租', 'tab')
  await press(page, '确认出租')
  // 暂无数据 shows that the confirmed offer has left the tab 待出租 without a manual reload.
  await sees(page, '提交成功', '暂无数据')
  await press(page, '已出租', 'tab')
  await sees(page, '柳湾村 1.5亩 2年', '柳湾村合作社')
  await page.goBack()
  // Both sums grow by 900.75, which is 1.5 × 600.5: the rent for one year, not the 1801.50 for
  // both years.
  await sees(page, '2900.75元', '1900.75元')

  await press(page, '土地当铺', 'tab')
  await sees(page, '土地供应')
  // Going back from a tab leaves the exchange, instead of returning to the tab that was shown
  // before.
  await press(page, '返回')
  await sees(page, '乡村治理')
})

it('on a double tap, confirms only one lease, and asks for confirmation before it responds to a wish for land (承租需求)', async ({ page, allowedErrors }) => {
  allowedErrors.push(/Failed to load resource|UNAVAILABLE/)
  const open = () => offers.all.filter(offer => offer.landState === '0').length
  // With every offer open, several rows have the button 确认出租. When the first row disappears, the
  // next one can move under the finger.
  offers.all.forEach(offer => offer.landState = '0')
  const before = open()
  await page.clock.install()
  await signIn(page, 'test4', `${villager}/userCenter/myLease`)
  await press(page, '待出租', 'tab')
  await sees(page, '确认出租')
  const rows = text(page, '确认出租')
  const count = await rows.count()
  // The second tap comes as soon as a row has gone. It must not confirm the lease that has taken
  // its place.
  await tapTwice(page, rows.first(), async () => await rows.count() < count)
  await sees(page, '提交成功')

  // The wish must be open and come from somebody else, so that the user can respond to it.
  const wish = wishes.all.find(({ landState, createUserId }) => landState === '0' && createUserId !== accountOf('test4').userId)!
  await page.goto(`/#${villager}/TenantDetail?id=${wish.landDemandId}`)
  // Here the second tap comes as soon as the sheet is visible, and must not hit anything in it
  // that sends the response.
  await tapTwice(page, text(page, '我有地'), () => page.locator('.sheet').isVisible())
  // One offer fewer is open, and no response to the wish has been sent yet.
  expect([open(), platform.lastRequest(tddpService, 'updateTddpLandDemand')]).toEqual([before - 1, undefined])
  // The reply is lost, but the app finds out that the user's response to the wish was stored.
  platform.trouble('updateTddpLandDemand', 'lost')
  await press(page, '确认')
  await sees(page, '操作成功，请联系承租方')
})

it('lets the author of a wish for land (承租需求) cancel a neighbour\'s response and confirm the next one, and then refuses further responses', async ({ page, phoneOf }) => {
  await page.clock.install()
  await signIn(page, 'test4', `${villager}/rentForm`)
  await press(page, '发布')
  await page.getByRole('status').getByText('请输入需求区域').waitFor()
  await fillWish(page)
  await fill(page, { 需求面积: '十二' })
  await press(page, '发布')
  await sees(page, '请输入数字')
  await fill(page, { 需求面积: '12.5' })
  const count = wishes.all.length
  // Measure the button while the clock still runs. The taps below use coordinates, because `click`
  // on a locator would wait until the button is usable again and so hide the problem.
  const { x, y } = (await top(page).getByRole('button', { name: '发布' }).boundingBox())!
  await stopClock(page)
  // Three taps, each followed by 250 ms of simulated time, must lead to a single post.
  for (let tap = 0; tap < 3; tap++) {
    await page.mouse.click(x + 5, y + 5)
    await page.clock.runFor(250)
  }
  await page.clock.resume()
  await sees(page, '发布成功')
  expect(wishes.all.length).toBe(count + 1)
  // The request contains the village's code, whereas the stored row has its name, as a later test
  // shows by comparing `area` with 石桥村.
  expect(platform.lastRequest(tddpService, 'saveTddpLandDemand')).toMatchObject({ area: '990121100203', landState: '0', landArea: 12.5, titleLable: '急租' })

  const holder = await phoneOf('村民（二）', home)
  // The lists show the real name of the account, not the label by which the tests call the user.
  const answeredBy = `出租方：${accountOf('村民（二）').realName}`
  // Expects the neighbour on the page `home` and leaves them there. It runs twice: the first
  // response is cancelled, the second one confirmed.
  async function answer() {
    await press(holder, '承租需求', 'tab')
    await press(holder, '石桥村 12.5亩 5年')
    await sees(holder, '急租承租石桥村', '想种黄芪')
    await press(holder, '我有地')
    await press(holder, '确认')
    // No list shows the wish to the neighbour any more, but they have to call its author.
    await sees(holder, '操作成功，请联系承租方', `${contact.联系人} ${contact.联系电话}`)
    await press(holder, '我知道了')
    await sees(holder, '土地供应')
  }

  await answer()
  await page.goto(`/#${villager}/userCenter/myRent`)
  await press(page, '待租入', 'tab')
  await sees(page, answeredBy)
  await press(page, '取消')
  await press(page, '不租了')
  // The wish is no longer waiting for confirmation, but it still exists: the tab 全部 lists it
  // without a lessor (出租方：无), and it can be answered again.
  await sees(page, '暂无数据')
  await press(page, '全部', 'tab')
  await sees(page, '出租方：无')

  await press(page, '急需承租石桥村 12.5亩 5年')
  await sees(page, '想种黄芪')
  await holder.goto(`/#${home}`)
  await answer()
  // The list was loaded before the second response, so it must refresh when the user returns to
  // it.
  await page.goBack()
  await sees(page, answeredBy)
  await press(page, '待租入', 'tab')
  await press(page, '确认')
  await sees(page, '暂无数据')

  // Simulate a service that accepts a response although the wish already has one. The app itself must refuse the third user's response.
  platform.answer(tddpService, { updateTddpLandDemand: () => ({ code: '200' }) })
  // The newest wish is the one from this test. It has been confirmed by now, so a third response
  // comes too late.
  const third = await phoneOf('test3', `${villager}/TenantDetail?id=${wishes.all.at(-1)!.landDemandId}`)
  await press(third, '我有地')
  await press(third, '确认')
  await sees(third, '操作失败，请联系承租方（该需求已有人回应）')
  await press(page, '租用的土地', 'tab')
  // The failed response must not have replaced the neighbour as the lessor.
  await sees(page, answeredBy)
})

// The two sides of the exchange use different lists, tabs and buttons, but the same rule applies.
// `find` picks a posting in state `1`, in which a neighbour has responded and the owner has yet to
// confirm.
it.for([
  { posting: 'an offer of land', owner: 'test4', find: () => offers.where({ createUserId: accountOf('test4').userId, landState: '1' }).all[0]!, list: 'myLease', tab: '全部', button: '确认出租' },
  { posting: 'a wish for land', owner: '村民（二）', find: () => wishes.where({ createUserId: accountOf('村民（二）').userId, landState: '1' }).all[0]!, list: 'myRent', tab: '待租入', button: '确认' },
])('does not confirm the lease for $posting with another neighbour than the one on the screen', async ({ owner, find, list, tab, button }, { page }) => {
  // This is the stored row itself, so the changes below take effect in the service.
  const posting = find()
  await signIn(page, owner, `${villager}/userCenter/${list}`)
  await press(page, tab, 'tab')
  // The first name must be on the screen before the row changes. Otherwise the app would load the
  // new one at once, and there would be no difference to detect.
  await sees(page, posting.receiveUserName)
  // On another phone, the user has declined this neighbour, and somebody else has come forward since.
  const { userId: receiveUserId, realName: receiveUserName } = accountOf('test3')
  Object.assign(posting, { receiveUserId, receiveUserName })
  await press(page, button)
  // The app shows the new name instead of confirming, so the user decides again with the right
  // person in view.
  await sees(page, '内容有更新，请核对后再操作', receiveUserName)
  expect(posting.landState).toBe('1')
  // No page shows how many users have the posting among their favourites.
  posting.favoritesNum++
  await press(page, button)
  await expect.poll(() => posting.landState).toBe('2')
})

it('publishes exactly one post each time the user sends a form, although replies are lost', async ({ page, allowedErrors }) => {
  allowedErrors.push(/504|暂时无法连接/)
  const [offerCount, wishCount] = [offers.all.length, wishes.all.length]
  // Sends the filled form while its reply gets lost. Success must be reported all the same,
  // because the app can find the stored post.
  async function publish(method: string) {
    platform.trouble(method, 'lost')
    await press(page, '发布')
    await page.locator('.app-toast', { hasText: '发布成功' }).waitFor()
  }
  await signIn(page, 'test4', `${villager}/leaseForm`)
  await fillOffer(page)
  await publish('addTddpSupplyInfo')
  await sees(page, '土地供应')
  expect(offers.all.length).toBe(offerCount + 1)

  await page.goto(`/#${villager}/rentForm`)
  await fillWish(page)
  await publish('saveTddpLandDemand')
  expect(wishes.all.length).toBe(wishCount + 1)
  // A new tap after a success is a new wish, even with the same content. The app must not drop it
  // as a repetition.
  await press(page, '发布')
  // Count the rows instead of waiting for 发布成功, since the message of the previous post may still
  // be visible.
  await expect.poll(() => wishes.all.length).toBe(wishCount + 2)

  // The user publishes the same wish a third time, but this call does not reach the service. The app must not mistake one of the first two
  // wishes for the third.
  await page.locator('.app-toast', { hasText: '发布成功' }).waitFor({ state: 'detached' })
  platform.trouble('saveTddpLandDemand', { http: 504 })
  await press(page, '发布')
  await sees(page, '可能已经成功')
  await press(page, '我知道了')
  await press(page, '发布')
  // Two equal wishes are already stored, so the app cannot tell whether this one is among them. It
  // leaves the decision to the user.
  await sees(page, '可能已经保存，这次仍要提交吗')
  await press(page, '确定')
  await expect.poll(() => wishes.all.length).toBe(wishCount + 3)
})

it('after a lost request, does not mistake a neighbour\'s response to a wish for land (承租需求) for the user\'s own', async ({ page, allowedErrors }) => {
  allowedErrors.push(/504|暂时无法连接/)
  const wish = wishes.all.at(-1)!
  await signIn(page, 'test4', `${villager}/TenantDetail?id=${wish.landDemandId}`)
  await press(page, '我有地')
  const calls = await watchDialler(page)
  platform.trouble('updateTddpLandDemand', { http: 504 })
  // Start to wait before the tap, so that the response cannot slip through.
  const answered = page.waitForResponse('**/updateTddpLandDemand')
  await press(page, '确认')
  await answered
  // In the meantime a neighbour has responded to the wish.
  wish.landState = '1'
  // The outcome is still unknown at this point, so 取消 gets a request to wait.
  await press(page, '取消')
  await sees(page, '正在提交，请稍候')
  // The user can still call the author while the response is being sent.
  await press(page, `拨打${wish.issuePhone}`)
  await expect.poll(() => calls).toEqual([wish.issuePhone])
  await sees(page, '可能已经成功')
  await press(page, '我知道了')
  await press(page, '确认')
  // The second attempt finds the neighbour's response. It must neither replace it nor report a
  // success to this user.
  await sees(page, '该需求已有人回应')
})

it('after a lost reply to the user\'s response to a wish for land (承租需求), shows the phone number as soon as the user taps again', async ({ page, allowedErrors }) => {
  allowedErrors.push(/50[34]|UNAVAILABLE|暂时无法连接/)
  const { landDemandId, issueName, issuePhone } = wishes.all.at(-1)!
  await signIn(page, 'test4', `${villager}/TenantDetail?id=${landDemandId}`)
  await press(page, '我有地')
  // Until `reconnect` is called, the app cannot check whether its response was stored, so it can
  // only say 可能已经成功.
  const reconnect = loseConnection('updateTddpLandDemand')
  await press(page, '确认')
  await sees(page, '可能已经成功')
  reconnect()
  await press(page, '我知道了')
  // This tap must recognise the stored response as the user's own, and not refuse it like that of
  // a neighbour.
  await press(page, '确认')
  await sees(page, '操作成功，请联系承租方', `${issueName} ${issuePhone}`)
})

it('tells the author\'s name and phone number also to a user who goes back before the response to a wish for land (承租需求) is stored', async ({ page }) => {
  const { landDemandId, issueName, issuePhone } = wishes.all.at(-1)!
  await signIn(page, 'test4', home)
  // Opened on top of `home`, so that there is a page to return to while the reply is held back.
  await page.goto(`/#${villager}/TenantDetail?id=${landDemandId}`)
  await press(page, '我有地')
  const release = await hold(page, 'updateTddpLandDemand')
  await press(page, '确认')
  // Wait until the service has received the call. If the user left earlier, the test might pass or
  // fail by chance.
  await expect.poll(() => platform.lastRequest(tddpService, 'updateTddpLandDemand')).toMatchObject({ landDemandId })
  await page.goBack()
  await page.goBack()
  await sees(page, '土地供应')
  release()
  // The sheet is gone by now, so the message itself has to contain the name and the number.
  await sees(page, `操作成功，请联系承租方：${issueName} ${issuePhone}`)
})

it('after a lost reply, asks the user before it publishes a changed version of the same wish for land (承租需求)', async ({ page, allowedErrors }) => {
  allowedErrors.push(/504|UNAVAILABLE|暂时无法连接/)
  const count = wishes.all.length
  await signIn(page, 'test4', `${villager}/rentForm`)
  await fillWish(page)
  platform.trouble('saveTddpLandDemand', 'lost')
  // The app's search for the stored wish fails as well. It cannot settle the first attempt and has
  // to keep it in mind.
  platform.trouble('findTddpLandDemandPage', 14, 2)
  await press(page, '发布')
  await press(page, '我知道了')
  await choose(page, '需求区域', '柳湾村')
  await press(page, '发布')
  // The changed wish differs from the stored one, so it is not simply a repetition: publishing it
  // would leave the user with two wishes.
  await sees(page, '上次提交的内容已经保存，这次仍要提交吗？')
  await press(page, '确定')
  await sees(page, '发布成功')
  // `slice(count)` leaves the rows added by this test: the first version and, after the user's
  // consent, the changed one.
  expect(wishes.all.slice(count).map(({ area }) => area)).toEqual(['石桥村', '柳湾村'])
})

it('shows every open offer exactly once, and keeps the scroll position when the user returns to the list', async ({ page }) => {
  const open = offers.where({ landState: '0' }).all.length
  const rows = top(page).locator('.offer')
  await signIn(page, 'test4', home)
  // Scrolling to the last row makes the list load more. This repeats until the number of rows
  // equals that of the open offers; a repeated or missing row would spoil the count.
  await expect.poll(async () => {
    await rows.last().scrollIntoViewIfNeeded()
    return rows.count()
  }, { timeout: 20_000 }).toBe(open)
  await rows.last().click()
  await sees(page, '基本信息')
  await page.goBack()
  await sees(page, '没有更多了')
  // The rows loaded by scrolling must still be there after the return, not just the first few.
  expect(await rows.count()).toBe(open)

  // Wait until the page accepts taps. Otherwise Playwright would try the next `press` several times, and scroll the list each time.
  await page.waitForFunction(() => !document.body.matches('.page-paused'))
  const place = () => top(page).locator('.page-body').evaluate(({ scrollTop }) => scrollTop)
  const left = await place()
  await press(page, '承租需求', 'tab')
  // Each tab has its own scroll position: the other one starts at the top, and the first one gets
  // its old position back.
  await expect.poll(place).toBe(0)
  await press(page, '土地供应', 'tab')
  await expect.poll(place).toBe(left)
})

it('treats a reply without the code "200" as a failure, and finds no parcels for a user without a verified name', async ({ page }) => {
  platform.answer(tddpService, { saveTddpLandDemand: () => ({}) })
  await signIn(page, '村民（未实名认证）', `${villager}/rentForm`)
  await fillWish(page)
  await press(page, '发布')
  await sees(page, '发布失败')
  // After a failure the form must keep what the user typed.
  expect(await field(page, '需求描述').inputValue()).toBe('想种黄芪')

  await page.goto(`/#${villager}/leaseForm`)
  await sees(page, '没有查到您名下的地块')
  // Without a verified name the app must not even ask the service for parcels.
  expect(platform.lastRequest(zaraService, 'findSearchResult')).toBeUndefined()
})

it('says that a post no longer exists, whether the service returns an error or an empty record', async ({ page, allowedErrors }) => {
  allowedErrors.push(/记录不存在/)
  // Must run before the replies are replaced below, because here the service itself reports the
  // unknown ID as an error.
  await signIn(page, 'test4', `${villager}/ForRentDetail?id=gone`)
  await sees(page, '记录不存在或已删除')
  platform.answer(tddpService, { findTddpSupplyInfoById: () => ({}), findTddpLandDemandById: () => ({}) })
  await page.goto(`/#${villager}/ForRentDetail?id=empty`)
  await sees(page, '该信息已不存在')
  await page.goto(`/#${villager}/TenantDetail?id=empty`)
  await sees(page, '该需求已不存在')
})

it('shows the village\'s name if a wish for land (承租需求) contains only the village\'s code', async ({ page }) => {
  platform.answer(tddpService, { findTddpLandDemandById: () => ({ landDemandId: '1', area: '990121100203', landArea: 5, transferYears: 2, titleLable: '高价' }) })
  await signIn(page, 'test4', `${villager}/TenantDetail?id=1`)
  // The title joins label, village, size and years, with the code 990121100203 turned into 石桥村.
  await sees(page, '高价承租石桥村 5亩 2年')
})

it('refuses to publish a parcel whose registered size is missing or not a number', async ({ page }) => {
  // The index makes the names differ (东坡0 and 东坡1), so that `choose` can tell the parcels apart.
  const landListList = ['', '待测'].map((landArea, index) => ({ landId: { value: `${index}` }, landName: `东坡${index}`, landArea, villageName: '柳湾村' }))
  platform.answer(zaraService, { findSearchResult: () => ({ landListList }) })
  await signIn(page, 'test4', `${villager}/leaseForm`)
  for (const { landName } of landListList) {
    await choose(page, '地块名称', landName)
    await fill(page, { 流转年限: '2', 单价: '600.5', ...contact })
    await press(page, '发布')
    await sees(page, '地块面积未登记或有误，请先到“我的土地”更正')
  }
})

testForms({
  'a land offer': { as: 'test4', route: `${villager}/leaseForm`, fill: fillOffer, send: '发布', method: 'addTddpSupplyInfo', done: '发布成功', isFinal: true },
  'a wish for land': { as: 'test4', route: `${villager}/rentForm`, fill: fillWish, send: '发布', method: 'saveTddpLandDemand', done: '发布成功', isFinal: true },
  'the lease of a parcel': {
    as: 'test4',
    route: `${villager}/userCenter/myLease`,
    // There is nothing to type here. `fill` just waits until the list shows an offer that can be
    // confirmed.
    fill: page => sees(page, '有人想租', '确认出租'),
    send: '确认出租',
    method: 'updateTddpSupplyInfo',
    done: '提交成功',
    isFinal: true,
  },
})
