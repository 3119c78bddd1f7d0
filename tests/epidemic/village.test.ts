/*
 * Walks through the epidemic pages as different accounts and checks what they show and store.
 * Tests act through the page and then compare it with the simulated platform's records, which they
 * also change directly to play a colleague or to prepare a case. Lists load in the background and
 * figures change late, so the tests wait for a row or a text before they count anything. The last
 * two cut the connection and check that the lists tell the truth once it is back.
 */
import type { Route } from 'playwright-core'
import { personKind } from '@codes/plague'
import { formatDate } from '@kit/date'
import { watchedIn } from '@platform/plague/persons'
import { registeredIn } from '@platform/plague/presence'
import { home, stranger } from '@platform/plague/seed-people'
import { accountOf } from '@platform/users'
import { plagueService } from '@proto/plague/service'
import { choose, chooseDate, comeBackLater, expect, fill, it, loseConnection, platform, press, sees, signIn, tapTwice, text, top } from '../app'
import { backTo, centre, fillWatched, filterBy, lost, rows, scrollTo, shows, start, tap } from './steps'

// The third value is the title of the account's own centre, which serves as both the tile's label
// and the page's heading. It is undefined for accounts where no such tile is opened.
it.for([
  ['test5', 8, undefined],
  ['test4', 12, undefined],
  ['超级管理员（村长身份）', 13, '我的村'],
  ['test2', 13, '我的乡镇'],
  ['test1', 13, '我的县'],
] as const)('shows the account %s %d tiles', async ([who, count, ownCentre], { page }) => {
  await signIn(page, who, start)
  // `count()` does not wait, so without this the news rows could be counted as 0 before they have
  // loaded.
  await rows(page).first().waitFor()
  expect([await top(page).locator('.tiles button').count(), await rows(page).count()]).toEqual([count, 10])
  if (ownCentre) {
    await press(page, ownCentre)
    await shows(page, ownCentre)
  }
})

it('shows a village head who lives in another village the people of the village they are responsible for', async ({ page }) => {
  const village = '990121100202'
  // Changed before the sign-in, so that the account differs from the village the person lives in
  // by the time the app asks for it.
  accountOf('test3').areaCode = village
  await signIn(page, 'test3', '/pages/user/user')
  await text(page, '已认证').waitFor()
  await press(page, '首页', 'tab')
  await press(page, '疫情防控')
  await press(page, '我的村')
  await sees(page, '今日村况', '本村（')
  await tap(page, '在档人员')
  await rows(page).first().waitFor()
  const shown = await rows(page).first().textContent()
  // Compares the first row with the village's own register by name and by the last four digits of
  // the ID number. Exactly one match shows that the row comes from the right village and is not a
  // namesake.
  expect(registeredIn(village).filter(({ realName, paperNumber }) => shown!.includes(realName) && shown!.includes(paperNumber.slice(-4)))).toHaveLength(1)
})

