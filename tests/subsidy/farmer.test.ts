/*
 * Drives the subsidy pages in a browser as a farmer, an unverified user or an auditor, and checks
 * both the text on the page and the last request that reached the platform. A test signs in on a
 * route and then acts through the visible labels. Replies that must fail, wait or be empty are
 * arranged before the action that triggers them, so the order of these steps matters. The rows of
 * `writes` feed two tests about records that change or vanish between reading and writing. The
 * longest test passes one record back and forth between two phones.
 */
import type { SubsidyRecord } from '@platform/nbapp/records'
import type { Page } from 'playwright-core'
import { allRecords } from '@platform/nbapp/records'
import { nbAppService } from '@proto/nbapp/service'
import { enlargeType } from '../../scripts/browser'
import { choose, elapse, expect, field, fill, hold, it, platform, press, sees, signIn, text, top } from '../app'
import { readToEnd } from '../boards'
import { auditor, farmer, nb, ownRecord, unverified } from './parts'
import { pickArea } from './pick-area'

/**
 * Returns a path without the `${nb}/pages/` prefix, which callers must add. It takes `appDetail`,
 * while the other routes to a record take `detailId`.
 */
const correctionOf = ({ appDetail }: SubsidyRecord) => `cockpit/subsidtEdit/subsidtEdit?detail=${appDetail}`

it('closes the reminder to verify the identity when another page opens', async ({ page }) => {
  await signIn(page, unverified, `${nb}/views/user`)
  await sees(page, '未验证')
  await press(page, '首页', 'tab')
  await sees(page, '立即验证')
  // Changing just the part after # does not reload the document, so the reminder has to be closed
  // by the app itself.
  await page.goto(`/#${nb}/views/subsidies`)
  await page.getByText('立即验证').waitFor({ state: 'hidden' })
})

it('verifies a farmer by their bank card, and then lets them bind a card', async ({ page }) => {
  const { realName, idCard, bankCard } = ownRecord(unverified)
  // Load the user's role on the user page first. The home page asks the user to verify their identity only if the role is known 1.5 s after
  // the page is shown.
  await signIn(page, unverified, `${nb}/views/user`)
  await sees(page, '未验证')
  await press(page, '首页', 'tab')
  await press(page, '下次验证')
  await press(page, '我的', 'tab')
  await sees(page, '未验证')
  await text(page, '一卡通绑定').click()
  await sees(page, '请先进行认证')

  await text(page, '身份验证').click()
  await fill(page, { 姓名: realName, 身份证: idCard })
  await press(page, '行政区域 请选择')
  // Confirms before an area has been chosen, to get the message that a county or lower level is
  // required. The search is limited to the picker because the form has a 确认 button too.
  await page.locator('.area-levels').getByRole('button', { name: '确认' }).click()
  await sees(page, '请选择县级及以下区域')
  await press(page, '取消')
  await pickArea(page, '行政区域', 'Mirran市', 'Wenlo县')
  // The placeholder reveals the last four digits of the registered card. The number typed here is
  // a different one, so the first attempt must be refused.
  await page.getByPlaceholder(`请输入尾号为${bankCard.slice(-4)}的完整卡号`).fill('6230000000000000001')
  await press(page, '确认')
  await sees(page, '银行卡号与登记的卡号不一致')
  // A refusal must leave the typed number in place for the user to correct, and the request must
  // not have carried the registered number instead of the typed one.
  expect(await field(page, '卡号').inputValue()).toBe('6230000000000000001')
  expect(platform.lastRequest(nbAppService, 'addPersonMessage')!.confirmBankCard).not.toBe(bankCard)
  await fill(page, { 卡号: bankCard })
  await press(page, '确认')
  await sees(page, '已验证')

  await text(page, '一卡通绑定').click()
  await choose(page, '银行名称', '农信社')
  // The first six digits, 113000, break the rule for card numbers. The later number starts with
  // 622202 and is accepted.
  await fill(page, { 卡号: '1130000000000001', 开户行: '青禾信用社' })
  await press(page, '确认绑卡')
  await sees(page, '银行卡号开头6位不符合规范')
  await fill(page, { 卡号: '6222021234567890' })
  // Holds this read so that 已绑定 can be clicked before the reply arrives. The card must still
  // appear after the release, with its first six and last three digits readable.
  const release = await hold(page, 'isPersonMessage')
  await press(page, '确认绑卡')
  await text(page, '已绑定').click()
  release()
  await sees(page, '622202**********890')
})

