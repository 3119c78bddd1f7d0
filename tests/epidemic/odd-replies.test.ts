/*
 * Checks how pages cope with replies that are empty, incomplete, contradictory or failed. Most
 * tests replace the answers of single service methods through `platform.answer`, or make a method
 * fail with `platform.trouble`, then sign in on a route and read what the page shows. The
 * replacement has to be in place before the page sends the request concerned, so it usually comes
 * before `signIn`. Errors that a test provokes on purpose are added to `allowedErrors` first.
 * Checks that something is absent come after a wait for something that is present, because an
 * unloaded page would pass them too.
 */
import { registeredIn } from '@platform/plague/presence'
import { absentMember, clockedMember, home, villager } from '@platform/plague/seed-people'
import { plagueService } from '@proto/plague/service'
import { zaraService } from '@proto/zara/service'
import { expect, field, fill, it, platform, press, sees, signIn, text, top } from '../app'
import { centre, fillPerson, fillTrip, reported, rows, shows } from './steps'

it('shows an error if the reply to a sent form is empty', async ({ page }) => {
  // The reply has neither a code nor a message, so the page must not take the mere arrival of a
  // reply for success.
  platform.answer(plagueService, { saveYqSuperviseReport: () => ({}) })
  await signIn(page, 'test4', `${reported}/supervisionReport`)
  await fill(page, { 描述问题: '有人聚餐' })
  await press(page, '上报')
  await sees(page, '操作失败')
  expect(await text(page, '上报成功').count()).toBe(0)
})

// An error code brings up the message of the service itself, while the code "SUCCEED" counts as
// success just as a numeric success code does.
it.for([
  [{ code: '500', message: '系统繁忙' }, '系统繁忙'],
  [{ code: 'SUCCEED' }, '上报成功'],
] as const)('after the reply %j to a report of leaving the village, shows "%s"', async ([reply, words], { page }) => {
  platform.answer(plagueService, { addReportMessage: () => reply })
  await signIn(page, 'test4', `${reported}/awayReport`)
  await press(page, clockedMember.realName, 'checkbox')
  await press(page, '上报')
  await sees(page, words)
})

it('keeps the entered trips when the service fails to store the report of a return to the village', async ({ page, allowedErrors }) => {
  allowedErrors.push(/INTERNAL/)
  await signIn(page, 'test4', `${reported}/returnReport`)
  await press(page, absentMember.realName, 'checkbox')
  await fillTrip(page, 0, '放假', [[['Harlu省'], '无', '无']])
  // The failure is set up only now, so that the page and its list of people load normally. Code 13
  // is the INTERNAL error allowed above.
  platform.trouble('addReportMessage', 13)
  await press(page, '上报')
  await sees(page, '上报失败，请重试')
  expect(await field(page, '回村事由').inputValue()).toBe('放假')
})

it('shows a woman whom the register codes as "0" as 女', async ({ page }) => {
  platform.answer(zaraService, { findCountryFarmerPage: () => ({ resultsList: [{ realName: '王小兰', gender: '0' }], recordCount: 1 }) })
  await signIn(page, 'test3', `${centre}/archivesPeople`)
  await sees(page, '王小兰(女)')
})

it('shows the type of each person (常住人口) even if the list of types could not be loaded', async ({ page, allowedErrors }) => {
  allowedErrors.push(/UNAVAILABLE|暂时无法连接/)
  // Code 14 stands for UNAVAILABLE. Only the list of types fails; the people themselves still
  // load, so the page has to name the type without that list.
  platform.trouble('findEnumsList', 14)
  await signIn(page, 'test3', `${centre}/clockList`)
  await rows(page).first().getByText('常住人口').waitFor()
})

it.for(['无', ''])('lets a user whose household number is "%s" clock in only for themselves, even if the service returns all people with this "number"', async (familyNo, { page }) => {
  // The user is second of the three. A page that simply kept the first row would show
  // `absentMember` and fail the test.
  const resultsList = [absentMember, villager, clockedMember].map(({ farmerId, realName }) => ({ id: farmerId!.value, realName, isInvillage: '1' }))
  // "无" and an empty string mean that there is no household number, so people who share such a
  // value are not one family. The page must drop the other two rows by itself.
  platform.answer(zaraService, { findCountryFarmerList: () => ({ resultsList: [{ ...villager, familyNo }] }) })
  platform.answer(plagueService, { findYqClockFamilyList: () => ({ code: '200', resultsList }) })
  await signIn(page, 'test4', '/pages/epidemic/healthPunch/punchPerson')
  await sees(page, villager.realName)
  expect(await rows(page).count()).toBe(1)
})

it.for([
  [`${reported}/returnDetail?id=x`, '目的地'],
  [`${reported}/awayDetail?id=x`, '离村事由'],
  [`${centre}/keyPeople/peopleDetail?id=x`, '监测原因'],
  [`${centre}/specialMenu/punchDetail?id=x`, '9.详细地址'],
  [`${centre}/keyPeople/keyPeople`, '(未知)'],
  [`${centre}/clockList`, '(未知)'],
  [`${centre}/visitList`, '未知'],
  [`${centre}/townCenter`, '暂无数据'],
  ['/pages/epidemic/vaccination/vaccinationReport?id=x&type=&notice=1', '备注'],
])('shows neither undefined nor NaN on %s if a record has no fields', async ([route, words], { page }) => {
  // One field is enough to make the record count as existing. A wholly empty reply would lead to
  // the message that the record is missing, which a later test covers.
  const bare = () => ({ createUserId: 'x' })
  const oneEmptyRow = () => ({ resultsList: [{}], recordCount: 1 })
  platform.answer(plagueService, {
    findYqReportLogById: bare,
    findYqPersonById: bare,
    findYqClockById: bare,
    findYqInoculationById: bare,
    findTownDto: () => ({}),
    findYqPersonPage: oneEmptyRow,
    findYqNoClockpage: oneEmptyRow,
    findYqVisitPage: oneEmptyRow,
  })
  await signIn(page, 'test3', route)
  // Wait for a word that belongs to the loaded page. Otherwise the negative check below could pass
  // on a page that is still blank.
  await sees(page, words!)
  // 1970 is in the pattern because a missing time that is read as zero turns into a date in that
  // year.
  expect(await top(page).textContent()).not.toMatch(/undefined|NaN|1970/)
})

