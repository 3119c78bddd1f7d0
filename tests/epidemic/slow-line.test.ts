/*
 * Lets calls fail at awkward moments and checks that the epidemic pages neither send data twice
 * nor lose what the user entered. A typical test signs in, fills in a form, sets up a failure,
 * submits, and compares the page with the simulated service's records. `platform.trouble` strikes
 * one call, while `loseConnection` lasts until the function it returns is called, so both must be
 * set up before the call they should hit. With 'lost' the service has stored the data and just the
 * reply is missing; with a 504 the request has not taken effect.
 */
import type { Page } from 'playwright-core'
import { personKind } from '@codes/plague'
import { resident } from '@codes/zara'
import { notClockedIn, urges } from '@platform/plague/clock-ins'
import { watchedIn } from '@platform/plague/persons'
import { registeredIn } from '@platform/plague/presence'
import { openLogs } from '@platform/plague/report-log'
import { absentMember, clockedMember, home, stranger, villager } from '@platform/plague/seed-people'
import { plagueService } from '@proto/plague/service'
import { choose, chooseDate, expect, field, fill, hold, it, loseConnection, platform, press, sees, signIn, text, top } from '../app'
import { backTo, centre, fillClockIn, fillPerson, fillTrip, fillWatched, filterBy, lost, reported, rows, scrollTo, tap } from './steps'

// Each row names the account, the form's route, how to fill it in, the buttons that send it, the
// service method and the text that proves success. The row for a new person waits for 我们的目标是,
// which is a text of the page opened before the form. So success there means that the form has
// gone back by itself.
it.for<[name: string, as: string, route: string, fill: (page: Page) => Promise<unknown>, send: string[], method: string, done: string]>([
  ['a clock-in', 'test4', `/pages/epidemic/healthPunch/punchReport?id=${villager.farmerId!.value}`, page => fillClockIn(page, '36.50'), ['上报', '直接打卡'], 'addYqClock', '登记成功'],
  ['a report of a return to the village', 'test4', `${reported}/returnReport`, async (page) => {
    await press(page, absentMember.realName, 'checkbox')
    // The trailing space in the reason matters: the typed text differs from a trimmed copy of it,
    // and the report must still count as sent once.
    await fillTrip(page, 0, '放假 ', [[['Harlu省'], '火车', 'K88']])
  }, ['上报'], 'addReportMessage', '上报成功'],
  ['a report of leaving the village', 'test4', `${reported}/awayReport`, page => press(page, clockedMember.realName, 'checkbox'), ['上报'], 'addReportMessage', '上报成功'],
  ['a complaint', 'test4', `${reported}/supervisionReport`, page => fill(page, { 描述问题: '有人聚餐' }), ['上报'], 'saveYqSuperviseReport', '上报成功'],
  ['a new person whose return can be reported', 'test4', `${reported}/addReturnPerson?type=return&id=`, page => fillPerson(page, stranger(67)), ['保存'], 'addReportPerson', '我们的目标是'],
  ['a resident from outside the village', 'test3', `${centre}/currentPeople/addOtherPeople`, page => fillPerson(page, stranger(68)), ['添加'], 'addCountryFarmerLive', '添加成功'],
  ['a person who needs special attention', 'test3', `${centre}/specialMenu/addPerson`, page => fillWatched(page, stranger(69)), ['添加'], 'saveYqPerson', '添加成功'],
])('sends %s only once although the reply is lost', async ([, as, route, fillIn, send, method, done], { page, allowedErrors }) => {
  allowedErrors.push(lost)
  let calls = 0
  // Adds 1 for a request whose URL ends in the method's name and 0 for others. It listens from
  // before the sign-in, so no call can slip past the count.
  page.on('request', request => calls += Number(request.url().endsWith(`/${method}`)))
  await signIn(page, as, '/pages/user/user')
  await text(page, '关于我们').click()
  await sees(page, '我们的目标是')
  // Only the hash changes, so the app is not loaded anew and the page opened before stays in the
  // history as the one to go back to.
  await page.goto(`/#${route}`)
  await fillIn(page)
  // Set up after the form is filled in, so that the failure hits the submission and nothing that
  // the form loads earlier.
  platform.trouble(method, 'lost')
  // A clock-in takes two presses: 上报 first, then 直接打卡 to go ahead.
  for (const button of send)
    await press(page, button)
  await sees(page, done)
  // Success is on the screen after a single request, so the app must have learnt from another call
  // that the data was stored. A blind retry would make this 2.
  expect(calls).toBe(1)
})

