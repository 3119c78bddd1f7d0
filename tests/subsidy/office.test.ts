/*
 * Runs the subsidy pages in a browser under several accounts and checks what users see when
 * replies are late, lost, failing or empty. Most tests sign in on a route below `nb`, act through
 * the visible labels, and then check the page or the last request that the platform received.
 * Conditions must be set before the action that depends on them: `platform.answer` replaces
 * replies, `platform.trouble` breaks a method, and `hold` keeps replies back until the function it
 * returns is called. Tests that provoke errors first add the expected texts to `allowedErrors`.
 */
import { nbAppService } from '@proto/nbapp/service'
import { choose, elapse, expect, fill, givePicture, hold, it, platform, press, sees, signIn, stopClock, text, top } from '../app'
import { auditor, farmer, leader, nb } from './parts'
import { pickArea } from './pick-area'

/**
 * These tiles end the list of each account below, and they are all that test5 gets. Their order
 * matters, because the test compares whole arrays.
 */
const forAll = ['补贴公示', '常见问题', '意见反馈']

it.for([
  [leader, '补贴总览', ['补贴查询', ...forAll]],
  [farmer, '我的补贴', ['补贴查询', ...forAll]],
  [auditor, '消息中心', ['待办事项', '审核补贴', '发送消息', '审核管理', '补贴查询', ...forAll]],
  ['test5', '补贴总览', forAll],
] as const)('shows the account %s the home page for its role', async ([name, middleTab, tiles], { page }) => {
  await signIn(page, name, `${nb}/views/index`)
  // The tiles are read once, without polling, so the test first waits for the middle tab, whose
  // name depends on the account.
  await page.getByRole('tab', { name: middleTab }).waitFor()
  expect(await top(page).locator('.tiles button').allInnerTexts()).toEqual(tiles)
})

it('ignores a tap on a tile that has just moved under the finger because the user\'s role has arrived', async ({ page }) => {
  // The clock must be installed before the page loads, or the timers of the app could not be
  // stopped later.
  await page.clock.install()
  // Without this reply the page shows no tiles that need a role. When it arrives, five more tiles
  // come before 补贴公示 and push it away.
  const release = await hold(page, 'getUserRoles')
  await signIn(page, auditor, `${nb}/views/index`)
  // The notices appear above the tiles and push them down.
  await top(page).locator('.ticker').waitFor()
  const tile = top(page).locator('.tiles').getByText('补贴公示')
  // A trial click makes all the checks of a click, including that the tile has stopped moving, but
  // does not tap. The position measured next is therefore a settled one.
  await tile.click({ trial: true })
  const { x, y } = (await tile.boundingBox())!
  // With the clock stopped, no time passes for the page between the arrival of the new tiles and
  // the tap, however slow the machine is.
  await stopClock(page)
  release()
  await sees(page, '待办事项')
  // Taps the old position of the tile. A locator would follow the tile to its new place, and the
  // test would prove nothing.
  await page.mouse.click(x + 5, y + 5)
  await page.clock.resume()
  await elapse(page, 500)
  // The same tile must work after half a second, so the protection has to end by itself.
  await press(page, '补贴公示')
  await sees(page, '已投诉')
})

it.for([
  ['views/index', 'getSiteArticlePage', /^2020.*耕地地力补贴$/],
  ['pages/cockpit/cockpit', 'getBonusDetailStatic', '最大补贴面积'],
] as const)('does not move the buttons of %s when the late reply to %s arrives', async ([route, method, button], { page }) => {
  // The page asks for this data while it loads, so the reply must be held before the sign-in opens
  // the route.
  const release = await hold(page, method)
  await signIn(page, auditor, `${nb}/${route}`)
  const place = async () => (await text(page, button).first().boundingBox())!.y
  await sees(page, button, '加载中')
  await elapse(page, 1000)
  // Measured while 加载中 still shows; the second measurement follows when that text has gone.
  const before = await place()
  release()
  await text(page, '加载中').first().waitFor({ state: 'hidden' })
  // Shifts in both directions count, and less than 5 pixels passes: from 312.4 to 313 is fine,
  // from 312.4 to 318 fails.
  expect(Math.abs(await place() - before)).toBeLessThan(5)
})

