/*
 * Tests how village heads, shareholders and county leaders see and edit cooperatives and their
 * shareholders. The tests work on two levels: they fill in the forms as a user would, and read or
 * change the simulated records in `cooperatives` and `shares` directly. `platform.answer` replaces
 * replies of the service, and `loseConnection` or `platform.trouble` makes a save end without a
 * clear result. Since the records are reset before each test, ids and villagers are looked up by
 * functions during the test and not once at the top.
 */
import type { Page } from 'playwright-core'
import { cooperatives } from '@platform/collective/cooperatives'
import { shares } from '@platform/collective/shares'
import { Failure } from '@platform/failure'
import { accountOf } from '@platform/users'
import { villagers } from '@platform/zara/villagers'
import { collectiveService } from '@proto/collective/service'
import { chooseDate, expect, field, fill, it, loseConnection, platform, press, sees, signIn, text, top } from '../app'
import { testForms } from '../form-troubles'

const profile = '/pages/cooperation/villageProfile/villageProfile'
const stock = '/pages/cooperation/villageProfile/stockManage'
const county = '/pages/government/totality/coperationProfile/coperationProfile'
const id = () => cooperatives.all[0]!.collectiveId!.value
const addForm = () => `${stock}/editPage/editStockManage?addId=${id()}`
const villagerOf = (name: string) => villagers.all.find(({ userId }) => userId === accountOf(name).userId)!

/** Deletes all shareholders of the village except the first. Returns a villager who can now be added as a new shareholder. */
function newcomer() {
  shares.delete(shares.where({ collectiveId: { value: id() } }).all.slice(1).map(({ shareId }) => shareId))
  // Gives the remaining shareholder 5 shares (3 + 2) worth 1000, which the totals in the first
  // test rely on.
  Object.assign(shares.all[0]!, { populationShares: '3', groupedAgeShares: '2', totalShares: '5', shareCapital: '1000' })
  return villagerOf('村民（二）')
}

async function pick(page: Page, { realName, paperNumber }: { realName: string, paperNumber: string }) {
  await fill(page, { 姓名: realName })
  // Several villagers can share a name, so the last four characters of the identity number choose
  // the option.
  await page.getByRole('option', { name: paperNumber.slice(-4) }).click()
}

async function pickToday(page: Page, label: string) {
  await top(page).getByRole('button', { name: label }).click()
  await press(page, '确定')
  // The next step must wait until the picker has closed, because a second 确定 on the page would
  // make the next tap ambiguous.
  await text(page, '确定').waitFor({ state: 'hidden' })
}

it('lets a village head add and edit a shareholder, and shows the new shares to the shareholder and to the county leader', async ({ page, phoneOf }) => {
  const person = newcomer()
  await signIn(page, 'test3')
  await press(page, '村集体合作社')
  await press(page, '股权管理', 'tab')
  await press(page, '添加股民')
  await pick(page, person)
  await fill(page, { '入股数（人口股）': '3', '劳龄股': '2', '股份合计': '5', '股金合计': '5000' })
  await pickToday(page, '开始日期')
  await pickToday(page, '结束日期')
  await press(page, '保存')
  // The first shareholder and the new one add up: 5 + 5 shares and 1000 + 5000 yuan.
  await sees(page, '编辑成功', '2人', '10份', '6000元')

  const { shareId, date } = shares.all.at(-1)!
  // Start and end are stored in one text, joined by `&`. Both were picked as today, so `\1`
  // demands the same date twice.
  expect(date).toMatch(/^(\d{4}-\d\d-\d\d)&\1$/)
  await top(page).getByRole('button', { name: person.realName }).click()
  await sees(page, person.paperNumber, date.replace('&', '至'))
  await page.goto(`/#${stock}/editPage/editStockManage?editId=${shareId!.value}`)
  await fill(page, { '入股数（人口股）': '13', '股份合计': '15' })
  await pickToday(page, '结束日期')
  await press(page, '保存')
  await sees(page, '15份', '5000元', date.replace('&', '至'))
  // Only the end was chosen again, so the start goes out empty, while the stored period above
  // still shows both dates.
  expect(platform.lastRequest(collectiveService, 'updateCollectiveShare')).toMatchObject({ shareStartTime: '', shareEndTime: date.split('&')[1] })
  await page.goBack()
  // 5 + 15 shares make 20, and 6000 yuan divided by 20 gives 300 per share.
  await sees(page, '20份', '300元')
  // Of the 20 shares, 2 + 2 are 劳龄股 (20%) and 3 + 13 are 人口股 (80%).
  await top(page).getByRole('img', { name: /劳龄股\D*20.*人口股\D*80/ }).waitFor()

  const holder = await phoneOf('村民（二）')
  await press(holder, '村集体合作社')
  await press(holder, '我的股权', 'tab')
  await sees(holder, '15份', '5000元', '柳湾村股份经济合作社', date.replace('&', '至'))

  const leader = await phoneOf('test1', county)
  await sees(leader, `${shares.all.length}人`)
  await press(leader, '柳湾村')
  await sees(leader, '20份', person.realName)
  expect(await top(leader).getByRole('tab').count()).toBe(0)
})