// Here the form is altered between two submissions, so the app can't treat the second one as a
// repeat of the first. `change` must leave the form valid but different from what `fill` entered.
it.for<[name: string, route: string, fill: (page: Page) => Promise<unknown>, change: (page: Page) => Promise<unknown>, send: string[], method: string]>([
  ['a clock-in', `/pages/epidemic/healthPunch/punchReport?id=${villager.farmerId!.value}`, page => fillClockIn(page, '36.50'), page => fill(page, { '9.详细地址': '柳湾村13号' }), ['上报', '直接打卡'], 'addYqClock'],
  ['a report of a return to the village', `${reported}/returnReport`, async (page) => {
    await press(page, absentMember.realName, 'checkbox')
    await fillTrip(page, 0, '放假', [[['Harlu省', 'Selva市'], '火车', 'K88']])
  }, async (page) => {
    // Keeps the province and changes just the city, from Selva市 to Mirran市. One differing area is
    // enough to make it another report.
    await top(page).getByRole('button', { name: /^始发地/ }).click()
    await press(page, 'Harlu省')
    await page.getByRole('option', { name: 'Mirran市' }).click()
    await press(page, '确认')
  }, ['上报'], 'addReportMessage'],
])('after a lost reply, asks the user before it sends a changed version of %s', async ([, route, fillIn, change, send, method], { page, allowedErrors }) => {
  allowedErrors.push(lost)
  let calls = 0
  page.on('request', request => calls += Number(request.url().endsWith(`/${method}`)))
  await signIn(page, 'test4', route)
  // Ends with the last button of the form. A question from the app comes after that, so the test
  // answers it outside this function.
  async function submit() {
    for (const button of send)
      await press(page, button)
  }
  await fillIn(page)
  // The line stays down after the submission, so the app can't look up what became of it and has
  // to show a message, which 我知道了 closes. Had the line been mended sooner, the app could have
  // settled the matter without the user.
  const mendLine = loseConnection(method)
  await submit()
  await press(page, '我知道了')
  mendLine()
  await change(page)
  // This failure waits for the second request, which leaves only after the user has confirmed the
  // question below.
  platform.trouble(method, { http: 504 })
  await submit()
  // With the line mended, the app finds the first version on the service and can say that it was
  // saved (已经保存). After the 504 it finds no such record, so the later question says only that it
  // may have been saved (可能已经保存).
  await sees(page, '上次提交的内容已经保存，这次仍要提交吗？')
  await press(page, '确定')
  // The second request has not reached the service. The app cannot know this, so it asks again before the next try.
  await press(page, '我知道了')
  await submit()
  await sees(page, '上次提交的内容可能已经保存，这次仍要提交吗？')
  await press(page, '确定')
  // One request from the first submission, one after each of the two confirmations: 1 + 1 + 1 = 3.
  // It polls because the last request may leave slightly after the press returns.
  await expect.poll(() => calls).toBe(3)
})

it('after a lost reply, asks the user before it reminds the same people again', async ({ page, allowedErrors }) => {
  allowedErrors.push(lost)
  await signIn(page, 'test3', `${centre}/clockList`)
  // Relies on the selection made once below. The second call selects nobody, so the selection has
  // to survive the lost reply.
  async function remindAll() {
    await press(page, '批量督促打卡')
    await press(page, '确定')
  }
  await press(page, '全选', 'checkbox')
  const mendLine = loseConnection('addYqClockUrgeList')
  await remindAll()
  await press(page, '我知道了')
  mendLine()
  await remindAll()
  await sees(page, '这次仍要提交吗？')
  // The first reminder did arrive, so each person has one urge and the open question has added
  // none. With 5 people this is 5 here, and 10 after the user confirms.
  expect(urges.all.length).toBe(notClockedIn(home).length)
  await press(page, '确定')
  await sees(page, '提醒成功')
  expect(urges.all.length).toBe(2 * notClockedIn(home).length)
})