it('lets a user read the articles without signing in', async ({ page }) => {
  await page.goto(`/#${nb}/views/index`)
  await press(page, '通知公告', 'tab')
  await sees(page, /^\s*时间：/)
  await press(page, '查看全部')
  await press(page, '关于补贴公示期间受理举报的公告')
  await sees(page, '通知公告详情', '负责单位')
  // Only here does the user meet the request to sign in, which shows that the steps above ran
  // without an account.
  await page.goto(`/#${nb}/views/user`)
  await press(page, '点击登录')
  await page.waitForURL('**/login/login')
})

it('sends a message to an organisation only once although the service\'s reply is lost, and shows the sender that the message was read', async ({ page, phoneOf, allowedErrors }) => {
  allowedErrors.push(/504|暂时无法连接/)
  await signIn(page, auditor, `${nb}/pages/Information/Information`)
  await press(page, '发送消息')
  await choose(page, '接收对象', 'Wenlo县财政局')
  await choose(page, '消息类型', '信息核对')
  await fill(page, { 标题: '请核对账号', 内容: '有三户未到账' })
  await givePicture(page)
  await page.getByRole('button', { name: '删除图片' }).waitFor()
  await pickArea(page, '接收范围', '青禾镇')
  // Choosing the area has cleared the recipient chosen above, so this attempt must end with a
  // message at the empty field.
  await press(page, '确认')
  await sees(page, '(接收对象不能为空)', 'Wenlo县-青禾镇')
  await choose(page, '接收对象', '青禾镇农业推广站')
  // Set only after the refused attempt, so that it hits the request that carries the message. The
  // platform stores the message although its reply is lost, as the inbox of test2 shows below.
  platform.trouble('sendMessage', 'lost')
  await press(page, '确认')
  await sees(page, '发送成功', '请核对账号')

  const town = await phoneOf('test2', `${nb}/pages/Information/Information`)
  const unread = top(town).getByRole('img', { name: '未读' })
  await town.getByRole('tab', { name: /^已接收\s*2$/ }).click()
  // A repeated request that stored a second copy would make this three, and the number in the tab
  // as well.
  await expect.poll(() => unread.count()).toBe(2)
  await press(town, '请核对账号')
  await sees(town, '有三户未到账')
  // The recipient gets the one picture, but does not see 发送情况.
  expect([await top(town).locator('.attachment').count(), await text(town, '发送情况').count()]).toEqual([1, 0])
  await press(town, '返回')
  await expect.poll(() => unread.count()).toBe(1)
  // The sender opens the message only after the recipient has read it, so exactly one reader must
  // be reported.
  await press(page, '请核对账号')
  await sees(page, /已读1人/)
})

it('keeps the scroll position of the to-do list when the user returns from a record', async ({ page }) => {
  await signIn(page, auditor, `${nb}/pages/index/toDolist/toDolist`)
  // The `main` element of the page scrolls, not the window, so its own `scrollTop` is the position
  // to compare.
  const scrolled = () => top(page).locator('main').evaluate(({ scrollTop }) => scrollTop)
  // A new page ignores taps for a moment, and Playwright would scroll while it repeats them.
  await top(page).locator('.card').nth(9).click({ trial: true })
  const place = await scrolled()
  // Near 0, a list that had lost its position would pass the test too.
  expect(place).toBeGreaterThan(500)
  await top(page).locator('.card').nth(9).click()
  await sees(page, '个人基础信息')
  // The wait must begin before the user goes back, because the reply could otherwise arrive before
  // anyone listens for it.
  const loaded = page.waitForResponse('**/scheduleList')
  await page.goBack()
  // The position must also survive the new list, so the reply has to be complete before the
  // position is measured.
  await (await loaded).finished()
  await sees(page, '截止日期：')
  expect(await scrolled()).toBe(place)
})

