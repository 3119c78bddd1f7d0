/*
 * Follows reports from the villager or visitor who sends them to the village head who confirms
 * them, and checks the figures that change as a result. `page` is the first user's phone, and
 * `phoneOf` opens further ones for other accounts, so a test can watch several roles at once.
 * Tests that count read a figure before the confirmation and compare afterwards, since the
 * starting numbers depend on the stored data. Several tests lose or hold back a reply to show that
 * nothing is recorded twice and that typed values survive. Navigation goes through a stack of
 * pages, so a helper that goes back works only from the page it expects.
 */
import type { Page, Route } from 'playwright-core'
import { absentMember, clockedMember, contactOf, stranger, villager, waitingMember } from '@platform/plague/seed-people'
import { plagueService } from '@proto/plague/service'
import { choose, chooseDate, comeBackLater, elapse, expect, field, fill, hold, it, platform, press, sees, signIn, text, top } from '../app'
import { addPicture } from '../boards'
import { backTo, centre, choosePlace, figure, fillPerson, fillTrip, fillVisit, homeVillage, lost, reported, rows, shows, start, tap } from './steps'

/**
 * Expects the phone to be on the village head's centre page. The kind is matched as a whole label
 * and also gives the title of the list: 返村上报 leads to 返村上报列表.
 */
async function openTodo(head: Page, kind: string) {
  await press(head, '通知待办（有新上报）')
  await tap(head, new RegExp(`^${kind}$`))
  await shows(head, `${kind}列表`)
}

/**
 * Undoes `openTodo`: two steps back, first from the list to the to-do page and then to the centre
 * page. It must start on a list, not on the details of a report.
 */
async function backToCentre(head: Page) {
  await backTo(head, '通知待办')
  await backTo(head, '我的村')
}

/**
 * Towns and counties show visitors and returning people as one combined figure.
 */
const arrivals = (page: Page) => figure(page, '来访人员、返乡人员')

/**
 * Returns the same page so that a reload and the reading of a figure fit into one expression.
 */
async function reloaded(page: Page) {
  await page.reload()
  return page
}

