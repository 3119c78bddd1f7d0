/*
 * Tests the pages with subsidy figures, from the province down to a single farmer, and the
 * searches beside them. Expected sums are computed from the platform's own records with
 * `tenThousands`, and `showsTotals` compares them with the total, the table and the chart. Other
 * tests replace a service's answers, to fix the units or the paging, or hold replies so that they
 * arrive late. Such answers and settings are in place before the page asks for the data.
 */
import type { Page } from 'playwright-core'
import { farmersIn, money, sum } from '@platform/nbapp/records'
import { nbAppService } from '@proto/nbapp/service'
import { choose, expect, hold, it, platform, press, sees, signIn, tapTwice, text, top } from '../app'
import { auditor, leader, nb } from './parts'
import { pickArea } from './pick-area'

const cockpit = `${nb}/pages/cockpit`
const atProvince = '?areaCode=99&areaName=Harlu省&yeardate=2020'
/**
 * The records hold amounts in hundredths of a yuan, so 100 × 10,000 = 1e6 of them make one 万元. A
 * sum of 123,456,789 gives 123.456789, which the pages show as 123.46.
 */
const tenThousands = (area: string, year = '2020') => sum(farmersIn({ area, year }), money) / 1e6
const cell = (page: Page, name: string) => top(page).getByRole('cell', { name, exact: true })
const chart = (page: Page, words: string | RegExp) => top(page).getByRole('img', { name: words })

/**
 * Checks that the page shows the total subsidies of `area` at the top and in the table, and the subsidies of one of its parts in the table
 * and the chart.
 */
async function showsTotals(page: Page, area: string, [partCode, partName]: [string, string], year = '2020') {
  const total = tenThousands(area, year).toFixed(2)
  await sees(page, `${total}万元`)
  await sees(page, '补贴金额(万元)')
  await top(page).getByRole('row', { name: `合计 ${total}` }).waitFor()
  await top(page).getByRole('row', { name: `${partName} ${tenThousands(partCode, year).toFixed(2)}` }).waitFor()
  // The chart shows whole numbers. `\D*` allows no other digits between the name and its number,
  // and `\b` stops a longer number from matching: for 12, the text 'Mirran市 123' does not fit.
  await chart(page, new RegExp(`${partName}\\D*${Math.round(tenThousands(partCode, year))}\\b`)).waitFor()
}

it('lets the user go from the province down to one farmer, and shows the same figures in the total, the chart and the table of each level', async ({ page }) => {
  await signIn(page, 'test1')
  // The tile is on the second page of the menu, where Playwright cannot click it, so dispatch the event.
  await page.locator('.tiles button', { hasText: '农补补贴' }).first().dispatchEvent('click')
  await sees(page, `${tenThousands('99').toFixed(2)}万元`, '资金发放率')
  expect(await top(page).getByRole('tablist').count()).toBe(0)

  await top(page).getByRole('button', { name: /^耕地地力补贴/ }).click()
  await press(page, '按市统计')
  await showsTotals(page, '99', ['9901', 'Mirran市'])
  await press(page, 'Mirran市')
  await showsTotals(page, '9901', ['990121', 'Wenlo县'])
  await press(page, 'Wenlo县')
  await showsTotals(page, '990121', ['990121100', '青禾镇'])
  // A county has no counties below it, so this grouping must not be offered here.
  expect(await text(page, '按县统计').count()).toBe(0)

  await press(page, '年份 2020年')
  // Passes through a year without data first, to show that the page recovers when 2021 is chosen.
  await press(page, '2023')
  await sees(page, '当前年份暂无数据')
  await press(page, '2021')
  await showsTotals(page, '990121', ['990121100', '青禾镇'], '2021')

  await press(page, '青禾镇')
  await press(page, '柳湾村')
  const farmers = farmersIn({ area: '990121100201', year: '2021' })
  // Scrolling to the tenth farmer makes the list load on, so that the thirteenth can be pressed.
  // The name may occur more than once on the page, hence `last`.
  await text(page, farmers[9]!.realName).last().scrollIntoViewIfNeeded()
  await press(page, farmers[12]!.realName)
  // The farmer's own amount appears in yuan, so it is divided by 100 and not by 1e6.
  await sees(page, '个人银行信息', (farmers[12]!.money / 100).toFixed(2))
  expect(await text(page, '上报').count()).toBe(0)
})

