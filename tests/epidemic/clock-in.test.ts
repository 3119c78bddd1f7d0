/*
 * Tests daily health reports from both sides: villagers report for themselves and others, and the
 * village head reviews the reports and sends reminders. The tests about reminders follow one
 * selection through filters, paging and reloads, then compare the outcome with `urges` or with the
 * last request. Expected people come from `notClockedIn`, which has to be read before the actions
 * that change it.
 */
import { notClockedIn, urges } from '@platform/plague/clock-ins'
import { absentMember, clockedMember, home, villager, waitingMember } from '@platform/plague/seed-people'
import { plagueService } from '@proto/plague/service'
import { expect, field, fill, it, platform, press, sees, signIn, text, top } from '../app'
import { backTo, centre, fillClockIn, filterBy, lost, rows, scrollTo, shows, start, tap } from './steps'

// The two accounts take turns on separate phones: each step on one depends on what the other has
// just done.
it('shows the village head a fever from a daily health report ("clock-in", 健康打卡), and lets them request another report', async ({ page, phoneOf }) => {
  await signIn(page, 'test4', start)
  await press(page, '健康打卡')
  await press(page, clockedMember.realName)
  await sees(page, '无需重复打卡')
  await press(page, absentMember.realName)
  // The anchors demand exactly this message, with no other text around it.
  await sees(page, /^非在村人员不需要打卡$/)

  // Reports for one person and ends when their row says "已打卡", so the next report starts from an
  // updated list.
  async function clockIn(name: string, temperature: string, verdict: string) {
    await press(page, name)
    await fillClockIn(page, temperature)
    await press(page, '上报')
    await sees(page, verdict)
    await press(page, '直接打卡')
    await press(page, '我知道了')
    await rows(page).filter({ hasText: name }).getByText('已打卡').waitFor()
  }
  await clockIn(villager.realName, '36.5', '您填报的信息没有异常')
  // 38.2 is judged abnormal and 36.5 is not; the rest of the form is filled by the same helper
  // both times.
  await clockIn(waitingMember.realName, '38.2', '体温异常')
  expect(platform.lastRequest(plagueService, 'addYqClock'))
    .toMatchObject({ clockResult: 2, bodyThermometer: { value: '38.2' }, province: '99', country: '990121100', areaCode: home, fullAddress: '柳湾村12号' })
  await press(page, '打卡记录')
  await sees(page, `替${waitingMember.realName}打卡`, '有1项异常信息')

  const head = await phoneOf('test3', start)
  await press(head, '我的村')
  await tap(head, '未打卡人数')
  // 57 people are open at the start, the number that selecting everybody gives in a later test.
  // The two reports above leave 55.
  await sees(head, '今日未打卡人员(55)')
  await tap(head, '今日已打卡人员')
  await sees(head, `${villager.realName}(`, `${villager.realName}帮打卡`, '打卡异常')
  await backTo(head, '我的村')
  await tap(head, '需要特别关注人员')
  await tap(head, '今日打卡异常人员')
  await tap(head, waitingMember.realName)
  await expect.poll(() => field(head, '1.您的今日体温 ℃').inputValue()).toBe('38.2')
  // The head can read the six answers "否" but not change them, hence disabled radios that are
  // still checked.
  expect(await top(head).locator('.van-radio--disabled[aria-checked=true]').filter({ hasText: /否\s*$/ }).count()).toBe(6)
  await backTo(head, '打卡异常人员')
  await press(head, waitingMember.realName, 'checkbox')
  await press(head, '批量重新打卡')
  await press(head, '确定')
  await sees(head, '提醒成功')
  // Once a new report is requested, the person must leave the list of abnormal ones.
  await text(head, waitingMember.realName).waitFor({ state: 'hidden' })

  await backTo(page, '选择人员')
  // The request has reset the person's state, so the villager can report for them again.
  await rows(page).filter({ hasText: waitingMember.realName }).getByText('未打卡').waitFor()
  await clockIn(waitingMember.realName, '36.8', '您填报的信息没有异常')
})

