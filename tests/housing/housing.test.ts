/*
 * Tests the pages on which villagers offer and look for houses, from the first post to the lease
 * record. The `fill…` helpers enter valid values but do not send, so the journeys, the tests with
 * lost replies and `testForms` can share them. The tests also work on the rows of `offers`,
 * `wishes` and `leases` directly, either to prepare a case before the app loads it or to check
 * what the service has stored.
 */
import type { Page } from 'playwright-core'
import { formatDate } from '@kit/date'
import { leases, offers, wishes } from '@platform/fls/housing'
import { flsService } from '@proto/fls/service'
import { comeBackLater, expect, fill, hold, it, platform, press, sees, signIn, text, top } from '../app'
import { acknowledge, addPicture, pickPlace, pressIn, readToEnd, rowOf, watchDialler } from '../boards'
import { testForms } from '../form-troubles'

const root = '/pages/houseManage'
const phone = '13712345678'

async function fillOffer(page: Page) {
  await fill(page, { 乡村名称: '杏树沟', 几室: '3', 房屋面积: '88.5', 月租金: '420', 请输入房屋信息: '三孔窑洞', 姓名: '老张', 手机号: phone })
  await press(page, '带有院子', 'radio')
  await pickPlace(page, '详细地址')
  await addPicture(page)
}

async function fillWish(page: Page) {
  await fill(page, { 乡村名称或地址: '杏树沟', 几室: '2', 房屋面积: '60', 需求描述: '三孔窑洞', 姓名: '老张', 手机号: phone })
  await press(page, '带有院子', 'radio')
}

/**
 * `names` holds the labels that differ between the two sides of a lease; the rest of the form is
 * the same for both.
 */
async function fillRecord(page: Page, names: Record<string, string>) {
  await fill(page, { ...names, 几室: '3', 房屋面积: '88.5', 出租价格: '400' })
  await press(page, '带有院子', 'radio')
  await press(page, '不用提醒我', 'radio')
  // Both pickers are confirmed without scrolling, so the dates are the ones they propose. The
  // journey below relies on this when it expects 0 days until the lease ends.
  for (const date of ['哪天开始租的 请选择开始日期', '哪天结束出租的 请选择结束日期']) {
    await press(page, date)
    // The dialog is named after the part before the space, such as 哪天开始租的.
    await page.getByRole('dialog', { name: date.split(' ')[0] }).getByRole('button', { name: '确定' }).click()
  }
}

/**
 * What differs between the two sides, for the journey below. The sides store the same answers with
 * opposite digits: for an offer, 带有院子 is `haveYard: '1'` and 不用提醒我 is `isRemind: '0'`; for a wish
 * it is the other way round.
 */
const sides = {
  'an offer of a house': {
    publish: ['我要出租房子', '我要出租'],
    fillForm: fillOffer,
    tabs: ['出租的房子', '我要出租的房子'],
    shown: '带院子',
    deal: '租出去',
    names: { 租房人的姓名: '李四', 租房人的电话号码: phone, 乡村名称: '杏树沟' },
    // A function, because the post does not exist yet when this table is built.
    stored: () => offers.all.at(-1),
    flags: { haveYard: '1', isRemind: '0' },
  },
  'a wish for a house': {
    publish: ['我要租房子', '我想租房子'],
    fillForm: fillWish,
    tabs: ['想要租房的人', '我租到的房子'],
    shown: '带有院子',
    deal: '我已经租到了',
    names: { 房东的姓名: '李四', 房东的电话号码: phone, 乡村名称或地址: '杏树沟' },
    stored: () => wishes.all.at(-1),
    flags: { haveYard: '0', isRemind: '1' },
  },
} as const