it('looks up the bank card again before the verification if the first lookup has failed', async ({ page, allowedErrors }) => {
  allowedErrors.push(/UNAVAILABLE|连接/)
  const { realName, idCard, bankCard, bankType } = ownRecord(unverified)
  await signIn(page, unverified, `${nb}/pages/user/Authentication`)
  await fill(page, { 姓名: realName, 身份证: idCard, 卡号: bankCard })
  // Status 14 is UNAVAILABLE in gRPC. The failure must be set before the area is picked, because
  // that choice starts the lookup.
  platform.trouble('getPersonMessage', 14)
  // Starts listening before the lookup begins, as a quick reply could otherwise be missed. Waiting
  // for it below ensures that the lookup has failed before 确认 is pressed.
  const lost = page.waitForResponse('**/getPersonMessage')
  await pickArea(page, '行政区域', 'Mirran市', 'Wenlo县')
  await lost
  await press(page, '确认')
  await sees(page, '身份验证成功')
  // The user typed no bank type, so its presence in the request shows that a second lookup
  // succeeded.
  expect(platform.lastRequest(nbAppService, 'addPersonMessage')).toMatchObject({ bankType, confirmBankCard: expect.stringContaining(bankCard.slice(-4)) })
})

it('lets a verified farmer bind a card although the name of the area has failed to load', async ({ page, allowedErrors }) => {
  allowedErrors.push(/UNAVAILABLE|连接/)
  // With Infinity the failure does not wear off, so the binding page has to open without the name
  // of the area.
  platform.trouble('getAreaName', 14, Infinity)
  await signIn(page, farmer, `${nb}/views/user`)
  await sees(page, '加载失败，点击重试', '已验证')
  await text(page, '一卡通绑定').click()
  await sees(page, '一卡通卡绑定')
})

it('renders 3000 results only as the user scrolls to them', async ({ page }) => {
  // Names count from 1: index 0 gives 农户1号 and index 2999 gives 农户3000号.
  platform.answer(nbAppService, { nbBonusSearch: () => ({ resultsList: Array.from({ length: 3000 }, (_, at) => ({ realName: `农户${at + 1}号` })) }) })
  await signIn(page, farmer, `${nb}/pages/index/allowance/allowance`)
  await page.getByPlaceholder('姓名/身份证').fill('农户')
  await page.keyboard.press('Enter')
  await sees(page, '农户1号')
  expect(await top(page).locator('.card').count()).toBeLessThan(100)
  // Scrolls in steps of 20 because a card can be scrolled to only once it has been rendered.
  // Reaching number 60 must bring in number 61.
  for (const at of [20, 40, 60])
    await text(page, `农户${at}号`).scrollIntoViewIfNeeded()
  await sees(page, '农户61号')
})

// A row holds the method that reads the record, the route of its page and the label of the button
// that must be missing.
it.for([
  ['getPeopleDetail', 'cockpit/farmerDetails?farmerid=D1&state=0', '上报'],
  ['updateBonus', 'cockpit/subsidtEdit/subsidtEdit?detail=A1', '保存'],
  ['scheduleMessage', 'index/toDolist/module/subsidyDetail?detailId=D1&current=0', '通过'],
] as const)('shows no button to save, submit or approve a record if %s returns an empty one', async ([method, route, write], { page }) => {
  platform.answer(nbAppService, { [method]: () => ({}) })
  await signIn(page, auditor, `${nb}/pages/${route}`)
  // This wait must come before the count. `count()` does not wait, so it would also give 0 while
  // the page is still loading.
  await sees(page, '该信息不存在或已删除')
  expect(await page.getByRole('button', { name: write, exact: true }).count()).toBe(0)
})