it('shows an error at each invalid field of a clock-in', async ({ page }) => {
  await signIn(page, 'test4', `/pages/epidemic/healthPunch/punchReport?id=${villager.farmerId!.value}`)
  await fill(page, { '1.您的今日体温 ℃': '37.2abc' })
  await press(page, '上报')
  await sees(page, '请填写正确的体温', '请选择当前所在村', '请填写详细地址')
  // The invalid text must stay in the field so that the user can correct it.
  expect(await field(page, '1.您的今日体温 ℃').inputValue()).toBe('37.2abc')
  // Three of the nine messages are checked by their words above; the count covers the remaining
  // fields.
  expect(await top(page).locator('.van-field__error-message').count()).toBe(9)
})

it('asks a user without a verified real name to verify it', async ({ page }) => {
  await signIn(page, '村民（未实名认证）', '/pages/epidemic/healthPunch/punchPerson')
  await sees(page, '请先进行实名认证！', '暂无数据')
})

/**
 * Lists the people reminded so far, in the order in which the reminders were stored.
 */
const reminded = () => urges.all.map(urge => urge.idCard)

it('reminds all people but the two deselected ones to clock in, even if the user has set a filter and removed it again', async ({ page }) => {
  await signIn(page, 'test3', `${centre}/clockList`)
  const late = notClockedIn(home)
  // One person near the top and one far down, whose row is loaded only after scrolling.
  const spared = [late[1]!, late[50]!]
  const box = (index: number) => top(page).locator('.ticked-person').nth(index).getByRole('checkbox')
  await press(page, '全选', 'checkbox')
  await sees(page, /^已选中57$/)
  await box(1).click()
  await scrollTo(page, 57)
  await box(50).click()
  // 57 selected less the two deselected.
  await sees(page, '已选中55人')

  const women = late.filter(person => person.gender === '2')
  await filterBy(page, '性别', '女')
  // The filter narrows the count of selected people too: a spared woman is in the list but not
  // among the selected.
  await sees(page, `今日未打卡人员(${women.length})`, `已选中${women.filter(person => !spared.includes(person)).length}`)
  // A filter button bears its current value, so "女" is now the name of the gender filter.
  await filterBy(page, '女', '不限')
  await filterBy(page, '年龄', '不限')
  // The age filter now reads "不限" as well, which shows that the choice has been applied.
  await text(page, '年龄').waitFor({ state: 'hidden' })
  await sees(page, '已选中55人')
  // Row 0 is still selected and row 1 is not, so removing the filter has not selected everybody
  // again.
  expect([await box(0).isChecked(), await box(1).isChecked()]).toEqual([true, false])

  await press(page, '批量督促打卡')
  await press(page, '确定')
  await sees(page, '提醒成功', '全选')
  // Equality covers order and duplicates: each remaining person is reminded once, in the order of
  // the list.
  expect(reminded()).toEqual(late.filter(person => !spared.includes(person)).map(person => person.idCard))
})

it('does not remind people whom the filter hides, and reminds only one person if the user taps "督促健康打卡" in their row', async ({ page }) => {
  await signIn(page, 'test3', `${centre}/clockList`)
  const late = notClockedIn(home)
  await rows(page).first().click()
  await sees(page, '已选中1人')
  // Filtering by the other gender hides the one selected person.
  await filterBy(page, '性别', late[0]!.gender === '1' ? '女' : '男')
  // "全选" in place of a count means that nobody is selected now.
  await sees(page, '全选')
  await press(page, '批量督促打卡')
  await sees(page, '请至少选择一条记录')

  await press(page, '全选', 'checkbox')
  await press(page, '批量督促打卡')
  await press(page, '取消')
  // Cancelling the confirmation clears the selection, so everybody has to be selected again below.
  await sees(page, '全选')

  await press(page, '全选', 'checkbox')
  // The filter shows only the other gender, so its first person is the one in the first row.
  const shown = late.find(person => person.gender !== late[0]!.gender)!
  await rows(page).first().getByRole('button', { name: '督促健康打卡' }).click()
  await sees(page, `${shown.realName} 确定要督促打卡么？`)
  await press(page, '确定')
  await sees(page, '提醒成功')
  // Everybody shown was selected, yet the button in the row must remind its own person only.
  expect(reminded()).toEqual([shown.idCard])
})