it('reports the different trips of two people with the same name, and adds both people to the figures of the village, town and county', async ({ page, phoneOf, allowedErrors }) => {
  allowedErrors.push(lost)
  await signIn(page, 'test4', `${reported}/returnReport`)
  await press(page, '上报')
  await sees(page, '请选择上报的人')
  await press(page, '更多')
  // Both people get the name 王磊 and differ in the rest of their data, so the test can tell them
  // apart only by their phone numbers.
  for (const serial of [60, 61]) {
    await press(page, '添加人员')
    await fillPerson(page, { ...stranger(serial), realName: '王磊' })
    await press(page, '保存')
    await shows(page, '选择人员')
    await sees(page, stranger(serial).mobilePhone)
  }
  await backTo(page, '返村上报')
  // The service may list the two in any order. Select the lower one first.
  const chips = top(page).getByRole('checkbox', { name: '王磊' })
  // A chip reads like 王磊（尾号1234）, with the last four digits of the phone number, because the name
  // alone does not identify the person.
  const lower = (await chips.nth(1).textContent())!.trim()
  const phoneOfLower = [60, 61].map(serial => stranger(serial).mobilePhone).find(phone => lower === `王磊（尾号${phone.slice(-4)}）`)!
  await chips.nth(1).click()
  await sees(page, `${lower}的行程信息`)
  await chips.nth(0).click()
  // Trip 0 belongs to the person selected first, here the lower chip, not to the first chip on the
  // page. It has two legs, so the details later show a place of transfer as well.
  await fillTrip(page, 0, '回村探亲', [[['Harlu省', 'Norva市'], '火车', 'K88'], [['Harlu省', 'Mirran市'], '客车', '班车3']])
  await press(page, '上报')
  await sees(page, '请填写返村事由', '请选择始发地')
  // The second person's trip is still empty. The whole report must be held back, not sent for the
  // first person alone.
  expect(platform.lastRequest(plagueService, 'addReportMessage')).toBeUndefined()
  await fillTrip(page, 1, '回村务农', [[['Harlu省', 'Selva市'], '无', '搭邻居的车']])
  await press(page, '上报')
  await press(page, '我知道了')
  await shows(page, '疫情防控')
  // After sending, the form must be gone both from the top page and from the pages below it, so
  // that going back does not lead to a report that has already been sent.
  expect(await text(page, '目的地').or(page.locator('.page-below', { hasText: '返村上报' })).count()).toBe(0)

  const [head, town, county] = [await phoneOf('test3', `${centre}/organCenter`), await phoneOf('test2', `${centre}/townCenter`), await phoneOf('test1', `${centre}/countyCenter`)]
  // Read the figures now, after the report was sent but before the village head handles it. Only
  // the confirmation should raise them.
  const before = [await figure(head, '返村人员'), await arrivals(town), await arrivals(county)]
  await openTodo(head, '返村上报')
  await rows(head).first().click()
  // The first person's phone number has to appear with the trip entered for them. Mixed-up trips
  // would go unnoticed if only the shared name were checked.
  await sees(head, phoneOfLower, '回村探亲', 'K88', '中转地1', '班车3', 'Harlu省Mirran市Wenlo县青禾镇柳湾村')
  await backTo(head, '返村上报列表')
  await rows(head).nth(1).click()
  await sees(head, stranger(60).mobilePhone, stranger(61).mobilePhone, '回村务农', '搭邻居的车')
  // The service carries out this request but its reply does not arrive. The second attempt below
  // is therefore told that the report has been handled.
  platform.trouble('addPersonBackById', 'lost')
  await press(head, '添加到今日返村')
  await press(head, '确定')
  await press(head, '我知道了')
  // Wait until the page has reloaded. It no longer shows the other person named 王磊, because the report of both people has been handled.
  await text(head, phoneOfLower).waitFor({ state: 'hidden' })
  await press(head, '添加到今日返村')
  await press(head, '确定')
  await sees(head, '该上报已处理')
  await backTo(head, '返村上报列表')
  await text(head, '王磊').first().waitFor({ state: 'hidden' })
  await backToCentre(head)
  // Exactly two more: one confirmation adds both people, and the repeated attempt after the lost
  // reply adds nobody. The figure is polled because it may be refreshed only after the page is
  // back on top.
  await expect.poll(() => figure(head, '返村人员')).toBe(before[0]! + 2)
  // The other two phones were opened before the confirmation, so they are reloaded to get new
  // figures.
  expect([await arrivals(await reloaded(town)), await arrivals(await reloaded(county))]).toEqual([before[1]! + 2, before[2]! + 2])
})

it('keeps the trip that the user has typed when they add people, also if a reply arrives late', async ({ page }) => {
  await signIn(page, 'test4', `${reported}/returnReport`)
  await press(page, absentMember.realName, 'checkbox')
  await fill(page, { 回村事由: '探亲' })
  await press(page, '更多')
  await press(page, '添加人员')
  await fillPerson(page, stranger(60))
  await press(page, '保存')
  await shows(page, '选择人员')
  const held: Route[] = []
  // The handler neither continues nor answers the request, so it stays pending until the test
  // calls `continue` on the stored route.
  await page.route('**/addReportPerson', route => void held.push(route))
  await press(page, '添加人员')
  await fillPerson(page, { ...stranger(61), realName: '王磊' })
  await press(page, '保存')
  // Make sure that the request is really under way before leaving the page. Otherwise the reply
  // would not be the late one that the test is about.
  await expect.poll(() => held.length).toBe(1)
  await backTo(page, '选择人员')
  await backTo(page, '返村上报')
  await sees(page, stranger(60).realName)
  expect(await field(page, '回村事由').inputValue()).toBe('探亲')
  await held[0]!.continue()
  await sees(page, '王磊')
  // The late reply adds 王磊 to the list of people. Checking the field again shows that this update
  // leaves the typed reason alone.
  expect(await field(page, '回村事由').inputValue()).toBe('探亲')
})