it('opens only the tapped area after a double tap, although the page becomes shorter while it reloads', async ({ page }) => {
  // The clock is replaced before the app loads, so that the app's timers run on it from the start.
  await page.clock.install()
  await signIn(page, leader, `${cockpit}/distribution/distribution${atProvince}`)
  async function seesFigures() {
    await sees(page, '资金发放率')
    await top(page).getByRole('img', { name: /^各银行发放资金/ }).waitFor()
  }
  await seesFigures()
  // Held after the first load has finished, so the holds affect the reload that the tap causes.
  const releases = [await hold(page, 'getBonusDetailStatic'), await hold(page, 'getBankStatic')]
  await tapTwice(page, top(page).getByRole('button', { name: 'Wenlo县', exact: true }), async () => {
    // Wait without advancing the phone's clock: however slow the machine is, the second tap comes soon after the first.
    await sees(page, '青禾镇')
    // The sums and the chart above the list come last, and move the list.
    releases.forEach(release => release())
    await seesFigures()
    return true
  })
  // If the second tap had counted, it would have opened one of the places listed under Wenlo县, and
  // the button would show that name.
  expect(await top(page).getByRole('button', { name: /^选择区域/ }).textContent()).toBe('Wenlo县')
})

it('ignores a late reply for the previously chosen area', async ({ page }) => {
  await signIn(page, leader, `${cockpit}/overView/overView${atProvince}`)
  await cell(page, 'Tarvin县').waitFor()
  // The executor of a promise runs at once, so `release` has its value before anything can call
  // it. The `!` tells the compiler so.
  let release!: () => void
  const released = new Promise<void>(resolve => release = resolve)
  const late: Promise<void>[] = []
  // Hold only the first three calls. Don't use the option `times: 3`: Playwright would remove the route after the third call, which might
  // let the held calls through.
  await page.route(/getAllCodeStatistics|getCodeStatistics/, route => late.length < 3 ? late.push(released.then(() => route.continue())) : route.fallback())
  await press(page, 'Tarvin县')
  // The pattern has no anchors and so also matches `getCodeStatisticsByArea`, which is awaited by
  // name below. All three calls must be held before the area changes again.
  await expect.poll(() => late.length).toBe(3)
  // While the calls are held, the total of the former area must not stand under the new one.
  expect(await text(page, /万元/).count()).toBe(0)

  await pickArea(page, '区域', 'Mirran市', 'Wenlo县')
  await showsTotals(page, '990121', ['990121100', '青禾镇'])
  // Starts listening before the release, because a reply could otherwise finish before anyone
  // waits for it.
  const answered = page.waitForEvent('requestfinished', request => request.url().endsWith('getCodeStatisticsByArea'))
  release()
  // Goes on after the held calls were let through and a late reply has arrived. Checking sooner
  // would pass without testing anything.
  await Promise.all([...late, answered])
  await press(page, '按面积')
  await chart(page, /确权面积/).waitFor()
  await sees(page, `${tenThousands('990121').toFixed(2)}万元`)
  expect(await cell(page, '高原镇').count()).toBe(0)
})

it('sorts the table and filters it by region, without changing the total above it', async ({ page }) => {
  await signIn(page, leader, `${cockpit}/overView/overView${atProvince}`)
  // One button changes its label with each press: 排序, 正序, 倒序. The pairs give the label to press
  // and the `sort` value that this press must send.
  for (const [label, sort] of [['排序', '1'], ['正序', '2'], ['倒序', '0']]) {
    await press(page, label!)
    await expect.poll(() => platform.lastRequest(nbAppService, 'getCodeStatistics')?.sort).toBe(sort)
  }
  await choose(page, '选择区域', 'Selva市')
  // The table's total follows the chosen city, 9902, while the figure at the top stays that of the
  // province, 99.
  await top(page).getByRole('row', { name: `合计 ${tenThousands('9902').toFixed(2)}` }).waitFor()
  await sees(page, `${tenThousands('99').toFixed(2)}万元`)
})

it('shows the payouts of a province in units of 10,000 yuan, and those of a county in yuan', async ({ page }) => {
  await signIn(page, leader, `${cockpit}/distribution/distribution${atProvince}`)
  await sees(page, '应发资金(万元)')
  await choose(page, '发放状态', '未发放')
  await expect.poll(() => platform.lastRequest(nbAppService, 'getBonusDetail')?.issState).toBe('2')
  await press(page, 'Wenlo县')
  await sees(page, '应发资金(元)')
  // No area is named, which leads back to the province, and the unit must change back with it.
  await pickArea(page, '区域')
  await sees(page, '应发资金(万元)')
})