it('still reminds a selected person far down the list after the user has changed the filter and changed it back', async ({ page }) => {
  await signIn(page, 'test3', `${centre}/clockList`)
  const person = notClockedIn(home)[30]!
  // Index 30 is the 31st row, which must be loaded before it can be clicked.
  await scrollTo(page, 31)
  await rows(page).nth(30).click()
  await sees(page, '已选中1人')
  const [own, other] = person.gender === '1' ? ['男', '女'] : ['女', '男']
  await filterBy(page, '性别', other)
  await sees(page, '全选')
  await filterBy(page, other, own)
  // The selection must be back although the row itself may not have been loaded again.
  await sees(page, '已选中1人')
  await press(page, '批量督促打卡')
  await press(page, '确定')
  await sees(page, '提醒成功')
  expect(reminded()).toEqual([person.idCard])
})

it('deselects a person who has meanwhile clocked in', async ({ page, allowedErrors }) => {
  allowedErrors.push(lost)
  const late = Array.from({ length: 25 }, (_, index) => ({ clockId: `c${index}`, realName: `村民${index}` }))
  // Slices the array at each request: page 1 gives indexes 0 to 19 and page 2 gives 20 to 24.
  // Removing a person from the array therefore changes the next reply.
  platform.answer(plagueService, { findYqNoClockpage: ({ curPage }) => ({ resultsList: late.slice(curPage * 20 - 20, curPage * 20), recordCount: late.length }) })
  await signIn(page, 'test3', `${centre}/clockList`)
  await press(page, '村民0', 'checkbox')
  await press(page, '村民1', 'checkbox')
  await sees(page, '已选中2人')
  // 村民0 is no longer among the open reports, so after the reload only 村民1 may stay selected.
  late.shift()
  platform.trouble('addYqClockUrgeList', 'lost')
  await press(page, '批量督促打卡')
  await press(page, '确定')
  await press(page, '我知道了')
  await sees(page, '已选中1人')
})

it('also selects the abnormal clock-ins that load after the user has pressed "全选"', async ({ page }) => {
  const clocks = Array.from({ length: 25 }, (_, index) => ({ clockId: `c${index}`, realName: `村民${index}` }))
  platform.answer(plagueService, {
    findYqClockPage: ({ curPage }) => ({ resultsList: clocks.slice(curPage * 20 - 20, curPage * 20), recordCount: 25 }),
    addYqClockRedoList: () => ({ code: '200' }),
  })
  await signIn(page, 'test3', `${centre}/specialMenu/clockOut`)
  await shows(page, '打卡异常人员')
  await tap(page, '全选')
  // Loads the remaining 5 of 25 rows after everything has been selected.
  await scrollTo(page, 25)
  await press(page, '村民3', 'checkbox')
  await press(page, '批量重新打卡')
  await press(page, '确定')
  await sees(page, '提醒成功')
  // 24 ids are expected, including c20 to c24 from the second page; only the deselected c3 is left
  // out.
  expect(platform.lastRequest(plagueService, 'addYqClockRedoList')!.clockIdList).toEqual(clocks.map(clock => clock.clockId).filter(id => id !== 'c3'))
})

it('shows large counts in full on the tabs of the clock-in statistics', async ({ page }) => {
  platform.answer(plagueService, { findYqNoClockpage: () => ({ recordCount: 123456 }) })
  await signIn(page, 'test3', '/pages/epidemic/organCenter/clockList')
  // Measures by how many px the text exceeds its box in width and height; a cut-off number would
  // give a large value.
  const hidden = await text(page, '今日未打卡人员(123456)').evaluate(name => [name.scrollWidth - name.clientWidth, name.scrollHeight - name.clientHeight])
  // Allow a few px: tall glyphs may overflow their line although the text is shown in full.
  expect(Math.max(...hidden)).toBeLessThan(8)
})