it.for([
  [`${reported}/returnDetail?id=x&type=1`, 'findYqReportLogById'],
  [`${reported}/supervisionDetail?id=x`, 'findYqSuperviseReportById'],
  [`${reported}/addReturnPerson?type=return&id=x`, 'findYqPersonById'],
  [`${centre}/specialMenu/addPerson?id=x`, 'findYqPersonById'],
  [`${centre}/specialMenu/punchDetail?id=x`, 'findYqClockById'],
  ['/pages/epidemic/vaccination/vaccinationReport?id=x&type=1&notice=1', 'findYqInoculationDetailById'],
])('says on %s that the record is missing if the reply is empty, and shows no buttons', async ([route, method], { page }) => {
  // The key is computed from the table, so in each case just the method that loads this page's
  // record gives an empty reply.
  platform.answer(plagueService, { [method!]: () => ({}) })
  await signIn(page, 'test3', route)
  await sees(page, '该信息不存在或已删除')
  expect(await top(page).getByRole('button', { name: /删除|保存|添加/ }).count()).toBe(0)
})

it.for([
  ['/pages/epidemic/healthPunch/punchPerson', 'findYqClockFamilyList'],
  [`${reported}/reportPersonList?type=away`, 'findYqPersonReportRelList'],
])('says on %s that the list failed to load, not that it is empty, if the reply has an error code', async ([route, method], { page, allowedErrors }) => {
  allowedErrors.push(/系统繁忙/)
  // The call itself succeeds and only the code in the reply tells of the failure. A page that
  // looked at the missing `resultsList` alone would take it for an empty list.
  platform.answer(plagueService, { [method!]: () => ({ code: '500', message: '系统繁忙' }) })
  await signIn(page, 'test4', route)
  await sees(page, '重试')
  expect(await text(page, '暂无数据').count()).toBe(0)
})

it('selects everybody without a number if the service does not tell how many there are', async ({ page }) => {
  // The reply has 20 rows but no `recordCount`. Each row has both `farmerId` and `clockId`,
  // because the same reply serves two methods, for the register and for the clock-in list.
  const uncounted = { resultsList: registeredIn(home).slice(0, 20).map(({ farmerId, realName }) => ({ farmerId, clockId: farmerId!.value, realName })) }
  platform.answer(zaraService, { findCountryFarmerPage: () => uncounted })
  platform.answer(plagueService, { findYqNoClockpage: () => uncounted })
  await signIn(page, 'test3', `${centre}/currentPeople/addVillagePeople`)
  await press(page, '全选', 'checkbox')
  await sees(page, '已全选')
  // After "select all", a click on a row takes that person out of the selection.
  await rows(page).first().click()
  await sees(page, '已全选，1人除外')
  await press(page, '批量添加到常住人口')
  await press(page, '确定')
  // With `flag: 0`, `farmerIdList` holds the people who are left out, not those who are chosen:
  // one row was deselected, so the list has just that row's id.
  await expect.poll(() => platform.lastRequest(plagueService, 'addCountryFarmerLive')).toMatchObject({ flag: 0, farmerIdList: [uncounted.resultsList[0]!.farmerId] })

  await page.goto(`/#${centre}/clockList`)
  await rows(page).first().waitFor()
  // The pattern is anchored at both ends, so the title must stand alone, without a number or a
  // leftover such as "undefined" after it.
  await sees(page, /^今日未打卡人员$/)
})

it('hides the name of an anonymous reporter although the service sends it', async ({ page }) => {
  // `isDisplay` decides about the name: 0 must show 匿名, 1 may show the reporter. The list has one
  // of each, so hiding every name would fail as well.
  const report = (issueName: string, isDisplay: number) => ({ reportId: 'x', issueName, isDisplay, questionContent: '有人聚餐' })
  platform.answer(plagueService, {
    findYqSuperviseReportPage: () => ({ resultsList: [report('王小明', 0), report('李大山', 1)], recordCount: 2 }),
    findYqSuperviseReportById: () => report('王小明', 0),
  })
  await signIn(page, 'test3', `${centre}/supervisionList`)
  await sees(page, '匿名', '李大山')
  await rows(page).first().click()
  await shows(page, '详细信息')
  await sees(page, '匿名')
  // This reads the whole body rather than the top page, so the name must not remain in the list
  // underneath either.
  expect(await page.locator('body').textContent()).not.toContain('王小明')
})

it('sends the "x" at the end of an identity number as a capital letter', async ({ page }) => {
  // The code "502" is no failure here: the page tells the user that the village officials still
  // have to approve the person.
  platform.answer(plagueService, { addReportPerson: () => ({ code: '502' }) })
  await signIn(page, 'test4', `${reported}/addReturnPerson?type=return&id=`)
  await fillPerson(page, { realName: '王小明', idCard: '11010519491231002x', mobilePhone: '13700000099' })
  await press(page, '保存')
  await sees(page, '等待村干部审核！')
  expect(platform.lastRequest(plagueService, 'addReportPerson')!.idCard).toBe('11010519491231002X')
})