for (const [name, { publish, fillForm, tabs, shown, deal, names, stored, flags }] of Object.entries(sides)) {
  it(`publishes ${name} and shows it to others, then records the lease and takes the post off the list`, async ({ page, phoneOf }) => {
    await signIn(page, 'test4', `${root}/index`)
    await press(page, '发布', 'tab')
    await press(page, publish[0])
    await fillForm(page)
    await press(page, publish[1])
    await acknowledge(page)
    expect(stored()).toMatchObject({ haveYard: flags.haveYard, roomState: '0' })

    // The second phone loads its list before the lease is recorded. At the end it goes back to
    // this list, which must then drop the post.
    const other = await phoneOf('村民（二）', `${root}/index`)
    const calls = await watchDialler(other)
    await press(other, tabs[0], 'tab')
    await text(other, '三孔窑洞').click()
    // The pattern is anchored, so a longer text that merely contains these words does not count.
    await sees(other, '联系他', new RegExp(`^${shown}$`))
    await press(other, '联系他')
    await expect.poll(() => calls).toEqual([phone])

    await press(page, '我的', 'tab')
    await press(page, tabs[1], 'tab')
    await pressIn(page, '三孔窑洞', deal)
    await press(page, '立即记录')
    await fillRecord(page, names)
    await press(page, '保存')
    await sees(page, '记录成功', '个人中心')
    // The form was filled with the texts '88.5' and '400', but the record must contain numbers.
    expect(leases.all.at(-1)).toMatchObject({ ...flags, roomArea: 88.5, roomPrice: 400 })

    await press(page, tabs[1], 'tab')
    await rowOf(page, '三孔窑洞').getByText('距离到期还剩：0').waitFor()
    await pressIn(page, '三孔窑洞', '查看记录')
    await sees(page, '是否需要到期提醒', '带有院子', '不用提醒我')
    // `count()` does not wait. It proves something only because `sees` has already found the
    // loaded record.
    expect(await text(page, /没有院子|到期提醒我|保存/).count()).toBe(0)
    // Going back must skip the form that was sent.
    await page.goBack()
    await sees(page, '个人中心')
    await page.goBack()
    await sees(page, tabs[0])

    await other.goBack()
    await sees(other, tabs[0])
    await rowOf(other, '三孔窑洞').waitFor({ state: 'detached' })
  })
}

it('keeps a post if the service refuses to withdraw it, and withdraws two others although the list fails to reload in between', async ({ page, allowedErrors }) => {
  allowedErrors.push(/暂时无法连接/)
  // With a copy of the first wish, the list has one post to withdraw before the failed reload and
  // another one after it.
  wishes.add({ ...wishes.all[0], homeDemandId: '' })
  await signIn(page, 'test4', `${root}/userCenter/index`)
  platform.answer(flsService, { updateFlsSupplyInfo: () => ({ code: '500', message: '审核中，不能取消' }) })
  await press(page, '不出租了')
  await sees(page, '审核中，不能取消')

  await press(page, '我租到的房子', 'tab')
  const buttons = top(page).getByRole('button', { name: '不租了' })
  await buttons.first().click()
  await sees(page, '取消成功', '如果还想租房')
  // Set after the first withdrawal has succeeded, so the failure hits the reload that follows
  // 我知道了.
  platform.trouble('findFlsHomeDemandPage', 14)
  await press(page, '我知道了')
  await sees(page, '加载失败，点击重试')
  // The old rows must stay usable below the error message.
  await buttons.last().click()
  await sees(page, '取消成功')
  await press(page, '我知道了')
  await buttons.first().waitFor({ state: 'hidden' })
  // The refused offer is still open (`'0'`), and both wishes are withdrawn (`'2'`).
  expect([offers.all[0], wishes.all[0], wishes.all.at(-1)].map(row => row!.roomState)).toEqual(['0', '2', '2'])
})