/**
 * Expects the list with the record still in 信息收集中 and leaves it in 审核中. The long test calls it
 * twice, the second time after a rejection and a reload.
 */
async function report(page: Page) {
  await sees(page, '信息收集中')
  await press(page, '耕地地力补贴')
  await press(page, '上报')
  await press(page, '立即查看')
  await sees(page, '修改信息提交成功，正在等待审核', '个人银行信息')
  await press(page, '返回')
  await sees(page, '审核中')
}

/** What users do with a subsidy record: its state, the user, the page, the buttons, and the methods that read and write. */
const writes = [
  ['approve', '1', auditor, ({ detailId }: SubsidyRecord) => `index/toDolist/module/subsidyDetail?current=0&detailId=${detailId}`, ['通过', '确定'], 'scheduleMessage', 'verifyBonus'],
  ['submit', '0', farmer, ({ detailId }: SubsidyRecord) => `cockpit/farmerDetails?farmerid=${detailId}&state=0`, ['上报'], 'getPeopleDetail', 'reportBonus'],
  ['overwrite', '0', farmer, correctionOf, ['保存'], 'updateBonus', 'saveBonus'],
] as const
/**
 * State 0 belongs to rows where the farmer is signed in, so it must be the farmer's own record.
 * For another state the first match will do, and the test data must contain one.
 */
const recordIn = (state: string) => state === '0' ? ownRecord(farmer) : allRecords().find(record => record.state === state)!

it.for(writes)('does not %s figures that somebody else has corrected since the user saw them', async ([, state, who, route, buttons], { page, phoneOf }) => {
  const record = recordIn(state)
  await signIn(page, who, `${nb}/pages/${route(record)}`)
  // The old figures must be on this page before the other phone saves 0.7. Otherwise the page
  // could load the corrected figures and there would be no conflict.
  await sees(page, '其他不补贴面积')
  const other = await phoneOf(auditor, `${nb}/pages/${correctionOf(record)}`)
  await fill(other, { '其他不补贴面积（亩）': '0.7' })
  await press(other, '保存')
  await sees(other, '保存成功')
  for (const button of buttons)
    await press(page, button)
  await sees(page, '内容有更新，请核对后再操作')
})

it.for(writes)('does not %s a record that can no longer be loaded', async ([, state, who, route, buttons, read, write], { page, allowedErrors }) => {
  allowedErrors.push(/NOT_FOUND/)
  await signIn(page, who, `${nb}/pages/${route(recordIn(state))}`)
  await sees(page, '其他不补贴面积')
  // Status 5 is NOT_FOUND in gRPC. It is set after the first load, so that the page opens normally
  // and the read before the write is what fails.
  platform.trouble(read, 5, Infinity)
  for (const button of buttons)
    await press(page, button)
  await sees(page, '该信息不存在或已删除')
  // Gives a late second message or a stray write half a second to show up, since the two checks
  // below look for something absent and do not wait.
  await elapse(page, 500)
  expect(await text(page, /失败，请重试/).count()).toBe(0)
  expect(platform.lastRequest(nbAppService, write)).toBeUndefined()
})

it('does not offer to submit a record again while the list is still reloading', async ({ page }) => {
  await signIn(page, farmer, `${nb}/pages/mySubsidy/mySubsidy`)
  await press(page, '耕地地力补贴')
  await press(page, '上报')
  // The promise constructor runs its callback at once, so `release` is set before it is used. The
  // `!` tells the compiler so.
  let release!: () => void
  const released = new Promise<void>(resolve => release = resolve)
  // Added after the submission so that the first load of the list is not held up, and before the
  // return to the list, whose reload must wait.
  await page.route('**/myBonusDetail', route => released.then(() => route.continue()))
  await press(page, '立即查看')
  await press(page, '返回')
  await sees(page, '我的补贴', '加载中')
  expect(await text(page, '信息核实').count()).toBe(0)
  release()
  await sees(page, '审核中')
})