it('counts the farmers of a village in households, and those of a county in units of 10,000 households', async ({ page }) => {
  // The service counts in units of 10,000 households. For the village, 0.0003 × 10,000 = 3 and
  // 0.0081 × 10,000 = 81, while the county's 0.2 and 1.5 are shown as they are.
  platform.answer(nbAppService, { getFarmerStatic: ({ area }) => area === '990121' ? { moneyPeopleA: '0.2', moneyPeopleE: '1.5' } : { moneyPeopleA: '0.0003', moneyPeopleE: '0.0081' } })
  await signIn(page, leader, `${cockpit}/farmersSubsidies/farmersSubsidies?areaCode=990121100201&areaName=柳湾村&yeardate=2020`)
  // The chart's name joins label and figure without a space: the label 0 and the figure 3 read as
  // 03.
  await chart(page, /^农户分布：03，.*800以上81$/).waitFor()
  await sees(page, '农户数(户)')
  await page.goto(`/#${cockpit}/farmersSubsidies/farmersSubsidies?areaCode=990121&areaName=Wenlo县&yeardate=2020`)
  await chart(page, /^农户分布：00.2，.*800以上1.5$/).waitFor()
  await sees(page, '农户数(万户)')
})

it('passes an area name with "&", "#" and "%" to other pages unchanged', async ({ page }) => {
  const areaName = 'A&B#3区50%'
  // Both the area and the village group get the awkward name, so it passes through a route's query
  // here and through a request further down.
  platform.answer(nbAppService, { getArea: () => ({ areaResList: [{ areaCode: '9901', areaName }] }), getGroup: () => ({ resultList: [{ groupName: areaName }] }) })
  await signIn(page, auditor, `${cockpit}/cockpit`)
  await pickArea(page, '区域', areaName)
  await top(page).getByRole('button', { name: /^发放情况/ }).click()
  await top(page).getByRole('button', { name: `选择区域 ${areaName}` }).waitFor()

  await page.goto(`/#${nb}/pages/index/auditSubsidy/subsidyDetail`)
  await press(page, '确定')
  await sees(page, '请选择补贴项', '请选择行政区划')
  await pickArea(page, '行政区划')
  for (const [label, option] of Object.entries({ 补贴项: '农机购置补贴', 自然村组: areaName, 校验状态: '校验失败', 校验结果: '未通过', 信息变更: '已变更' }))
    await choose(page, label, option)
  await press(page, '确定')
  await sees(page, '暂无查询数据')
  // `toEqual` also rejects additional fields. The options chosen by their labels must arrive as
  // codes, for example 校验失败 as '4'.
  expect(platform.lastRequest(nbAppService, 'searchVerify'))
    .toEqual({ areaCode: '990121', bonusName: '农机购置补贴', groupName: areaName, verifyStatus: '4', verifyResult: '0', changeType: '1', year: '2020' })
})

it('searches only after the user has confirmed the selected conditions, and loads further pages', async ({ page }) => {
  // Open the user page first, which loads the user's own area: the search must send the area chosen in the form, not the user's own.
  await signIn(page, leader, '/pages/user/user')
  await sees(page, '已认证')
  await page.goto(`/#${cockpit}/cocksearch`)
  await press(page, '高级搜索')
  expect(platform.lastRequest(nbAppService, 'nbSeniorSearch')).toBeUndefined()
  // 农场 is ticked before 农户, but the request is expected to name 农户 first: the order of the ticks
  // does not matter.
  for (const tick of ['农场', '农户', '5000元以上'])
    await press(page, tick)
  await pickArea(page, '行政区划', 'Selva市', 'Dorin县')
  await press(page, '确认')
  await sees(page, /搜索结果\d+条/)
  // The tenth card ends the first page. Scrolling to it must fetch the next one, so the last
  // request has `curPage` 2 and still carries the conditions.
  await top(page).locator('.card').nth(9).scrollIntoViewIfNeeded()
  await top(page).locator('.card').nth(10).waitFor()
  expect(platform.lastRequest(nbAppService, 'nbSeniorSearch')).toMatchObject({ object: '农户,农场', bonusMoney: '5000元以上', areaCode: '990221', curPage: 2 })

  await page.getByPlaceholder('姓名/身份证').fill('没有此人')
  await page.keyboard.press('Enter')
  await sees(page, '暂无查询数据，高级搜索的条件仍有效')
})