it.for([
  ['leaseForm', '我要出租', fillOffer, 'addFlsSupplyInfo', offers],
  ['rentForm', '我想租房子', fillWish, 'saveFlsHomeDemand', wishes],
] as const)('the form %s publishes only one post although the reply is lost', async ([form, send, fillForm, method, { all }], { page, allowedErrors }) => {
  allowedErrors.push(/504|暂时无法连接/)
  const count = all.length
  await signIn(page, 'test4', `${root}/${form}`)
  await fillForm(page)
  // The service stores the post and only the reply is lost, so the app has to find the post
  // instead of sending it again.
  platform.trouble(method, 'lost')
  await press(page, send)
  await sees(page, '发布成功')
  expect(all.length).toBe(count + 1)
})

it('publishes an offer with a typed address if the map service refuses the search', async ({ page, allowedErrors }) => {
  allowedErrors.push(/地图服务暂时不可用/)
  await signIn(page, 'test4', `${root}/leaseForm`)
  await fillOffer(page)
  // Must come after `fillOffer`, whose `pickPlace` still needs a working map service.
  await page.route('**/v3/**', route => route.fulfill({ json: { status: '0', infocode: '10044' } }))
  await top(page).getByRole('button', { name: /^详细地址/ }).click()
  await page.getByPlaceholder('搜索或输入地址').fill('杏树沟3号')
  await press(page, '杏树沟3号 使用输入的地址')
  await press(page, '我要出租')
  await sees(page, '发布成功')
  expect(offers.all.at(-1)!.address).toBe('杏树沟3号')
})

it('reports that the house is rented out (已出租) even if the user has left the page', async ({ page }) => {
  await signIn(page, 'test4', `${root}/index`)
  await press(page, '我的', 'tab')
  // The reply is held back until the user is on the previous page, so the message cannot come from
  // a form that is still open.
  const release = await hold(page, 'updateFlsSupplyInfo')
  await press(page, '租出去')
  await page.goBack()
  await sees(page, '出租的房子')
  release()
  await page.locator('.app-toast', { hasText: '已出租' }).waitFor()
})

it('after a lost request, does not mistake a lease record from another phone for the one just sent, and adds no second record', async ({ page, allowedErrors }) => {
  allowedErrors.push(/Failed to load resource|暂时无法连接/)
  await signIn(page, 'test4', `${root}/recordEdit?id=${wishes.all[1]!.homeDemandId}&recordId=`)
  await fillRecord(page, sides['a wish for a house'].names)
  platform.trouble('saveFlsRecord', { http: 504 })
  // Start to wait before the tap, or a quick response would be missed.
  const answered = page.waitForResponse('**/saveFlsRecord')
  await press(page, '保存')
  await answered
  // In the meantime the user saves a record on another phone.
  const { recordId } = leases.add({ ...leases.all[0], recordId: '', relationId: wishes.all[1]!.homeDemandId })
  // From now on the wish refers to the record from the other phone. The app sees that a record
  // exists, but cannot claim that it is the one just sent.
  platform.answer(flsService, { findFlsHomeDemandById: () => ({ recordId }) })
  await sees(page, '可能已经成功')
  await press(page, '我知道了')
  // This count includes the record from the other phone, so the second attempt must add nothing to
  // it.
  const count = leases.all.length
  await press(page, '保存')
  await sees(page, '已经记录过了，请返回查看')
  expect(leases.all.length).toBe(count)
})

it('lists all houses for rent and all people looking for a house, the newest first, and finds one of these people by a keyword', async ({ page }) => {
  // Marks the open rows and collects the marks in one step, since an assignment returns its value.
  // With three open rows the result is 第2条, 第1条, 第0条. This must happen before the app loads the
  // lists.
  const newestFirst = [offers.all, wishes.all].map(rows => rows.filter(row => row.roomState === '0').map((row, index) => row.roomDetails = `第${index}条`).reverse())
  await signIn(page, 'test4')
  await press(page, 'daz')
  const read = async () => (await readToEnd(page)).map(row => /第\d+条/.exec(row)?.[0])
  expect(await read()).toEqual(newestFirst[0])

  await press(page, '想要租房的人', 'tab')
  const search = top(page).getByPlaceholder('请输入关键词')
  // 第1条 is not a part of 第10条 or 第11条, so exactly one row can match.
  await search.fill('第1条')
  await sees(page, '第1条')
  expect(await rowOf(page, '条').count()).toBe(1)
  await search.fill('别墅')
  await sees(page, '没有找到相关信息')
  // An empty keyword must bring back the whole list.
  await search.fill('')
  expect(await read()).toEqual(newestFirst[1])

  await press(page, '返回')
  await sees(page, '智慧便民')
})