it('asks before it sends a return to the village for last January, which is easily chosen on 31 December', async ({ page }) => {
  await signIn(page, 'test4', `${reported}/returnReport`)
  await press(page, absentMember.realName, 'checkbox')
  await fillTrip(page, 0, '放假', [[['Harlu省'], '火车', 'K88']])
  // The second of January of the previous year is in the past on whatever day the test runs. In
  // the course of 2030, for example, it is 2029-01-02.
  const day = `${new Date().getFullYear() - 1}-01-02`
  // Both dates get the same day, so the arrival does not come before the departure and the
  // question is about the past date alone.
  for (const label of ['出发日期', '预计到达日期'])
    await chooseDate(page, label, day)
  await press(page, '上报')
  await sees(page, `${day}已经过去，仍要提交吗？`)
})

it('keeps the kinds of reports in their places when the times of the latest ones arrive', async ({ page }) => {
  // Hold the reply with the times, so that the position can be measured while the page still lacks
  // them.
  const release = await hold(page, 'findReportList')
  await signIn(page, 'test3', `${centre}/noticeMenu`)
  // This entry is measured because any entry above it that grew when its time arrived would push
  // it down.
  const last = text(page, '疫苗接种上报')
  const { y } = (await last.boundingBox())!
  release()
  await sees(page, /前$|刚刚/)
  expect((await last.boundingBox())!.y).toBe(y)
})

it('lets users remove somebody with their own name from the people whom they can report, but not themselves', async ({ page }) => {
  const namesake = { ...stranger(60), realName: villager.realName }
  // The register may write the user's own name in another way than their account.
  const own = { ...contactOf(villager), realName: `${villager.realName}•艾山` }
  platform.answer(plagueService, { findYqPersonReportRelList: () => ({ resultsList: [{ ...own, relId: '1' }, { ...namesake, relId: '2' }] }) })
  await signIn(page, 'test4', `${reported}/reportPersonList?type=away`)
  const removable = rows(page).filter({ has: page.getByRole('button', { name: '删除' }) })
  // Until the user's identity number is known, only the names are compared.
  await expect.poll(() => removable.allTextContents()).toEqual([expect.stringContaining(namesake.mobilePhone)])
})

it('lets the village head set a reminder for the day of an arrival, but not the villager who has reported it', async ({ page, phoneOf }) => {
  await signIn(page, 'test3', `${centre}/returnList?type=1`)
  await rows(page).first().waitFor()
  await rows(page).last().click()
  await press(page, '到达日期提醒我')
  await press(page, '确定')
  await sees(page, '到时候系统会重新弹出该上报信息')
  // The reminder is saved with `nowState: 0`, so the report stays open and can come back on the
  // day of the arrival.
  expect(platform.lastRequest(plagueService, 'saveYqReportLog')).toMatchObject({ isWarn: 1, nowState: 0 })

  const reporter = await phoneOf('test4', `${reported}/returnRecord`)
  // The means of transport of both legs, joined by a comma, pick out the report in the villager's
  // own records.
  await tap(reporter, /^火车,客车$/)
  await sees(reporter, '放假回家', absentMember.realName, 'K1284')
  // The villager sees the same details, but without the footer that would hold the buttons.
  expect(await top(reporter).locator('.page-footer').count()).toBe(0)
})

it('offers to add a return to today\'s returns once the day of the arrival has come, also on a page that was opened before', async ({ page }) => {
  await signIn(page, 'test3', `${centre}/returnList?type=1`)
  await rows(page).first().waitFor()
  await rows(page).last().click()
  await sees(page, '到达日期提醒我')
  // This moves the date three days ahead (3 × 24 × 3,600,000 ms) but fires no timers. The page
  // learns of the new day only when the user comes back to it in the next step.
  await page.clock.setSystemTime(Date.now() + 3 * 24 * 3600_000)
  await comeBackLater(page)
  await sees(page, '添加到今日返村')
})

