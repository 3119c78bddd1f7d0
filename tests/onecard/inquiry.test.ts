/*
 * Drives the subsidy inquiry in a browser, from totals by department through items, sub-items and
 * batches down to a single payment. Expected figures are computed from the same payments that the
 * fake platform serves, so a change in the sample data moves both sides together. Some tests
 * replace a reply or hold one back to reach states that the sample data does not give: an empty
 * list, a batch without summary, a late answer. These replacements have to be in place before the
 * step that sends the request.
 */
import { allPayments, sum } from '@platform/yktapp/payments'
import { yktAppService } from '@proto/yktapp/service'
import { choose, comeBackLater, expect, it, platform, press, sees, signIn, text, top } from '../app'
import { figure, holdNext, ykt } from './parts'

const inquiry = `${ykt}/index/SubsidyInquiry`
type Payments = ReturnType<typeof allPayments>
/**
 * Converts yuan to units of ten thousand with four decimals, so that no whole yuan is lost: 123456
 * becomes "12.3456".
 */
const wan = (rows: Payments, amount: 'due' | 'paid') => (sum(rows, amount) / 10_000).toFixed(4)
/**
 * Paid comes before due, the same order as in the label 已发/应发金额 on the page.
 */
const both = (rows: Payments) => `${wan(rows, 'paid')}/${wan(rows, 'due')}`
const ofOrgan = (name: string) => allPayments().filter(({ item }) => item.organName === name)

it('lets a county leader go from the total down to one payment, and shows and logs no complete identity number', async ({ page }) => {
  const logged: string[] = []
  page.on('console', message => logged.push(message.text()))
  // Each of the three filters narrows the one before, so the batch lies inside the sub-item and
  // the sub-item inside the item, just as the user taps through them.
  const item = allPayments().filter(({ item }) => item.rebateParentName === '种粮农民补贴')
  const subItem = item.filter(({ subItem }) => subItem.rebateName === '玉米生产者补贴')
  const batch = subItem.filter(({ batch }) => batch.issuesStatus === '发放中')
  // The last payment is taken on purpose: its row may appear only after scrolling. The batch must
  // not be empty, or the destructuring fails.
  const { payee, due } = batch.at(-1)!

  await signIn(page, 'test1')
  await text(page, '一卡通补贴').click()
  await sees(page, 'Wenlo县', new RegExp(`应发放金额:\\s*${wan(allPayments(), 'due')}万元`), new RegExp(`已发放金额:\\s*${wan(allPayments(), 'paid')}万元`))
  await choose(page, '选择主管单位', '农业农村局')
  await sees(page, `${wan(ofOrgan('农业农村局'), 'due')}万元`)

  await press(page, '查看补贴清单')
  await sees(page, both(item))
  // This item belongs to another department, so it must be gone from the list once 农业农村局 is
  // chosen.
  expect(await text(page, '退耕还林补助').count()).toBe(0)
  await text(page, '展开').first().click()
  await sees(page, `已发/应发金额(万元)：${both(subItem)}`)
  // Two of the four sub-items are fully paid, one partly and one not at all.
  expect(await text(page, /^已发放$/).count()).toBe(2)
  await text(page, `已发/应发金额(万元)：${both(subItem)}`).click()
  await sees(page, '发放批次：2')
  await text(page, `${wan(batch, 'paid')}万元`).click()
  await sees(page, '补贴金额(元)')
  expect(await figure(page, '补贴金额')).toBe(`${wan(batch, 'due')}万元`)
  const rows = top(page).locator('tbody tr')
  // Rows are added while the user scrolls. The loop ends when all payments of the batch are there;
  // if loading stops early, it runs into the time limit of the test.
  while (await rows.count() < batch.length)
    await rows.last().scrollIntoViewIfNeeded()
  expect(await rows.count()).toBe(batch.length)

  await rows.last().click()
  // Of the identity number only the first six and last four characters may appear, and of the bank
  // card only its beginning and last four digits.
  await sees(page, `${payee.realName}的补贴`, `${due}.00元`, `${payee.idCard.slice(0, 6)}****${payee.idCard.slice(-4)}`, `6230***********${payee.bankCard.slice(-4)}`)
  // Collects the places where the complete number could leak: the address, the history state, the
  // text of the page and the console output since the start of the test.
  const left = [page.url(), await page.evaluate(() => JSON.stringify(history.state)), await top(page).textContent(), ...logged]
  expect(left.filter(words => words!.includes(payee.idCard))).toEqual([])

  // A reload loses the payment that was handed over from the list, so the page has to send the
  // user back there instead of showing empty fields.
  await page.reload()
  await sees(page, '个人补贴', '请返回补贴明细')
})