// The pattern allows extra zeros: 12.6, 12.60 and 12.6000 match, but 12.65 does not.
it.for([
  ['the year', 'mySubsidy/mySubsidy', '2020年'],
  ['the size of the land', correctionOf(ownRecord(farmer)), /^12\.60*$/],
] as const)('keeps %s in one line with large type', async ([, route, figure], { page }) => {
  await enlargeType(page, 200)
  await signIn(page, farmer, `${nb}/pages/${route}`)
  // A range over the text gives a rectangle per line, so wrapped text gives more than one. The box
  // of a block element would count as one even if its text wrapped.
  const lines = await text(page, figure).evaluate((element) => {
    const range = document.createRange()
    range.selectNodeContents(element)
    return range.getClientRects().length
  })
  expect(lines).toBe(1)
})

it('sends the default reason for a change if the user has not chosen one', async ({ page }) => {
  await signIn(page, farmer, `${nb}/pages/cockpit/subsidtEdit/subsidtEdit?detail=${ownRecord(farmer).appDetail}`)
  await text(page, '确权面积（亩）').click()
  // The accessible name joins the label and the current value, so this waits for the default 其他
  // without opening the list.
  await page.getByRole('button', { name: /^修改原因\s*其他/ }).waitFor()
  await press(page, '确定')
  await press(page, '保存')
  await sees(page, '保存成功')
  expect(platform.lastRequest(nbAppService, 'saveBonus')).toMatchObject({ subsidyRemark: '其他' })
})

it('sends a farmer\'s correction to the auditor, who rejects it and approves it the second time', async ({ page, phoneOf }) => {
  const { realName } = ownRecord(farmer)
  await signIn(page, farmer, `${nb}/views/index`)
  await press(page, '我的补贴', 'tab')
  await text(page, '信息核实').click()
  await press(page, '修改')
  await sees(page, '修改补贴信息')
  await text(page, '确权面积（亩）').click()
  // 10001 is refused here and 10000 is accepted below, so the upper limit itself is allowed. A
  // refused value must stay in the field.
  for (const wrong of ['abc', '10001', '-1']) {
    await fill(page, { 面积: wrong })
    await press(page, '确定')
    await sees(page, '请输入合理信息')
    expect(await field(page, '面积').inputValue()).toBe(wrong)
  }
  await fill(page, { 面积: '10000' })
  await choose(page, '修改原因', '面积登记有误')
  await press(page, '确定')
  // The next dialog also has a field named 面积. Waiting until this one is gone keeps the next value
  // from landing in the wrong dialog.
  await field(page, '面积').waitFor({ state: 'detached' })
  await text(page, '流转流入耕地（亩）').click()
  await fill(page, { 面积: '2', 对方姓名: '王五' })
  // A city is precise enough here, unlike in the verification form. It is sent as the short code
  // 9902.
  await pickArea(page, '流入行政区划', 'Selva市')
  await press(page, '确定')
  await press(page, '保存')
  await sees(page, '10000.0000', '附件信息')
  expect(platform.lastRequest(nbAppService, 'saveBonus')).toMatchObject({ subsidyRemark: '面积登记有误', intoName: '王五', intoAreaCode: '9902' })
  await press(page, '返回')

  // Counted before the farmer reports. The report adds one open record and the decision removes
  // it, so the open count must equal this number after both decisions.
  const waiting = allRecords().filter(({ state, area }) => state === '1' && area.startsWith('990121')).length
  const desk = await phoneOf(auditor, `${nb}/views/index`)
  const counts = (open: number, done: number) => expect.poll(() => top(desk).locator('.van-tab').allTextContents()).toEqual([`待办${open}`, `已办${done}`])
  // Starts on a page that shows 待办事项 and ends on the list with the two tabs. That is why 返回 is
  // pressed before the second call.
  async function decide(button: string, done: string) {
    await press(desk, '待办事项')
    await text(desk, `柳湾村${realName}`).first().click()
    await sees(desk, '10000.0000')
    await press(desk, button)
    await press(desk, '确定')
    await sees(desk, done)
  }

  await report(page)
  await decide('驳回', '已驳回')
  await counts(waiting, 5)
  await press(desk, '返回')

  await page.reload()
  await report(page)
  await decide('通过', '已通过')
  // The number done is still 5, because the same record is decided again and must not count twice.
  await counts(waiting, 5)
  await desk.getByRole('tab', { name: /^已办/ }).click()
  await text(desk, `柳湾村${realName}`).first().click()
  await sees(desk, '个人银行信息')
  // The pattern covers the whole text, so the state 已通过 is not mistaken for a 通过 button.
  expect(await text(desk, /^\s*(通过|校验|修改)\s*$/).count()).toBe(0)
  await page.reload()
  await sees(page, '已发放')
})