it('lets a villager report that people are leaving the village, delete the report and send a new one, which the village head records', async ({ page, phoneOf, allowedErrors }) => {
  allowedErrors.push(lost, /不存在/)
  await signIn(page, 'test4', `${reported}/awayReport`)
  // Expects a fresh form: a press on a checkbox toggles it, so people who were already selected
  // would be deselected.
  async function report(reason: string) {
    await press(page, clockedMember.realName, 'checkbox')
    await press(page, villager.realName, 'checkbox')
    await fill(page, { 离村原因: reason })
    await press(page, '上报')
    await press(page, '我知道了')
    await shows(page, '疫情防控')
  }
  await report('写错了')
  await page.goto(`/#${reported}/awayReport`)
  await press(page, '我的上报')
  await tap(page, '写错了')
  // The reply to the deletion is lost, yet the user must end up on the list without the deleted
  // report.
  platform.trouble('deleteYqReportLog', 'lost')
  await press(page, '删除')
  await press(page, '确定')
  await shows(page, '我的上报')
  await text(page, '写错了').waitFor({ state: 'hidden' })
  await backTo(page, '离村上报')
  // After a person is removed, the page 离村上报 reloads its list of people. A report that is sent meanwhile waits for the new list.
  await press(page, '更多')
  await rows(page).filter({ hasText: waitingMember.realName }).getByRole('button', { name: '删除' }).click()
  await sees(page, '删除成功')
  const release = await hold(page, 'findYqPersonReportRelList')
  await backTo(page, '离村上报')
  // Not awaited on purpose. The report cannot finish while the list of people is held, so waiting
  // here would block the test before it reaches `release`.
  const reporting = report('进城看病')
  await sees(page, '请稍候')
  release()
  await reporting

  const head = await phoneOf('test3', `${centre}/organCenter`)
  // These are read after the second report was sent and before it is recorded, so the deleted
  // first report and the unrecorded second one must not count.
  const [left, present] = [await figure(head, '离村人员'), await figure(head, '当前村内人员')]
  await openTodo(head, '离村上报')
  await tap(head, new RegExp(`离村人员：.*${clockedMember.realName}`))
  await sees(head, '进城看病')
  expect(await text(head, '删除').count()).toBe(0)
  // The reply to the recording is lost as well. The page still returns to the list, and the
  // figures below show that the report was recorded once.
  platform.trouble('saveYqReportLog', 'lost')
  await press(head, '记录')
  await shows(head, '离村上报列表')
  await backToCentre(head)
  // Two people leave, so one figure rises by two and the other falls by two. Both are polled
  // together, because they have to be right at the same time.
  await expect.poll(async () => [await figure(head, '离村人员'), await figure(head, '当前村内人员')]).toEqual([left + 2, present - 2])
  await tap(head, /^离村人员/)
  await sees(head, clockedMember.realName)
})

it('says why a person cannot be added to the list of people whose return can be reported', async ({ page }) => {
  await signIn(page, 'test4', `${reported}/addReturnPerson?type=return&id=`)
  // The date in this number is valid but the check digit is not: the weighted sum of the first 17
  // digits is 270, and 270 mod 11 is 6, which calls for a final 6 instead of 4.
  await fillPerson(page, { ...contactOf(clockedMember), idCard: '990121199001011234' })
  await press(page, '保存')
  await sees(page, '请输入正确的身份证号码')
  await fillPerson(page, contactOf(clockedMember))
  await press(page, '保存')
  await sees(page, '登记显示该人员在村，请联系村干部更新')
  // Up to here the service itself has refused the person, since the register has them in the
  // village. From now on the same form gets the code for a pending approval.
  platform.answer(plagueService, { addReportPerson: () => ({ code: '502' }) })
  await press(page, '保存')
  await sees(page, '等待村干部审核！')
  expect(await field(page, '姓名').inputValue()).toBe(clockedMember.realName)
})