it('says that a year has no data, and ignores late totals of the previously chosen department', async ({ page }) => {
  await signIn(page, 'test1', `${inquiry}/Subsidy`)
  await press(page, '年份 2021年')
  await press(page, '2023')
  await sees(page, '当前年份暂无数据')
  // Returns to a year with payments; the totals expected at the end could not appear for 2023.
  await press(page, '2021')

  // Holds the totals of 林业局 while the user already goes back to all departments. When the held
  // reply arrives last, the total of all payments must still be on the page.
  const slow = await holdNext(page, 'getBonusQueryInfo')
  await choose(page, '选择主管单位', '林业局')
  await choose(page, '选择主管单位', '全部')
  await slow.arrive()
  await sees(page, '主管部门', `${wan(allPayments(), 'due')}万元`)
})

it('filters the list of subsidies by a search text, an item and a sub-item', async ({ page }) => {
  await signIn(page, 'test1', `${inquiry}/Subsidy`)
  await page.getByPlaceholder('输入搜索条件').fill('教育')
  await page.keyboard.press('Enter')
  await sees(page, '1 教育资助')
  await page.goBack()
  await press(page, '查看补贴清单')
  await sees(page, '“教育”的搜索结果')

  await press(page, '补贴子项 补贴子项')
  await sees(page, '请选择补贴项')
  await text(page, '展开').click()
  await sees(page, /^1\./)
  // Starts to wait before the app comes back, because a reply that arrives earlier would be
  // missed.
  const loaded = page.waitForResponse('**/getBonuInfoList')
  await comeBackLater(page)
  await (await loaded).finished()
  // The reload must not use the expanded item as a filter.
  expect(platform.lastRequest(yktAppService, 'getBonuInfoList')!.rebateParent).toBe('')

  await choose(page, '补贴项', '退耕还林补助')
  await choose(page, '补贴子项', '经济林补助')
  // Choosing a sub-item also expands its item, hence 收起 instead of 展开.
  await sees(page, '1 退耕还林补助', '收起', '1.经济林补助')
  // A sub-item belongs to one item, so a change of item must clear it: the field shows its bare
  // label again.
  await choose(page, '补贴项', '高龄津贴')
  await sees(page, '1 高龄津贴', '展开', /^补贴子项$/)

  // The empty reply is set only now, since the steps above need the real list.
  platform.answer(yktAppService, { getBonuInfoList: () => ({}) })
  await choose(page, '补贴子项', '老年人高龄津贴')
  await sees(page, '暂无数据')
})

it('shows by which item and sub-item the list is filtered, and lets the user remove each filter', async ({ page }) => {
  await signIn(page, 'test1', `${inquiry}/LookSubsidies`)
  const allItems = ['种粮农民补贴', '水库移民补助']
  await sees(page, ...allItems)
  await text(page, '展开').nth(3).click()
  await choose(page, '补贴子项', '经济林补助')
  // The numbered text is the entry in the list. The anchored patterns match only a text that
  // consists of the name alone, which is how the active filters are shown.
  await sees(page, '1 退耕还林补助', /^退耕还林补助$/, /^经济林补助$/)
  await choose(page, '补贴项', '全部')
  await choose(page, '补贴子项', '全部')
  await sees(page, ...allItems)
})

it('renders a batch of 250 subsidy payments as the user scrolls, and opens no details for a person without an identity number', async ({ page }) => {
  // The people have names but no identity numbers, so the same reply serves both the scrolling and
  // the refusal to open details.
  const bonusQueryInfoResList = Array.from({ length: 250 }, (_, index) => ({ realName: `村民${index + 1}` }))
  platform.answer(yktAppService, { getBonusQueryList: () => ({ bonusQueryInfoResList }) })
  await signIn(page, 'test4', `${inquiry}/SubsidyDetails?bonusId=1`)
  const rows = top(page).locator('tbody tr')
  await rows.last().waitFor()
  // Fewer rows than payments at first proves that the page does not render the whole batch at
  // once.
  expect(await rows.count()).toBeLessThan(250)
  while (await rows.count() < 250)
    await rows.last().scrollIntoViewIfNeeded()
  await press(page, '村民250')
  // 补贴明细 must still be visible next to the message: the user stays on the list.
  await sees(page, '没有登记身份证号', '补贴明细')
})

it('shows a batch of payments that has no summary, and the details of a person who gets no other subsidies', async ({ page }) => {
  // Both replies leave out every other field, so the pages must cope with a missing summary and a
  // missing list of other subsidies.
  platform.answer(yktAppService, {
    getBonusQueryList: () => ({ bonusQueryInfoResList: [{ realName: '王五', idCard: '1' }] }),
    getBonusDetailInfo: () => ({ bonusDetailInfoRes: { realName: '王五' } }),
  })
  await signIn(page, 'test4', `${inquiry}/SubsidyDetails?bonusId=1`)
  await text(page, '王五').click()
  await sees(page, '王五的补贴', '享受的其他补贴')
})