it('loads all pages of a village\'s farmers if the service sends no page count', async ({ page }) => {
  // From page 3 on the list is empty. Without a page count, that is how the app can tell that
  // there is no more.
  const farmersOf = (pageNum: number) => pageNum > 2 ? [] : [{ realName: `第${pageNum}页的农户` }]
  platform.answer(nbAppService, { getPersonStatic: ({ pageNum }) => ({ personStaticResList: farmersOf(pageNum) }) })
  await signIn(page, leader, `${cockpit}/overView/overView?areaCode=990121100201&areaName=柳湾村&yeardate=2020`)
  await text(page, '第1页的农户').scrollIntoViewIfNeeded()
  await sees(page, '第2页的农户')
})

it('keeps the number of results, and ends the list after the last page, if the service tells them only with the first page', async ({ page }) => {
  // From page 3 on this repeats the farmers of page 2. A list that went on after the last page
  // would therefore grow beyond 20 cards.
  const farmersOf = (curPage: number) => Array.from({ length: 10 }, (_, index) => ({ realName: `第${Math.min(curPage, 2)}页的农户${index}` }))
  // Spreading `false` adds nothing, so `count` and `pageCount` are missing from the later pages.
  platform.answer(nbAppService, { nbSeniorSearch: ({ curPage }) => ({ resultsList: farmersOf(curPage), ...curPage === 1 && { count: 20, pageCount: 2 } }) })
  await signIn(page, leader, `${cockpit}/cocksearch`)
  await page.getByPlaceholder('姓名/身份证').fill('农户')
  await page.keyboard.press('Enter')
  await text(page, '第1页的农户9').scrollIntoViewIfNeeded()
  await text(page, '第2页的农户9').scrollIntoViewIfNeeded()
  await sees(page, '没有更多了', '搜索结果20条')
  expect(await top(page).locator('.card').count()).toBe(20)
})

it('opens the progress page at the current step, and lets the user reload a step that has failed to load', async ({ page, allowedErrors }) => {
  allowedErrors.push(/UNAVAILABLE|连接/)
  platform.trouble('qcTable', 14)
  platform.answer(nbAppService, { publicTable: () => ({ date: '\n\u0004杂' }) })
  await signIn(page, leader, `${cockpit}/cockpit`)
  await top(page).getByRole('button', { name: /^发放工作进度/ }).click()
  await sees(page, '乡镇农业推广站')
  // Although `publicTable` returns no valid date, the app must not say that there are no data.
  expect(await text(page, /暂无/).count()).toBe(0)
  // Pressing the message must load the failed step again, after which its date appears.
  await press(page, '加载失败，点击重试')
  await sees(page, '2020-01-12')
  // Measures how far the element `#d` is below the top of the scrolling area. Less than 80 pixels
  // means that the page has opened at this step.
  expect(await top(page).locator('main').evaluate(main => main.querySelector('#d')!.getBoundingClientRect().top - main.getBoundingClientRect().top)).toBeLessThan(80)
  await text(page, '省级下达').click()
  await cell(page, 'Mirran市').waitFor()
})

it('shows the farms\' total subsidies in yuan, not shortened to 万元, and reloads the farms when the user chooses the same year again', async ({ page }) => {
  let farms = 0
  // The counter goes up with each call, so the farm's name tells which load the page shows. The
  // total would read 123.46万元 if it were shortened.
  platform.answer(nbAppService, { getFarmMessage: () => ({ farmMessageResList: [{ farmName: `第${++farms}次的农场` }] }), getIssueCount: () => ({ farmBonusMoneyCount: '1234567.89' }) })
  await signIn(page, leader, `${cockpit}/farmSubsidies/farmSubsidies${atProvince}`)
  await sees(page, '第1次的农场', '1234567.89元')
  await press(page, '年份 2020年')
  await press(page, '2020')
  await sees(page, '第2次的农场')
})

it('shows the correct amounts if the settings say that the service sends them in units of 10,000 yuan', async ({ page }) => {
  // The settings must be in place before the app starts at sign-in.
  platform.options.settings = { totalMoneyUnit: '万元', payoutMoneyUnit: '万元' }
  platform.answer(nbAppService, { getBonusDetailStatic: () => ({ issueMoneyCount: '1000', issuedMoneyCount: '0.57' }), getAllCodeStatistics: () => ({ bonusMoneyCount: 1200 }) })
  await signIn(page, leader, `${cockpit}/cockpit`)
  // 1000 is already in 万元 and stays as it is. 0.57 is less than one 万元, so it appears in yuan:
  // 0.57 × 10,000 = 5,700.
  await sees(page, '应发 1000.00万元', '已发 5,700元', '1200.00万元')
})