it('says that the cooperatives failed to load, not that the village has none', async ({ page, phoneOf, allowedErrors }) => {
  allowedErrors.push(/UNAVAILABLE/)
  let isDown = true
  // The answer reads `isDown` at each call, so one assignment later repairs the service for both
  // phones.
  platform.answer(collectiveService, {
    findCollectiveEconomyList() {
      if (isDown)
        throw new Failure(14, 'UNAVAILABLE')
      return { resultsList: cooperatives.all }
    },
  })
  await signIn(page, 'test4')
  await press(page, '村集体合作社')
  await sees(page, '合作社信息获取失败')
  const leader = await phoneOf('test1', county)
  await sees(leader, '加载失败，点击重试')

  isDown = false
  await press(page, '村集体合作社')
  await sees(page, '法人代表')
  await press(leader, '加载失败，点击重试')
  await press(leader, '柳湾村')
  await sees(leader, '全部股民详情')
})

it('shows no shares to a user without an identity number', async ({ page }) => {
  // The service would hand out a share for any query, so the page itself must show none without an
  // identity number.
  platform.answer(collectiveService, { findCollectiveShareByModel: () => shares.all[0]! })
  await signIn(page, '村民（未实名认证）', `${stock}/myStock?id=${id()}`)
  await sees(page, '无股权信息')
})

it('refuses a shareholder whose name is not from the search results, whose shares are not a number, or who already exists', async ({ page, allowedErrors }) => {
  allowedErrors.push(/已是本合作社的股民/)
  const person = villagerOf('test4')
  await signIn(page, 'test3', addForm())
  await fill(page, { '入股数（人口股）': '三' })
  await press(page, '保存')
  await sees(page, '请选择股民', '请输入数字')
  await fill(page, { '入股数（人口股）': '3' })
  await pick(page, person)
  // Changing the name after the choice has to undo the choice, which also empties the identity
  // number.
  await fill(page, { 姓名: `${person.realName}子` })
  await sees(page, '本村没有找到这个姓名')
  expect(await field(page, '身份证').inputValue()).toBe('')
  await press(page, '保存')
  await sees(page, '请从搜索结果中选择股民')
  // Up to here no save may have been sent; the refusal below is the first to come from the
  // service.
  expect(platform.lastRequest(collectiveService, 'saveCollectiveShare')).toBeUndefined()

  await pick(page, person)
  await press(page, '保存')
  await sees(page, '该村民已是本合作社的股民')
  expect(await field(page, '入股数（人口股）').inputValue()).toBe('3')
})