it('counts a visitor after the village head has confirmed their registration', async ({ page, phoneOf }) => {
  await signIn(page, 'test5', start)
  await press(page, '访客登记')
  // A villager's data in the visitor form must be refused, with a hint to report a return instead.
  await fillVisit(page, contactOf(villager))
  await press(page, '上报')
  await sees(page, '该用户是村民，无法在此添加，请去返村上报中添加！')
  // Only the person is replaced. The place and the other details of the visit stay as `fillVisit`
  // entered them.
  await fillPerson(page, stranger(62))
  // This reason also serves to find the report in the village head's list later.
  await fill(page, { 来村事由: '看望姑妈' })
  await press(page, '上报')
  await sees(page, '登记成功')
  // The place of origin goes no deeper than `fromArea`, so `fromCountry` is empty and
  // `fromAreaCode` repeats the deepest code that was chosen. The visited place has a longer code,
  // down to the village.
  expect(platform.lastRequest(plagueService, 'saveYqPerson'))
    .toMatchObject({ personType: 1, registerType: 4, fromArea: '990221', fromCountry: '', fromAreaCode: '990221', areaCode: '990121100201' })

  const head = await phoneOf('test3', `${centre}/organCenter`)
  const before = await figure(head, '来访人员')
  await openTodo(head, '来访上报')
  await tap(head, '看望姑妈')
  await press(head, '添加到来访人员')
  await press(head, '确定')
  await shows(head, '来访上报列表')
  await backToCentre(head)
  await expect.poll(() => figure(head, '来访人员')).toBe(before + 1)
  await tap(head, /^来访人员/)
  await sees(head, stranger(62).mobilePhone)
})

it('does not accept a town as the place of a visit, because no village would learn of the visit', async ({ page }) => {
  await signIn(page, 'test5', `${reported}/visitorsReport`)
  // Dropping the last element of the path leaves the town without its village.
  await choosePlace(page, '选择来访村', homeVillage.slice(0, -1))
  await sees(page, '请选择来访村')
})

it('counts a vaccination after the village head has confirmed it', async ({ page, phoneOf }) => {
  await signIn(page, 'test4', '/pages/epidemic/vaccination/vaccinationReport')
  // Wait for the user's own data. Without it, the messages below would not be limited to the
  // reason and the remark.
  await expect.poll(() => field(page, '身份证号').inputValue()).toBe(villager.paperNumber)
  await press(page, '上报')
  await sees(page, '请选择未接种原因', '请填写备注')
  await choose(page, '是否已接种新型冠状疫苗', '是')
  await press(page, '上报')
  await sees(page, '请上传接种凭证')
  await addPicture(page)
  await top(page).getByAltText('预防接种凭证').waitFor()
  // A second dose is refused until the total number of doses is set to 2.
  await choose(page, '接种剂次', '第二剂')
  await press(page, '上报')
  await sees(page, '数据填写有误，请重新核对')
  await choose(page, '共几剂', '2')
  await press(page, '上报')
  await sees(page, '添加成功')
  await press(page, '我知道了')
  // The form still has the certificate of the person before.
  await fillPerson(page, contactOf(clockedMember))
  await press(page, '上报')
  await sees(page, `接种凭证与上一位的相同，确定为${clockedMember.realName}上报吗？`)

  const head = await phoneOf('test3', `${centre}/organCenter`)
  // Takes the first number out of the sentence about people without information. It throws if the
  // sentence has no digits, so a missing figure cannot pass for zero.
  const unknown = async () => Number(/\d+/.exec((await text(head, '名人员暂无信息').textContent())!)![0])
  const before = await unknown()
  await openTodo(head, '疫苗接种上报')
  await press(head, villager.realName)
  await press(head, '添加到已完成接种')
  await shows(head, '疫苗接种上报列表')
  await text(head, villager.realName).waitFor({ state: 'hidden' })
  // This old report has no `inoculationDetailId`, so the app confirms it by its `inoculationId`.
  await tap(head, '尚未安排上报')
  await press(head, '添加到尚未安排')
  await shows(head, '疫苗接种上报列表')
  await backToCentre(head)
  // Two fewer: the villager whose vaccination was confirmed as complete, and the person of the old
  // report. Somebody who is known to have no appointment yet no longer counts as unknown.
  await expect.poll(unknown).toBe(before - 2)
})