it.for([
  ['clockList', '批量督促打卡', 'addYqClockUrgeList'],
  ['specialMenu/clockOut', '批量重新打卡', 'addYqClockRedoList'],
] as const)('after a lost reminder on the page %s, asks only before it reminds the same person again on the same day', async ([route, button, method], { page, allowedErrors }) => {
  allowedErrors.push(lost)
  // Both list methods return these two people whatever was sent before, so a person who was
  // reminded stays in the list and can be chosen again.
  const people = { resultsList: [{ clockId: 'c0', realName: '村民0' }, { clockId: 'c1', realName: '村民1' }], recordCount: 2 }
  platform.answer(plagueService, { findYqNoClockpage: () => people, findYqClockPage: () => people, [method]: () => ({ code: '200' }) })
  await signIn(page, 'test3', `${centre}/${route}`)
  // The names are checkboxes to toggle, not the resulting selection. A name that is already
  // selected gets deselected.
  async function remind(...changed: string[]) {
    for (const name of changed)
      await press(page, name, 'checkbox')
    await press(page, button)
    await press(page, '确定')
  }
  platform.trouble(method, { http: 504 })
  // Selects 村民0 and sends the one reminder that fails. From now on the app can't tell whether this
  // person was reminded.
  await remind('村民0')
  await press(page, '我知道了')
  // Deselects 村民0 and selects 村民1, so only 村民1 is reminded. No question may appear, because the
  // lost reminder concerned somebody else.
  await remind('村民0', '村民1')
  await sees(page, '提醒成功')
  // Selects both, after which the toggle takes 村民0 out again. Once more the reminder goes to 村民1
  // alone and needs no question.
  await tap(page, /^全选/)
  await remind('村民0')
  await sees(page, '提醒成功')
  // Now 村民0 is among the selected people again, so the app has to ask. Cancelling keeps the doubt
  // about the first reminder alive for the next day's check.
  await remind('村民0')
  await sees(page, '这次仍要提交吗？')
  await press(page, '取消')

  // The next morning, on the services' clock.
  const date = new Date(Date.now() + 24 * 3600_000).toUTCString()
  // Real replies pass through with just their date header replaced. The browser's own clock stays
  // on today, so the app passes only if it takes the day from the service. Playwright gives header
  // names in lower case, so `date` overwrites the existing entry.
  await page.route(/\/tavlo\./, async (route) => {
    const response = await route.fetch()
    await route.fulfill({ response, headers: { ...response.headers(), date } })
  })
  // The reload makes the app receive the new date and clears the checkboxes, so the toggle below
  // selects 村民0.
  await page.reload()
  await remind('村民0')
  await sees(page, '提醒成功')
})

it('after this morning\'s clock-in was lost, does not mistake yesterday evening\'s equal clock-in for it', async ({ page, allowedErrors }) => {
  allowedErrors.push(lost)
  await signIn(page, 'test4', `/pages/epidemic/healthPunch/punchReport?id=${villager.farmerId!.value}`)
  await fillClockIn(page, '36.5')
  const midnight = new Date().setHours(0, 0, 0, 0)
  // Equals what `fillClockIn` enters in address, village and temperature, so only the time tells
  // the two apart. It lies one minute before midnight and the page's clock is set to one minute
  // after, which makes them two minutes apart but on different days. `seconds` holds milliseconds
  // here, as it does where other tests pass it to `new Date`.
  const evening = { userId: villager.farmerId!.value, areaCode: home, fullAddress: '柳湾村12号', bodyThermometer: { value: '36.5' }, createDate: { seconds: midnight - 60_000, nanos: 0 } }
  platform.answer(plagueService, { findYqClockList: () => ({ resultsList: [evening] }) })
  await page.clock.setFixedTime(midnight + 60_000)
  platform.trouble('addYqClock', { http: 504 })
  await press(page, '上报')
  await press(page, '直接打卡')
  // The only record the app can find is yesterday's, so it must stay unsure. A match on the
  // contents alone would wrongly report success.
  await sees(page, /可能已经成功/)
})