it('removes a record from the to-do list as soon as the auditor has decided on it, and keeps the scroll position', async ({ page }) => {
  // `verifyBonus` replaces this array and `scheduleList` reads it at each call. A decision on
  // `detailId` 22 therefore leaves 29 rows for the next reply.
  let listList = Array.from({ length: 30 }, (_, index) => ({ detailId: `${index}`, userId: 'a', realName: `农户${index}号` }))
  platform.answer(nbAppService, {
    scheduleList: () => ({ listList }),
    scheduleMessage: () => ({ realName: '张三' }),
    verifyBonus({ detailId }) {
      listList = listList.filter(task => task.detailId !== detailId)
      return { result: true }
    },
  })
  await signIn(page, auditor, `${nb}/pages/index/toDolist/toDolist`)
  const scrolled = () => top(page).locator('main').evaluate(({ scrollTop }) => scrollTop)
  await top(page).locator('.card').nth(19).click({ trial: true })
  // If the row began above the screen, the browser would scroll up by its height when it disappears.
  await text(page, '农户22号').evaluate(row => row.scrollIntoView({ block: 'center' }))
  // Taken after the row was centred, since that scrolls the list once more.
  const place = await scrolled()
  await text(page, '农户22号').click()
  await press(page, '通过')
  // From here on no new list arrives, so the row can disappear only because the app itself removes
  // it.
  const release = await hold(page, 'scheduleList')
  await press(page, '确定')
  await sees(page, '农户23号')
  // Still before the new list: the row has gone and the list has not moved.
  expect([await scrolled(), await text(page, '农户22号').count()]).toEqual([place, 0])
  release()
  await elapse(page)
  // The new list must neither move the page nor show the next row twice.
  expect([await scrolled(), await text(page, '农户23号').count()]).toEqual([place, 1])
})

it('does not say that there is nothing to do if the to-do list fails to reload after the last decision', async ({ page, allowedErrors }) => {
  allowedErrors.push(/UNAVAILABLE|连接/)
  platform.answer(nbAppService, { scheduleList: () => ({ listList: [{ detailId: '1', realName: '张三' }] }), scheduleMessage: () => ({ realName: '张三' }), verifyBonus: () => ({ result: true }) })
  await signIn(page, auditor, `${nb}/pages/index/toDolist/toDolist`)
  await press(page, '张三')
  await press(page, '通过')
  // Set after the list has loaded once. With `Infinity` the failure does not wear off, so no
  // repeated call can bring the list back.
  platform.trouble('scheduleList', 14, Infinity)
  await press(page, '确定')
  await sees(page, '待办事项', '加载失败，点击重试')
  // A list that failed to load must not look like an empty one, or the auditor would believe that
  // the work is finished.
  expect(await text(page, '暂无查询数据').count()).toBe(0)
})

it('says that the list of recipients failed to load, and loads it on a retry', async ({ page, allowedErrors }) => {
  allowedErrors.push(/UNAVAILABLE|连接/)
  // Without a count the trouble does not last: the retry below succeeds although the test never
  // ends the trouble itself.
  platform.trouble('findOrganList', 14)
  await signIn(page, auditor, `${nb}/pages/index/sendMessage/sendMessage`)
  await page.getByRole('button', { name: /^接收对象/ }).click()
  const recipients = page.getByRole('listbox', { name: '接收对象' })
  await recipients.getByRole('button', { name: '加载失败，点击重试' }).click()
  await recipients.getByRole('option', { name: 'Wenlo县财政局' }).waitFor()
})

it('lets the user choose an area down to the village and go back up, and says if a level fails to load', async ({ page, allowedErrors }) => {
  allowedErrors.push(/UNAVAILABLE|连接/)
  await signIn(page, auditor, `${nb}/pages/index/auditManagement/addAuditor`)
  await press(page, '管辖范围 请选择')
  const walk = page.locator('.area-levels')
  for (const name of ['Mirran市', 'Wenlo县', '青禾镇', '柳湾村'])
    await walk.getByRole('option', { name }).click()
  // The village is the lowest level, so nothing may ask for a further choice after it.
  expect(await walk.getByText('请选择').count()).toBe(0)
  // The code belongs to 柳湾村, so the picker has asked for areas below the village too. Waiting for
  // this request also keeps the trouble set next from hitting it.
  await expect.poll(() => platform.lastRequest(nbAppService, 'getArea')).toEqual({ areaCode: '990121100201', year: '' })
  platform.trouble('getArea', 14)
  // Going back up to the county loads its towns again, and this is the request that fails.
  await press(page, 'Wenlo县')
  await press(page, '加载失败，点击重试')
  // The new town replaces 青禾镇 and drops the village below it, so the result ends with 白石镇.
  await walk.getByRole('option', { name: '白石镇' }).click()
  await walk.getByRole('button', { name: '确认' }).click()
  await sees(page, 'Harlu省-Mirran市-Wenlo县-白石镇')
})

it('filters the auditors by area, and does not dial if an auditor has no phone number', async ({ page }) => {
  await signIn(page, auditor, `${nb}/pages/index/auditManagement/auditManagement`)
  await sees(page, 'Wenlo县审核人员：')
  await pickArea(page, '区域', '青禾镇', '石桥村')
  // One match means that the filter has taken effect, so the tap that follows can meet only this
  // auditor.
  await expect.poll(() => text(page, '联系他').count()).toBe(1)
  await press(page, '联系他')
  await sees(page, '暂无手机号')
})