it('asks whose vaccination it is if the user changes only the name, and chooses no reason for them', async ({ page, allowedErrors }) => {
  allowedErrors.push(lost)
  await signIn(page, 'test4', '/pages/epidemic/vaccination/vaccinationReport')
  await expect.poll(() => field(page, '身份证号').inputValue()).toBe(villager.paperNumber)
  await choose(page, '是否已接种新型冠状疫苗', '是')
  // Switching to yes and back must not leave a reason selected. The first attempt to send
  // therefore asks for one.
  await choose(page, '是否已接种新型冠状疫苗', '否')
  await fill(page, { 姓名: clockedMember.realName, 备注: '等通知' })
  await press(page, '上报')
  await sees(page, '请选择未接种原因')
  await choose(page, '未接种原因类型', '尚未安排')
  await press(page, '上报')
  await sees(page, `身份证号是${villager.realName}的`)
  await press(page, '取消')
  // The user cancelled, so the report with a name and a number of different people must not have
  // been sent.
  expect(platform.lastRequest(plagueService, 'saveYqInoculation')).toBeUndefined()

  // The form now holds the data of this family member, also if the reply is lost.
  await fillPerson(page, contactOf(clockedMember))
  platform.trouble('saveYqInoculation', 'lost')
  await press(page, '上报')
  await press(page, '我知道了')
  // The reason 尚未安排 is sent as `inoculationResult: 5`, together with the number of the family
  // member and not the user's own.
  expect(platform.lastRequest(plagueService, 'saveYqInoculation')).toMatchObject({ idCard: clockedMember.paperNumber, inoculationResult: 5 })
  // Again only the name changes. The number now belongs to the family member entered last, so the
  // question must name that person and no longer the user.
  await fill(page, { 姓名: waitingMember.realName })
  await press(page, '上报')
  await sees(page, `身份证号是${clockedMember.realName}的`)
  await press(page, '取消')
  await fillPerson(page, contactOf(waitingMember))
  await press(page, '上报')
  await sees(page, `未接种原因“尚未安排”与上一位的相同，确定为${waitingMember.realName}上报吗？`)
  await press(page, '确定')
  await sees(page, '添加成功')
})

it('does not replace the identity number typed for a family member when the user\'s own record arrives late', async ({ page }) => {
  const release = await hold(page, 'isPersonMessage')
  await signIn(page, 'test4', '/pages/epidemic/vaccination/vaccinationReport')
  await fillPerson(page, contactOf(clockedMember))
  // Start listening before the reply is released. If this came after `release`, the response could
  // arrive before anybody waits for it.
  const known = page.waitForResponse('**/findCountryFarmerList')
  release()
  await (await known).finished()
  // The response has arrived, but the page still needs time to process it. Without this pause the
  // check could run before a wrong replacement happens.
  await elapse(page)
  expect(await field(page, '身份证号').inputValue()).toBe(clockedMember.paperNumber)
})

it('shows an anonymous report to the village head without the reporter\'s name', async ({ page, phoneOf }) => {
  await signIn(page, 'test4', start)
  await press(page, '监督上报')
  await fill(page, { 描述问题: '村西今晚有人办酒席' })
  await press(page, '上报')
  await press(page, '我知道了')
  await shows(page, '疫情防控')

  const head = await phoneOf('test3', `${centre}/organCenter`)
  await openTodo(head, '监督上报')
  // The row is found by the text of the report, as the reporter's name is not available here. The
  // locator is evaluated anew at each use, so it still works after the return to the list.
  const row = rows(head).filter({ hasText: '村西今晚有人办酒席' })
  await row.getByLabel('未读').waitFor()
  await row.click()
  await shows(head, '详细信息')
  await sees(head, /^匿名$/, '村西今晚有人办酒席')
  expect(await top(head).textContent()).not.toContain(villager.realName)
  await backTo(head, '监督上报列表')
  // Opening the details marks the report as read, and the list must show this when the village
  // head comes back.
  await row.getByLabel('未读').waitFor({ state: 'hidden' })
})