// After 'lost' the look-up finds the person as a resident and the app reports success. After the
// 504 the person is still not one, so the app can only say that the call may have succeeded.
it.for([
  ['lost', '添加成功'],
  [{ http: 504 }, '可能已经成功'],
] as const)('after the failure %j, looks up the person to find out whether they were added as a resident', async ([trouble, words], { page, allowedErrors }) => {
  allowedErrors.push(lost)
  await signIn(page, 'test3', `${centre}/currentPeople/addVillagePeople`)
  await rows(page).first().getByRole('button', { name: '添加' }).click()
  platform.trouble('addCountryFarmerLive', trouble)
  // Starts waiting before the press, because a request sent earlier than the wait would be missed.
  // It is awaited afterwards, so that the colleague's change falls after the app's request.
  const sent = page.waitForRequest('**/addCountryFarmerLive')
  await press(page, '确定')
  await sent
  // Meanwhile a colleague adds another resident. So the higher number of residents does not prove that the app's own call succeeded.
  registeredIn(home).filter(person => person.liveType === resident.no)[1]!.liveType = resident.yes
  await sees(page, new RegExp(words))
})

it('after a lost reply, lets the user correct the monitored person who was stored, instead of adding a second one', async ({ page, allowedErrors }) => {
  allowedErrors.push(lost)
  await signIn(page, 'test3', `${centre}/keyPeople/addPeople`)
  await fillWatched(page, stranger(63))
  await fill(page, { 监测原因: '密切接触' })
  await choose(page, '当前状态', '居家隔离')
  await chooseDate(page, '开始时间')
  // The end has to lie after the present and after the start, which is today, or the form refuses
  // it. Hence next year.
  await top(page).getByRole('button', { name: /^结束时间/ }).click()
  await page.getByRole('button', { name: `${new Date().getFullYear() + 1}年` }).click()
  await press(page, '确定')
  // New records are appended, so everything from this index on was added by the test. An empty
  // `others` below proves that the correction changed the stored person and added no second one.
  const before = watchedIn(home, personKind.monitored).length
  const mendLine = loseConnection('saveYqPerson')
  await press(page, '添加')
  await press(page, '我知道了')
  mendLine()
  await fill(page, { 手机号码: '13700000098' })
  await press(page, '添加')
  await press(page, '修改已保存的内容')
  await sees(page, '添加成功')
  const [person, ...others] = watchedIn(home, personKind.monitored).slice(before)
  expect([person?.mobilePhone, person?.reason, others.length]).toEqual(['13700000098', '密切接触', 0])
})

it('saves the last end date that the user chose for an isolation, although the record is still reloading', async ({ page, allowedErrors }) => {
  allowedErrors.push(lost)
  const person = watchedIn(home, personKind.monitored)[0]!
  // The years are counted from the stored end date. For an end in 2030 the first change asks for
  // 2031, the second for 2032, and 2032 has to win.
  const year = new Date(person.endDate!.seconds).getFullYear()
  await signIn(page, 'test3', `${centre}/keyPeople/peopleDetail?id=${person.personId}`)
  async function chooseYear(ahead: number) {
    await page.getByRole('button', { name: `${year + ahead}年` }).click()
    await press(page, '确定')
  }
  await press(page, '变更时间')
  await chooseYear(1)
  const mendLine = loseConnection('updateYqPerson')
  await press(page, '确认修改')
  await press(page, '我知道了')
  mendLine()
  // Keeps the reload of the record waiting while the user picks the second date. When it is
  // released, its reply still carries the first change and must not overwrite the newer choice.
  const release = await hold(page, 'findYqPersonById')
  await top(page).getByRole('button', { name: /^结束时间/ }).click()
  await chooseYear(2)
  await press(page, '确认修改')
  release()
  await sees(page, '变更成功', new RegExp(`^${year + 2}/`))
  // Reads the stored record as well, since the page could show the new year without having saved
  // it.
  expect(new Date(watchedIn(home, personKind.monitored)[0]!.endDate!.seconds).getFullYear()).toBe(year + 2)
})