it('keeps the chosen person when the empty result of an earlier search arrives late', async ({ page }) => {
  const person = villagerOf('test4')
  await signIn(page, 'test3', addForm())
  await field(page, '姓名').waitFor()
  // Earlier requests must be finished, or the route below could hold back one of them instead of
  // the search for 无此人.
  await page.waitForLoadState('networkidle')
  let release!: () => void
  // `held` resolves when the first search has been caught. The typing starts only after the route
  // is in place, and `times: 1` lets the later search for the real name pass.
  const held = new Promise<void>((arrived) => {
    page.route('**/findCountryFarmerList', (route) => {
      release = () => route.continue()
      arrived()
    }, { times: 1 }).then(() => fill(page, { 姓名: '无此人' }))
  })
  await held
  await pick(page, person)
  const late = page.waitForResponse('**/findCountryFarmerList')
  release()
  // Waits for the whole late reply; checking earlier would prove nothing.
  await (await late).finished()
  await fill(page, { '入股数（人口股）': '1' })
  expect([await field(page, '身份证').inputValue(), await text(page, '本村没有找到').count()]).toEqual([person.paperNumber, 0])
})

it.for([
  ['test4', ['概况', '我的股权']],
  ['admin', ['概况', '股权管理']],
  ['test2', ['概况', '股权管理', '我的股权']],
] as const)('shows the account %s the tabs for its role, even if the cooperative does not exist', async ([who, tabs], { page, allowedErrors }) => {
  allowedErrors.push(/记录不存在/)
  await signIn(page, who, `${profile}?id=gone`)
  await sees(page, '村详情', '暂无合作社信息')
  expect((await top(page).locator('[role=tab]').allTextContents()).map(title => title.trim())).toEqual(tabs)
})

it('edits a cooperative without changing the fields that the form does not show', async ({ page }) => {
  // A copy is needed because the service changes its record in place; a reference would be
  // compared with itself.
  const before = structuredClone(cooperatives.all[0]!)
  await signIn(page, 'test3', `${profile}?id=${id()}`)
  await sees(page, '法人代表')
  await page.goto(`/#${stock}/editPage/editVillage?id=${id()}`)
  await fill(page, { 村集体经济收入: '五万' })
  await press(page, '保存')
  await sees(page, '请输入数字')
  await fill(page, { 村集体经济收入: '56000.50' })
  await press(page, '保存')
  await sees(page, '保存成功')
  await page.goBack()
  // 56000.50 yuan are 5.60005 times 10,000, which may be rounded up or down in binary arithmetic.
  await sees(page, /5\.600[01]万元/)
  expect(cooperatives.all[0]).toEqual({ ...before, income: { value: '56000.50' }, establishDate: before.establishDate.slice(0, 10), villageAssetsIncome: { value: expect.stringMatching(/^114000\.0+$/) } })
})

// Each row gives the record and its form, what the user types, how that is stored, and what the
// colleague changes in another field.
it.for([
  ['the representative of a cooperative', () => [cooperatives.all[0]!, `editVillage?id=${id()}`] as const, { 法人代表: '老张' }, { economyManager: '老张' }, { creditCode: '93990121MF0000001X' }],
  ['the shares of a shareholder', () => [shares.all[0]!, `editStockManage?editId=${shares.all[0]!.shareId!.value}`] as const, { 股份合计: '9' }, { totalShares: '9' }, { shareCapital: '7700' }],
] as const)('when the user changes %s, keeps what a colleague has corrected meanwhile', async ([, open, typed, changed, corrected], { page }) => {
  const [record, form] = open()
  await signIn(page, 'test3', `${stock}/editPage/${form}`)
  await fill(page, typed)
  // Changes the record behind the open form, which has already loaded the old version.
  Object.assign(record, corrected)
  await press(page, '保存')
  await sees(page, '内容有更新，请核对后再操作')
  // The first save only warns; the second one, made after the warning, must write the user's field
  // without resetting the other.
  await press(page, '保存')
  await sees(page, /^(?:保存|编辑)成功$/)
  expect(record).toMatchObject({ ...changed, ...corrected })
})