it('shows how long a lease still lasts today, also on a page that was opened yesterday', async ({ page }) => {
  leases.all[0]!.endDate = formatDate(Date.now() - 9 * 24 * 3600_000)
  await signIn(page, 'test4', `${root}/userCenter/index`)
  await sees(page, '距离到期还剩：-9天')
  // Moves the page's clock on by a day without a reload. `comeBackLater` then makes the app
  // refresh, and −9 days become −10.
  await page.clock.setSystemTime(Date.now() + 24 * 3600_000)
  await comeBackLater(page)
  await sees(page, '距离到期还剩：-10天')
})

it('lists all houses of an owner, also if the service returns ten at a time', async ({ page }) => {
  const own = Array.from({ length: 25 }, (_, index) => ({ ...offers.all[0]!, homeSupplyId: `${index}` }))
  // Pages count from 0 and hold at most ten rows, whatever size the app asks for: page 2 has rows
  // 20 to 24, and page 3 is empty.
  platform.answer(flsService, { findFlsSupplyInfoPage: ({ curPage }) => ({ recordCount: own.length, resultsList: own.slice(curPage * 10).slice(0, 10) }) })
  await signIn(page, 'test4', `${root}/userCenter/index`)
  expect(await readToEnd(page)).toHaveLength(25)
})

it('refuses an offer with texts instead of numbers, a wrong phone number or no picture', async ({ page }) => {
  await signIn(page, 'test4', `${root}/leaseForm`)
  await fill(page, { 几室: '2.5', 房屋面积: '很大', 月租金: '面议', 手机号: '1234' })
  await press(page, '我要出租')
  await sees(page, '请输入整数', '手机号码不正确', '请上传房屋图片', '请选择是否有院子')
  // One for 房屋面积 and one for 月租金. 几室 has a message of its own, because 2.5 is a number but not an
  // integer.
  expect(await text(page, '请输入数字').count()).toBe(2)
  expect(platform.lastRequest(flsService, 'addFlsSupplyInfo')).toBeUndefined()
})

it('says that an offer, a wish or a lease record does not exist if the reply is empty', async ({ page }) => {
  platform.answer(flsService, { findFlsSupplyInfoById: () => ({}), findFlsHomeDemandById: () => ({}), findFlsRecordById: () => ({}) })
  await signIn(page, 'test4')
  await sees(page, '智慧便民')
  // These routes cover the three lookups that are answered with an empty record. The return to the
  // start page in between ensures that the message seen next belongs to the new page.
  for (const route of ['leaseDetail?id=1', 'rentDetail?id=1', 'leaseEdit?id=1&recordId=2']) {
    await page.goto(`/#${root}/${route}`)
    await sees(page, '该信息不存在或已删除')
    await page.goBack()
    await sees(page, '智慧便民')
  }
})

testForms({
  'an offer of a house': { as: 'test4', route: `${root}/leaseForm`, fill: fillOffer, send: '我要出租', method: 'addFlsSupplyInfo', done: '发布成功', isFinal: true },
  'a wish for a house': { as: 'test4', route: `${root}/rentForm`, fill: fillWish, send: '我想租房子', method: 'saveFlsHomeDemand', done: '发布成功', isFinal: true },
  'a lease record': {
    as: 'test4',
    route: () => `${root}/recordEdit?id=${wishes.all[1]!.homeDemandId}&recordId=`,
    fill: page => fillRecord(page, sides['a wish for a house'].names),
    send: '保存',
    method: 'saveFlsRecord',
    done: '记录成功',
    isFinal: true,
  },
})