it('changes the phone number after the user has confirmed the old and the new number by SMS code, and shows an error if a code could not be sent', async ({ page }) => {
  await signIn(page, farmer, `${nb}/pages/user/modifyPhone`)
  // Runs once for the old number and once for the new one. The first request for a code is refused
  // and the second works, which starts the countdown.
  async function prove(phone: string) {
    await fill(page, { 请输入手机号: phone })
    platform.trouble('sendSmsNoUser', 'refuse')
    await press(page, '获取验证码')
    await sees(page, '验证码发送失败')
    await press(page, '获取验证码')
    await text(page, /秒重新获取/).click()
    await sees(page, '倒计时结束后再发送')
    await fill(page, { 请输入验证码: '1' })
    await press(page, '确认')
    await sees(page, '验证码错误或已过期')
    expect(await field(page, '请输入手机号').inputValue()).toBe(phone)
    // Takes the newest message, as the inbox may still hold the code for the previous number.
    await fill(page, { 请输入验证码: platform.inbox.at(-1)!.code })
    await press(page, '确认')
  }
  await prove(ownRecord(farmer).mobilePhone)
  await sees(page, '下次登录使用新的手机号登录')
  await prove('13511112222')
  await sees(page, '手机号修改成功')
  await page.waitForURL('**/pages/user/user')
  // The villager register still has the old number. The app must keep showing the new one, even after a restart.
  await page.goto('/#/pages/user/userDetail')
  await sees(page, '13511112222')
  await page.reload()
  await sees(page, '13511112222')
})

it('filters a public list of subsidies by village and name, and allows no complaints after the publication has ended', async ({ page }) => {
  const { realName } = ownRecord(farmer)
  await signIn(page, auditor, `${nb}/pages/index/publicity/publicitySubsidy`)
  await readToEnd(page)
  await pickArea(page, '区域', '青禾镇')
  // Polls because the request follows the choice with a delay, and until then the last request is
  // an older one.
  await expect.poll(() => platform.lastRequest(nbAppService, 'findBonusPublic')).toMatchObject({ area: '990121100' })
  await press(page, '2020青禾镇耕地地力补贴')
  await choose(page, '选择村', '东坡村')
  await top(page).getByRole('heading', { name: /东坡村/ }).first().waitFor()
  await choose(page, '选择村', '全部')
  await page.getByPlaceholder('输入姓名').fill(realName)
  await page.keyboard.press('Enter')
  await expect.poll(() => platform.lastRequest(nbAppService, 'findPersonPublic')).toMatchObject({ area: '990121100', realName, curPage: 1 })
  // Choosing a village also searches for the name in the search box, even if the user has not pressed Enter.
  for (const typed of ['', '王']) {
    // The village changes in both rounds, from 全部 to 东坡村 and back, so each choice triggers a
    // search. The empty name must clear the earlier one.
    await page.getByPlaceholder('输入姓名').fill(typed)
    await choose(page, '选择村', typed ? '全部' : '东坡村')
    await expect.poll(() => platform.lastRequest(nbAppService, 'findPersonPublic')?.realName).toBe(typed)
  }
  // Shows that complaints can be opened while the list is public, which gives the count of 0 at
  // the end its meaning.
  await text(page, '投诉举报').first().click()
  await press(page, '取消')
  await press(page, '返回')
  await press(page, '已结束', 'tab')
  await press(page, '2020青禾镇东坡村耕地地力补贴')
  await sees(page, '补贴面积(亩)')
  expect(await text(page, '投诉举报').count()).toBe(0)
})