it.for([
  ['a start and an end', addForm, '2020-03-02'],
  ['only an end', () => `${stock}/editPage/editStockManage?editId=${shares.all[0]!.shareId!.value}`, ''],
] as const)('refuses a holding period that ends before it starts if the user chooses %s, but accepts a single day', async ([, route, start], { page }) => {
  platform.answer(collectiveService, { saveCollectiveShare: () => ({}), updateCollectiveShare: () => ({}) })
  // In the second case the user picks only an end, so the start to compare with comes from this
  // stored period.
  shares.all[0]!.date = '2020-03-02&2048-12-31'
  await signIn(page, 'test3', route())
  if (start) {
    await pick(page, newcomer())
    await chooseDate(page, '开始日期', start)
  }
  await chooseDate(page, '结束日期', '2020-03-01')
  await press(page, '保存')
  await sees(page, '持股结束时间不能早于开始时间')
  await chooseDate(page, '结束日期', '2020-03-02')
  await press(page, '保存')
  await sees(page, '编辑成功')
})

it('sets an emptied income of a cooperative to 0, and names an emptied text that the service has kept', async ({ page }) => {
  const cooperative = cooperatives.all[0]!
  // Imitates a service that ignores an empty income and never stores 简介. The income can therefore
  // be cleared only by sending "0", and the unchanged 简介 has to be reported.
  platform.answer(collectiveService, {
    updateCollectiveEconomy: ({ economyManager, income }) => void Object.assign(cooperative, { economyManager }, income?.value && { income }),
  })
  await signIn(page, 'test3', `${stock}/editPage/editVillage?id=${id()}`)
  await fill(page, { 法人代表: '老张', 村集体经济收入: '', 简介: '' })
  await press(page, '保存')
  await sees(page, '简介未能更改，其余内容已保存')
  expect(cooperative).toMatchObject({ economyManager: '老张', income: { value: '0' } })
})

it('keeps a stored term such as "2018-03-18至长期" until the user has chosen both a start and an end date', async ({ page }) => {
  const cooperative = cooperatives.all[0]!
  cooperative.term = '2018-03-18至长期'
  await signIn(page, 'test3', `${stock}/editPage/editVillage?id=${id()}`)
  await sees(page, '现为：2018-03-18至长期')
  await pickToday(page, '开始日期')
  await press(page, '保存')
  await sees(page, '保存成功')
  // One date alone must not overwrite the open-ended term.
  expect(cooperative.term).toBe('2018-03-18至长期')
  await pickToday(page, '结束日期')
  await press(page, '保存')
  await expect.poll(() => cooperative.term).toMatch(/^(\d{4}-\d\d-\d\d)&\1$/)
})

it('after a lost reply, lets the user correct the stored shareholder instead of adding a second one', async ({ page, allowedErrors }) => {
  allowedErrors.push(/50[34]|UNAVAILABLE|暂时无法连接/)
  const person = newcomer()
  await signIn(page, 'test3', addForm())
  await pick(page, person)
  await fill(page, { 股份合计: '5' })
  // Only set up once the form is filled in, because every call after the lost save fails too.
  const recover = loseConnection('saveCollectiveShare')
  await press(page, '保存')
  await sees(page, '可能已经成功')
  recover()
  await press(page, '我知道了')
  await fill(page, { 股份合计: '6' })
  await press(page, '保存')
  await press(page, '修改已保存的内容')
  await sees(page, '编辑成功')
  // One record with 6 shares: the second save has changed the stored one rather than added
  // another.
  expect(shares.where({ idCard: person.paperNumber }).all.map(({ totalShares }) => totalShares)).toEqual(['6'])
})