it('after a lost request, lets the user confirm a visit again, even if it is on the second page of the unconfirmed visits', async ({ page, allowedErrors }) => {
  allowedErrors.push(lost)
  const [visit] = openLogs(home, 'visit')
  // Twenty copies with their own ids fill the first page and push the real visit to the second.
  // Page 1 gives the copies, page 2 the visit, and later pages give an empty list.
  const others = Array.from({ length: 20 }, (_, index) => ({ ...visit!, logId: `v${index}` }))
  platform.answer(plagueService, { findYqVisitPage: ({ curPage }) => ({ resultsList: [others, [visit!]][curPage - 1] ?? [] }) })
  await signIn(page, 'test3', `${centre}/organCenter`)
  await page.goto(`/#${centre}/visitList`)
  await scrollTo(page, 21)
  await rows(page).last().click()
  // The request does not take effect, so the visit stays unconfirmed. The app has to find it on
  // page 2; after looking at page 1 alone it would take the visit for handled.
  platform.trouble('addPersonVisitById', { http: 504 })
  await press(page, '添加到来访人员')
  await press(page, '确定')
  await press(page, '我知道了')
  await press(page, '添加到来访人员')
  await press(page, '确定')
  await sees(page, '添加成功')
  // The second request did reach the service. The empty list also relies on the seed data having
  // just one open visit.
  expect(openLogs(home, 'visit')).toEqual([])
})

it('counts a visitor only once although the village head opens the report again after a lost reply', async ({ page, allowedErrors }) => {
  allowedErrors.push(lost)
  let calls = 0
  page.on('request', request => calls += Number(request.url().endsWith('/addPersonVisitById')))
  await signIn(page, 'test3', `${centre}/organCenter`)
  await page.goto(`/#${centre}/visitList`)
  await rows(page).first().click()
  async function add() {
    await press(page, '添加到来访人员')
    await press(page, '确定')
  }
  platform.trouble('addPersonVisitById', 'lost')
  await add()
  await press(page, '我知道了')
  await add()
  await sees(page, '该上报已处理')
  // Until the list has reloaded, it still shows the visitor, so the user can open the report again.
  const release = await hold(page, 'findYqVisitPage')
  await backTo(page, '来访上报列表')
  await rows(page).first().click()
  // Let go only after the outdated row has been opened. Any sooner, the fresh list could remove
  // the row before the click.
  release()
  await add()
  await sees(page, '该上报已处理')
  // Both later attempts were answered with 该上报已处理 without a second request, including the one from
  // a newly opened report that has no memory of the first.
  expect(calls).toBe(1)
})

it('keeps the trip that the user is typing when the list of people cannot be loaded', async ({ page, allowedErrors }) => {
  allowedErrors.push(/PERMISSION_DENIED|没有访问权限/)
  await signIn(page, 'test4', `${reported}/returnReport`)
  await press(page, absentMember.realName, 'checkbox')
  await fill(page, { 回村事由: '探亲' })
  await press(page, '更多')
  await sees(page, '添加人员', '手机号')
  // Set up after the form has loaded once, so that it hits the reload on the way back. It is a
  // refusal rather than a lost reply, hence the different pattern of allowed errors.
  platform.trouble('findYqPersonReportRelList', 7)
  await backTo(page, '返村上报')
  // Waits for the failure to show before it reads the field. Read earlier, the text could still be
  // there and vanish afterwards.
  await sees(page, '没有访问权限')
  expect(await field(page, '回村事由').inputValue()).toBe('探亲')
})

it('after a change of the filter, deselects a person who has clocked in since they were selected', async ({ page }) => {
  await signIn(page, 'test3', `${centre}/clockList`)
  // Both people match the filter 男 that is chosen later, so the filter itself gives no reason to
  // deselect either of them.
  const [first, second] = notClockedIn(home).filter(person => person.gender === '1')
  for (const { realName } of [first!, second!])
    await press(page, realName, 'checkbox')
  await sees(page, '已选中2人')
  // The reloaded list lacks the first person, as if they had clocked in meanwhile. Only the list's
  // reply changes; the records stay as they are, so a reminder sent to this person would still
  // show up in `urges`.
  const late = notClockedIn(home).filter(person => person.gender === '1' && person.clockId !== first!.clockId)
  platform.answer(plagueService, { findYqNoClockpage: () => ({ resultsList: late, recordCount: late.length }) })
  await filterBy(page, '性别', '男')
  await rows(page).first().waitFor()
  await sees(page, '已选中1人')
  await press(page, '批量督促打卡')
  await press(page, '确定')
  await sees(page, '提醒成功')
  expect(urges.all.map(urge => urge.idCard)).toEqual([second!.idCard])
})