it('opens the travel code (行程码) in WeChat, the health code (健康码) in Alipay, and a news item with the query and hash of its URL', async ({ page }) => {
  await signIn(page, 'test4')
  await press(page, '疫情防控')
  await press(page, '行程码')
  await sees(page, '没有微信服务')
  // Makes the phone report that it could not open the app, which must lead to a message instead of
  // silence.
  await page.evaluate(() => window.qeltiaPhone!.openApp = async () => false)
  await press(page, '健康码')
  await sees(page, '没有支付宝服务')

  // The new query string loads the page afresh, which also drops the replaced `openApp`. With
  // these parameters both apps can be opened.
  await page.goto(`/?wechat=me&alipay=me#${start}`)
  await press(page, '行程码')
  await sees(page, 'development-itinerary-code/pages/index')
  await press(page, '返回 Qeltia')
  await press(page, '健康码')
  await sees(page, 'development-health-code')
  await press(page, '返回 Qeltia')

  await rows(page).nth(2).click()
  // `nth` counts from 0, so this is the third item, and its URL has no=2. The pattern runs to the
  // end of the address, so a dropped query or hash would fail.
  expect(await top(page).locator('iframe').getAttribute('src')).toMatch(/\/news\?from=search&no=2#text$/)
})

it('adds all people registered in the village to its residents, except a deselected one, and removes a resident', async ({ page }) => {
  // A function rather than a list, because the records change during the test and each check needs
  // the current state.
  const candidates = () => registeredIn(home).filter(person => person.liveType === '0')
  await signIn(page, 'test3', `${centre}/currentPeople/villagePeople`)
  const { length } = candidates()
  await press(page, '添加人员')
  await tap(page, '本村常住人员')
  await press(page, '批量添加到常住人口')
  await sees(page, '请至少选择一条记录')
  await press(page, '全选', 'checkbox')
  // Loads further rows after 全选. They have to count as selected too: the expected number is
  // everyone but one, not just the rows that were on the screen.
  await scrollTo(page, 40)
  // Read now, because this page is gone by the time the text is compared with the person who was
  // left out.
  const deselected = await rows(page).nth(25).textContent()
  await rows(page).nth(25).click()
  await sees(page, `已选中${length - 1}人`)
  await press(page, '批量添加到常住人口')
  await press(page, '确定')
  await shows(page, '常住人员')
  expect(candidates()).toHaveLength(1)
  const [spared] = candidates()
  expect(deselected).toContain(spared!.realName)

  await filterBy(page, '类型', '本村常住')
  // `filter` makes a new array, so `pop` takes the person from that copy and leaves the register
  // intact.
  const last = registeredIn(home).filter(person => person !== spared).pop()!
  const row = rows(page).filter({ hasText: last.paperNumber.slice(-4) }).first()
  await row.click()
  // A tap slides the row to the left to uncover the delete button. Waiting until it has moved more
  // than 40 pixels keeps the next click from landing too early.
  await expect.poll(async () => (await row.boundingBox())!.x).toBeLessThan(-40)
  // Takes the first swipe cell, so this step relies on the person being at the top of the list.
  // The question that follows contains the name and would reveal a mix-up.
  await top(page).locator('.van-swipe-cell').first().getByRole('button', { name: '删除' }).click()
  await sees(page, `${last.realName} 确定要移除常住人口么？`)
  await press(page, '确定')
  await sees(page, '删除成功')
  await text(page, `****${last.paperNumber.slice(-4)}`).waitFor({ state: 'hidden' })
  expect(candidates()).toEqual([spared, last])
})

it('refuses an isolation that ends in the past or before its start', async ({ page }) => {
  await signIn(page, 'test3', `${centre}/keyPeople/addPeople`)
  await fillWatched(page, stranger(63))
  await choose(page, '当前状态', '居家隔离')
  // Picks today, which is no later than the present by the time it is checked. This refusal comes
  // on choosing the date, whereas the comparison with the start comes only on 添加.
  await chooseDate(page, '结束时间')
  await sees(page, '结束时间必须大于当前时间')
  await chooseDate(page, '开始时间')
  await press(page, '添加')
  await sees(page, '结束时间必须大于开始时间')

  await top(page).getByRole('button', { name: /^结束时间/ }).click()
  await page.getByRole('button', { name: `${new Date().getFullYear() + 1}年` }).click()
  await press(page, '确定')
  await press(page, '添加')
  await sees(page, '添加成功')
  expect(watchedIn(home, personKind.monitored).pop()).toMatchObject({ idCard: stranger(63).idCard, personState: 3, registerType: 2 })
})

it('changes the end date of an isolation, then ends it early', async ({ page }) => {
  await signIn(page, 'test3', `${centre}/keyPeople/keyPeople`)
  const person = watchedIn(home, personKind.monitored)[0]!
  const nextYear = new Date(person.endDate!.seconds).getFullYear() + 1
  const row = rows(page).filter({ hasText: person.reason })
  // One digit means that fewer than ten days are left. Moving the end by a year turns 5 days into
  // about 370, which is why the row is later found by 还剩3 and two more digits.
  await row.getByText(/还剩\d天/).click()
  await sees(page, formatDate(person.startDate!.seconds, 'YYYY/MM/DD HH:mm:ss'))
  await press(page, '变更时间')
  await page.getByRole('button', { name: `${nextYear}年` }).click()
  await press(page, '确定')
  const held: Route[] = []
  // Holds the first update without answering it, so that the form stays in its sending state.
  // `times: 1` lets the later request that ends the isolation through.
  await page.route('**/updateYqPerson', route => void held.push(route), { times: 1 })
  const end = top(page).getByRole('button', { name: /^结束时间/ })
  await end.waitFor()
  await press(page, '确认修改')
  await expect.poll(() => held.length).toBe(1)
  // The date is locked while the form is sent: a date chosen now would look saved, although it was not sent.
  await end.click()
  await sees(page, '正在提交，请稍候')
  await held[0]!.continue()
  await sees(page, '变更成功', '变更时间', `${nextYear}/`)
  await backTo(page, '重点监测人员')
  await row.getByText(/还剩3\d\d天/).click()
  await press(page, '结束隔离')
  await press(page, '确定')
  await row.getByText('已结束').click()
  await sees(page, '监测原因')
  // An isolation that has ended can be neither changed nor ended again, so both buttons must be
  // gone. 监测原因 is awaited first, as a page still loading has no buttons either.
  expect(await top(page).getByRole('button', { name: /变更时间|结束隔离/ }).count()).toBe(0)
})

it('shows that an isolation has ended while the list was open', async ({ page }) => {
  await signIn(page, 'test3', `${centre}/keyPeople/keyPeople`)
  await sees(page, /还剩0天0小时\d+分/)
  // The text above shows less than an hour left, say 59 minutes, so one hour more takes the clock
  // past the end. `setSystemTime` fires no timers; coming back to the page is what should refresh
  // the list.
  await page.clock.setSystemTime(Date.now() + 3600_000)
  await comeBackLater(page)
  await text(page, /还剩0天0小时/).waitFor({ state: 'hidden' })
})

it('does not open the date picker again if the user taps "确认修改" a second time after the change was saved', async ({ page }) => {
  // Has to come before the page loads, so that the page's timers run on the controlled clock.
  await page.clock.install()
  await signIn(page, 'test3', `${centre}/keyPeople/peopleDetail?id=${watchedIn(home, personKind.monitored)[0]!.personId}`)
  await press(page, '变更时间')
  await press(page, '确定')
  // The second tap is meant to fall after the change was saved. Once the message shows, 400 ms are
  // run off on the page's clock, so timers due in that time have fired. By then 变更时间 is offered
  // again, and a tap that reached it would open the date picker.
  await tapTwice(page, top(page).getByRole('button', { name: '确认修改' }), async () => {
    const isSaved = await text(page, '变更成功').isVisible()
    if (isSaved)
      await page.clock.runFor(400)
    return isSaved
  })
  await sees(page, '变更时间')
  expect(await page.locator('.date-wheels').filter({ visible: true }).count()).toBe(0)
})

it('adds, edits and deletes a person who needs special attention', async ({ page }) => {
  await signIn(page, 'test3', `${centre}/specialMenu/specialList`)
  await press(page, '添加人员')
  await fillWatched(page, stranger(64))
  await fill(page, { 关注原因: '货车司机' })
  await press(page, '添加')
  await tap(page, '关注原因：货车司机')
  await press(page, '编辑')
  await choose(page, '人员类型', '返村人口')
  // Clears the reason and changes the phone number in one go. The service can't empty the reason,
  // so the app has to say that this field was kept while the rest was saved.
  await fill(page, { 手机号码: '13700000098', 关注原因: '' })
  await press(page, '保存')
  await sees(page, '关注原因未能更改，其余内容已保存')
  await fill(page, { 关注原因: '冷链司机' })
  await press(page, '保存')
  await tap(page, '关注原因：冷链司机')
  // Although only the reason was edited, the request still carries the person's type and village
  // along with it.
  expect(platform.lastRequest(plagueService, 'updateYqPerson')).toMatchObject({ registerType: 3, personType: 2, areaCode: home })
  await press(page, '编辑')
  await fill(page, { 姓名: '李大山' })
  // Meanwhile, a colleague corrects the phone number.
  watchedIn(home, personKind.special).find(({ reason }) => reason === '冷链司机')!.mobilePhone = '13711112222'
  await press(page, '保存')
  // The first press stops because the stored record no longer equals the one the form started
  // from. The second press saves after that warning, and the result holds both the user's new name
  // and the colleague's phone number.
  await sees(page, '内容有更新，请核对后再操作')
  await press(page, '保存')
  await sees(page, '保存成功')
  // Go back to the person's details at once: 2 s after the message, the page would itself go back to the list.
  await backTo(page, '详细信息')
  await sees(page, '李大山', '13711112222')
  await press(page, '删除')
  await press(page, '确定')
  await shows(page, '需要重点关注的人员')
  await text(page, '冷链司机').waitFor({ state: 'hidden' })
})

it('lists the people counted in the vaccination figure "尚未安排", and shows no buttons in their reports', async ({ page }) => {
  await signIn(page, 'test3', `${centre}/organCenter`)
  const notArranged = top(page).getByRole('button', { name: /^尚未安排/ }).last()
  // The figure is read from the button's own label, so the list is checked against what the user
  // was promised and not against a fixed number.
  const count = Number(/\d+/.exec((await notArranged.textContent())!)![0])
  await notArranged.click()
  await expect.poll(() => rows(page).count()).toBe(count)
  await filterBy(page, '性别', '不限')
  // Choosing a filter asks for the list again. The new request must keep the group that the figure
  // stands for and start at page 1.
  await expect.poll(() => platform.lastRequest(plagueService, 'findInoculationPersonList')).toMatchObject({ personType: '2', type: 5, sex: '0', curPage: 1 })
  await rows(page).first().click()
  await sees(page, '未接种原因类型', '尚未安排')
  expect(await top(page).locator('.page-footer').count()).toBe(0)
})

it('opens the right page for each row of the to-do menu, no matter how many rows the service sends', async ({ page }) => {
  // Read each time the list is requested, so raising it to 6 takes effect when the menu loads
  // again on the way back.
  let count = 2
  platform.answer(plagueService, {
    findReportTopList: () => ({}),
    findReportList: () => ({ resultsList: Array.from({ length: count }, (_, index) => ({ recordName: `第${index + 1}类` })) }),
  })
  await signIn(page, 'test3', `${centre}/organCenter`)
  await tap(page, '暂无上报')
  // The target depends on the row's position: the second leads to returns, the fourth to visits,
  // and the sixth has no page yet. It must stay so whether 2 or 6 rows arrive.
  await tap(page, '第2类')
  await shows(page, '返村上报列表')
  count = 6
  await backTo(page, '通知待办')
  await tap(page, '第6类')
  await sees(page, '功能开发中')
  await tap(page, '第4类')
  await shows(page, '来访上报列表')
})

it('shows an added person in the list although the reply was lost, so that the user does not add them again', async ({ page, allowedErrors }) => {
  allowedErrors.push(lost)
  await signIn(page, 'test3', `${centre}/specialMenu/specialList`)
  await press(page, '添加人员')
  await fillWatched(page, stranger(65))
  await fill(page, { 关注原因: '外地返乡' })
  const mendLine = loseConnection('saveYqPerson')
  await press(page, '添加')
  await sees(page, /可能已经成功/)
  await press(page, '我知道了')
  // Mended before going back, so that the list can load and show the person who was stored despite
  // the error message.
  mendLine()
  await press(page, '返回')
  await sees(page, '关注原因：外地返乡')
})

it('after a lost reply, does not offer again to add the same resident or to end the same isolation', async ({ page, allowedErrors }) => {
  allowedErrors.push(lost)
  await signIn(page, 'test3', `${centre}/currentPeople/addVillagePeople`)
  await rows(page).first().click()
  const mendLine = loseConnection('addCountryFarmerLive')
  await press(page, '批量添加到常住人口')
  await press(page, '确定')
  await press(page, '我知道了')
  // The list reloads while the line is still down, so it fails. Offering the old rows instead
  // would invite the user to add the same person again.
  await sees(page, '加载失败，点击重试')
  mendLine()
  await press(page, '加载失败，点击重试')
  await sees(page, '全选')

  await page.goto(`/#${centre}/keyPeople/peopleDetail?id=${watchedIn(home, personKind.monitored)[0]!.personId}`)
  loseConnection('updateYqPerson')
  await press(page, '结束隔离')
  await press(page, '确定')
  await press(page, '我知道了')
  await sees(page, '加载失败，点击重试')
  // This is the function from the first cut, used again: it mends the line after the second cut
  // too.
  mendLine()
  await press(page, '加载失败，点击重试')
  // The reloaded record says that the isolation has ended, so the actions disappear, footer
  // included.
  await text(page, '变更时间').waitFor({ state: 'hidden' })
  expect(await top(page).locator('.page-footer').count()).toBe(0)
})