it('after a lost reply, does not replace the stored shareholder with another person whom the user enters', async ({ page, allowedErrors }) => {
  allowedErrors.push(/50[34]|UNAVAILABLE|暂时无法连接/)
  const people = [newcomer(), villagerOf('test5')]
  await signIn(page, 'test3', addForm())
  await pick(page, people[0]!)
  await fill(page, { 股份合计: '5' })
  const recover = loseConnection('saveCollectiveShare')
  await press(page, '保存')
  await sees(page, '可能已经成功')
  recover()
  await press(page, '我知道了')
  await pick(page, people[1]!)
  await fill(page, { 股份合计: '6' })
  await press(page, '保存')
  await press(page, '修改已保存的内容')
  // The stored record belongs to the first person, so the change is refused and the user has to
  // choose 另外新增.
  await sees(page, `已保存的股民${people[0]!.realName}不能改为他人`)
  await press(page, '保存')
  await press(page, '另外新增')
  await sees(page, '编辑成功')
  expect(people.map(({ paperNumber }) => shares.where({ idCard: paperNumber }).all.map(({ totalShares }) => totalShares))).toEqual([['5'], ['6']])
})

it('after a lost request, does not mistake an older record of the same shareholder for the new one', async ({ page, allowedErrors }) => {
  allowedErrors.push(/504|暂时无法连接|已是本合作社的股民/)
  const person = newcomer()
  const { collectiveId } = shares.all[0]!
  // The older record has the same person and the same total of 5 shares, so these alone cannot
  // show that the save has succeeded.
  shares.add({ collectiveId, realName: person.realName, idCard: person.paperNumber, populationShares: '0', groupedAgeShares: '0', totalShares: '5', shareCapital: '0' })
  await signIn(page, 'test3', addForm())
  await pick(page, person)
  await fill(page, { 股份合计: '5' })
  platform.trouble('saveCollectiveShare', { http: 504 })
  await press(page, '保存')
  await sees(page, '可能已经成功')
})

it('saves the introduction of the cooperatives, and reports an error if the service still returns the old text', async ({ page }) => {
  await signIn(page, 'test1')
  await press(page, '村集体合作社')
  await sees(page, '产权制度改革')
  await page.goto(`/#${stock}/editPage/editProfile`)
  // Waits for the stored text, which could otherwise arrive late and overwrite the typed one.
  await expect.poll(() => field(page, '简介').inputValue(), { timeout: 20_000 }).toContain('产权制度改革')
  await fill(page, { 简介: '六村连片发展。' })
  await press(page, '保存')
  await sees(page, '保存成功')
  await page.goBack()
  await sees(page, '六村连片发展。')

  // Whatever is saved, reading the text back now gives the old one, and the app has to notice the
  // difference.
  platform.answer(collectiveService, { findVillageSummary: () => ({ summary: '旧的简介' }) })
  await page.goto(`/#${stock}/editPage/editProfile`)
  await fill(page, { 简介: '新的简介' })
  await press(page, '保存')
  await sees(page, '简介未能保存')
})

it('does not show NaN for incomes that are empty or not numbers', async ({ page }) => {
  platform.answer(collectiveService, {
    // 待核实 is no number and has to appear as 0元, while 1234500 divided by 10,000 gives 123.4500.
    findCollectiveIncome: () => ({ villageIncome: '待核实', aveVillageIncome: '1234500', resultList: [{ villageName: '柳湾村', income: '待核实', manageIncome: '20000' }] }),
  })
  await signIn(page, 'test1', '/pages/cooperation/index')
  await sees(page, '123.4500万元', /^0元$/)
  expect(await top(page).innerHTML()).not.toContain('NaN')
})

testForms({
  'a shareholder': {
    as: 'test3',
    route: addForm,
    async fill(page) {
      // `newcomer` frees a villager first, as the service refuses somebody who is already a
      // shareholder.
      await pick(page, newcomer())
      await fill(page, { 股份合计: '5' })
    },
    send: '保存',
    method: 'saveCollectiveShare',
    done: '编辑成功',
  },
})