it('shows a new auditor in the list although the reply to the form is lost', async ({ page, allowedErrors }) => {
  allowedErrors.push(/504|暂时无法连接/)
  await signIn(page, auditor, `${nb}/pages/index/auditManagement/auditManagement`)
  await press(page, '增加')
  await fill(page, { 姓名: '王小明', 电话: '13511112222', 部门名称: '财政所' })
  await pickArea(page, '管辖范围', 'Mirran市', 'Wenlo县', '青禾镇')
  // The person is stored although the form never gets its reply, so the list must be loaded again
  // to show the name.
  platform.trouble('addSysPerson', 'lost')
  await press(page, '确认')
  await sees(page, '王小明')
})

it('still shows auditors who have no area when the list is filtered by area', async ({ page }) => {
  // The reply is the same whatever area is asked for, so the app itself must filter the list. 李审核
  // has the code 990121101, while codes in 青禾镇 start with 990121100; 王审核 has no code and must
  // stay.
  platform.answer(nbAppService, { personManage: () => ({ areaCode: '990121', xzArea: 'Wenlo县', pageCount: 1, resultsList: [{ realName: '王审核' }, { realName: '李审核', areaCode: '990121101' }] }) })
  await signIn(page, auditor, `${nb}/pages/index/auditManagement/auditManagement`)
  // Without this step the wait for `hidden` below could pass before the list has loaded.
  await sees(page, '李审核')
  await pickArea(page, '区域', '青禾镇')
  await text(page, '李审核').waitFor({ state: 'hidden' })
  await sees(page, '王审核')
})

it('opens a question from the search results that is not among the common questions', async ({ page }) => {
  const found = [{ requestId: 'Q1', title: '春耕补贴', content: '三月发放' }]
  // The list of common questions is empty and only the search finds the record, so the detail page
  // cannot rely on the common questions for its text.
  platform.answer(nbAppService, { getNormalRequest: () => ({}), getCJWTArticle: ({ searchText }) => ({ listList: searchText === '春耕' ? found : [] }) })
  await signIn(page, farmer, `${nb}/pages/index/problems/comProblem`)
  await page.getByPlaceholder('输入搜索条件').fill('春耕')
  await page.keyboard.press('Enter')
  await press(page, '春耕补贴')
  await sees(page, '问题详情', '三月发放')
})

it('searches the common questions, and lists a new question among the user\'s own', async ({ page }) => {
  await signIn(page, farmer, `${nb}/pages/index/problems/comProblem`)
  await page.getByPlaceholder('输入搜索条件').fill('农机')
  await page.keyboard.press('Enter')
  // The first list must have made way for the search results before the test goes on.
  await text(page, '热门').first().waitFor({ state: 'hidden' })
  await press(page, '我要咨询')
  await press(page, '提交')
  await sees(page, '内容不能为空')
  await fill(page, { 问题描述: '补贴何时到账' })
  await press(page, '提交')
  await press(page, '确定')
  await press(page, '历史咨询')
  await sees(page, '补贴何时到账')
  // The user chose no type, so these values come from the form itself.
  expect(platform.lastRequest(nbAppService, 'addArticle')).toMatchObject({ type: '2', subTitle: '补贴类型' })
})

it('shows a new portrait on the user page, and signs out', async ({ page }) => {
  await signIn(page, farmer, `${nb}/views/user`)
  await text(page, '个人档案').click()
  await givePicture(page, '更换头像')
  // The picture now comes from the download path, so the upload is finished before the user
  // confirms the change.
  await top(page).locator('img[src*="/download/"]').waitFor()
  await press(page, '确认更改')
  await sees(page, '头像修改成功')
  await press(page, '返回')
  // Takes the URL from the request, so the user page must show exactly the new picture and not
  // just any portrait.
  await top(page).locator(`.person img[src*="${platform.lastRequest(nbAppService, 'changeHeadImg')!.fileUrl}"]`).waitFor()
  await press(page, '退出登录')
  await press(page, '确定')
  await page.waitForURL('**/login/login')
  // Leaving for the login page is not enough: the token must be gone from the storage as well.
  await expect.poll(() => page.evaluate(() => localStorage.getItem('app:Tavlo-Token'))).toBeNull()
})
