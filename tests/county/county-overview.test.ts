/*
 * Drives the county overview and its population, cooperative and business pages in a browser, and
 * compares what they show with the platform's own data. Expected counts are computed from
 * `villagers`, `shares` and `operators` instead of being written down, so most figures follow the
 * seed data. Replies are delayed with `hold` or made to fail with `platform.trouble`, which has to
 * happen before `signIn` opens the page that requests them.
 */
import type { Page } from 'playwright-core'
import { formatDate } from '@kit/date'
import { shares } from '@platform/collective/shares'
import { operators } from '@platform/zara/agro'
import { villagers } from '@platform/zara/villagers'
import { zaraService } from '@proto/zara/service'
import { choose, elapse, expect, hold, it, onTop, platform, press, signIn, top } from '../app'

const VILLAGE = '990121100201'

/** Reads the values of a chart from its `aria-label`. */
async function chart(page: Page, title: string) {
  // The label has the form "title：name3，name5". The full-width colon after the title keeps a chart
  // whose title merely starts the same from matching.
  const words = await top(page).getByRole('img', { name: `${title}：` }).getAttribute('aria-label')
  // From "甲3，乙5" this makes 甲 with 3 and 乙 with 5. A name that contains digits would be split in
  // the wrong place, so this suits only charts with plain names.
  return Array.from(words!.split('：')[1]!.matchAll(/([^，\d]+)(\d+)/g), ([, name, value]) => ({ name, value: Number(value) }))
}

it('lets a county leader open the population of a village and a list of its people, but shows a villager the overview without links', async ({ page, phoneOf }) => {
  // The page counts only people whose `isCancellation` is '1', so the expected number must use the
  // same condition.
  const people = villagers.all.filter(({ area, isCancellation }) => area === VILLAGE && isCancellation === '1')
  const women = people.filter(({ gender }) => gender === '2')
  await signIn(page, 'test1')
  await press(page, '县域概况')
  await page.getByRole('button', { name: '【人口】' }).click()
  // Inside this test, `shares` is the data of the chart and hides the imported shares of the
  // cooperatives.
  const shares = await chart(page, '试点村人口总数占比图')
  expect(shares).toContainEqual({ name: '柳湾村', value: people.length })
  // The total comes from the chart itself, so the check proves that the figure on the page agrees
  // with the sum of the villages.
  const total = shares.reduce((sum, { value }) => sum + value, 0)
  await onTop(page, `${total}人`).waitFor()

  await press(page, '柳湾村')
  await page.getByRole('heading', { name: '柳湾村-人口详情' }).waitFor()
  await onTop(page, `总人口${people.length}人`).waitFor()

  await page.goBack()
  await press(page, '查询')
  await press(page, '行政区划 请选择地区')
  await page.getByRole('option', { name: '柳湾村' }).click()
  await press(page, '确定')
  await onTop(page, `全部人员(${people.length}人)`).waitFor()
  await press(page, '筛选')
  await page.getByRole('radio', { name: '女' }).click()
  await press(page, '确定')
  await onTop(page, `全部人员(${women.length}人)`).waitFor()
  // This leads to the overview, because the search results have replaced the page 【人口】 in the history.
  await page.goBack()
  await onTop(page, '试点村数据展示').waitFor()

  // The administrator searches without any condition, so the list must hold the total of all
  // villages in the chart.
  const administrator = await phoneOf('系统管理员', '/pages/government/totality/countyProfile/countyProfile')
  await press(administrator, '查询')
  await press(administrator, '确定')
  await onTop(administrator, `全部人员(${total}人)`).waitFor()

  const villager = await phoneOf('test4', '/pages/government/index')
  // Wait for the overview first: a count of 0 would also be found on a page that is still empty.
  await onTop(villager, '【人口】').waitFor()
  expect(await top(villager).getByRole('button', { name: /【.*】/ }).count()).toBe(0)
})

it('finds the people of a village by their dates of birth, and completes a range of which the user sets only one end', async ({ page }) => {
  const today = formatDate(new Date())
  await signIn(page, 'test1', '/pages/government/totality/countyProfile/peopleSelectlist/peopleSelectlist')
  // Confirming the date dialog unchanged picks today. A start alone gives today as its end too,
  // while an end alone gives 1900-01-01 as its start. The second round would fail if the start
  // date of the first were still set.
  for (const [label, range] of [['出生日期从', `${today},${today}`], ['出生日期到', `1900-01-01,${today}`]] as const) {
    await press(page, '查询')
    await page.getByRole('button', { name: new RegExp(`^${label}`) }).click()
    await page.getByRole('dialog', { name: label }).getByRole('button', { name: '确定' }).click()
    // A dialog that is still closing could catch the next click.
    await page.getByRole('dialog', { name: label }).waitFor({ state: 'hidden' })
    await choose(page, '行政区划', '柳湾村')
    await press(page, '确定')
    await expect.poll(() => platform.lastRequest(zaraService, 'findCountryFarmerPage')).toMatchObject({ brithSection: range, villageId: '990121100201' })
  }
})

it('asks for the end of an age range if the user enters only its start, instead of listing people of every age', async ({ page }) => {
  // The request is undefined until the first search is sent, hence the optional access.
  const range = () => platform.lastRequest(zaraService, 'findCountryFarmerPage')?.brithSection
  await signIn(page, 'test1', '/pages/government/totality/countyProfile/countyProfile')
  await press(page, '查询')
  await page.getByLabel('最小年龄').fill('60')
  await press(page, '确定')
  // This message stands for a search that was held back. Once the second age is filled in, the
  // same button sends "60,70".
  await page.getByText('请填写最大年龄').waitFor()
  await page.getByLabel('最大年龄').fill('70')
  await press(page, '确定')
  await expect.poll(range).toBe('60,70')
})

it('lists all businesses of a village, and shows their correct number', async ({ page }) => {
  const all = operators.where({ area: VILLAGE }).all
  await signIn(page, 'test1', '/pages/government/totality/industryProfile/industryProfile')
  await onTop(page, `经营主体：${operators.all.length}个`).waitFor()
  await press(page, '柳湾村')
  await onTop(page, `经营主体：${all.length}个`).waitFor()
  // Adding up the categories shows that no business of the village is missing from the chart or
  // counted twice.
  expect((await chart(page, '各产业类别的经营主体')).reduce((sum, { value }) => sum + value, 0)).toBe(all.length)
  // Before scrolling, the heading gives 20; it must give the full number once the end of the list
  // is reached.
  await onTop(page, '所有产业经营（20个）').waitFor()
  // Wheel events go to whatever lies under the pointer, so it has to be over the list before
  // scrolling.
  await page.mouse.move(180, 400)
  // Each turn scrolls and then gives the next rows time to load. Only the text at the end of the
  // list stops the loop.
  while (!await onTop(page, '没有更多了').isVisible()) {
    await page.mouse.wheel(0, 1500)
    await elapse(page, 50)
  }
  await onTop(page, `所有产业经营（${all.length}个）`).waitFor()
  const names = await top(page).locator('h2, h3', { hasText: /^\s*柳湾村/ }).allTextContents()
  // Both sides are sorted because the order does not matter here; a missing or repeated row still
  // makes the lists differ.
  expect(names.map(name => name.trim()).toSorted()).toEqual(all.map(({ industryName }) => industryName).toSorted())
})

// Each row gives the page, a button below the charts, and the methods whose replies are held back.
it.for([
  ['index', '【产业经营】', 'findPeopleStatistics', 'findCountryFarmerImageList', 'findCountyLandBasic', 'findVillageMessage'],
  ['totality/countyProfile/countyProfile', '枣园村', 'findPeopleStatistics', 'findCountryPieChartList', 'findCountryLineChartList'],
  ['totality/coperationProfile/coperationProfile', '枣园村', 'findVillageMessage'],
  ['totality/coperationProfile/cooperationVillageProfile/cooperationVillageProfile', '股份合计', 'findShareRatio'],
  ['totality/industryProfile/industryProfile', '枣园村', 'findCountryVillageAgroImageList'],
  [`totality/industryProfile/industryVillageProfile/industryVillageProfile?id=${VILLAGE}`, '拨打', 'findCountryVillageAgroImageList'],
])('on %s, keeps the button "%s" in place when the charts above it arrive', async ([route, name, ...methods], { page }) => {
  // The replies must be held before the page opens, or a chart could arrive before the first
  // position is measured.
  const releases = await Promise.all(methods.map(method => hold(page, method)))
  await signIn(page, 'test1', `/pages/government/${route}`)
  const button = top(page).getByRole('button', { name }).first()
  await button.waitFor()
  const waiting = () => top(page).locator('.loaded-wait, .chart-hidden').count()
  // One placeholder is expected for each held method, which proves that the charts are really
  // waiting when the button is measured.
  await expect.poll(waiting).toBe(methods.length)
  const before = (await button.boundingBox())!.y
  releases.forEach(release => release())
  await expect.poll(waiting).toBe(0)
  // Shifts of less than 24 px in either direction are accepted.
  expect(Math.abs((await button.boundingBox())!.y - before)).toBeLessThan(24)
})

it('leaves no gap in the overview for charts that have failed to load', async ({ page, allowedErrors }) => {
  allowedErrors.push(/UNAVAILABLE|连接/)
  // 14 is the gRPC status UNAVAILABLE, which is why the allowed errors name it. With Infinity the
  // failure does not wear off, so the section stays in its failed state while it is measured.
  platform.trouble('findCountyLandBasic', 14, Infinity)
  await signIn(page, 'test1', '/pages/government/index')
  const land = top(page).locator('#four')
  await land.getByText('加载失败，点击重试').waitFor()
  expect((await land.boundingBox())!.height).toBeLessThan(150)
})

it('shows the shareholders of a cooperative although its chart failed to load', async ({ page, allowedErrors }) => {
  allowedErrors.push(/UNAVAILABLE/)
  platform.trouble('findShareRatio', 14)
  // The names of the cooperatives start with the village, so this prefix picks the same
  // shareholders as the choice in the sheet below.
  const holders = shares.where(({ collectiveName }) => collectiveName.startsWith('东坡村')).all
  await signIn(page, 'test1', '/pages/government/totality/coperationProfile/coperationProfile')
  await onTop(page, `${shares.all.length}人`).waitFor()
  await page.getByRole('button', { name: '试点村股金总计排名图' }).click()
  await page.locator('.van-action-sheet').getByText('东坡村').click()
  await onTop(page, `${holders.length}人`).waitFor()
  await top(page).getByRole('button', { name: holders[0]!.realName }).waitFor()
  // The failed chart must still offer its retry, so the list was shown in spite of the failure and
  // not after a recovery.
  await onTop(page, '加载失败，点击重试').waitFor()
})

// Any error is allowed here, since the aborted download can be reported in several ways.
it.extend({ allowedErrors: [/./] })('draws a chart on a retry after its library could not be loaded', async ({ page }) => {
  const library = '**/echarts-*.js*'
  // Blocking must start before the page opens, otherwise the library could already be loaded.
  await page.route(library, route => route.abort())
  await signIn(page, 'test1', '/pages/government/totality/countyProfile/countyProfile')
  const retry = onTop(page, '加载失败，点击重试').first()
  await retry.waitFor()
  // The library has to be reachable again before the click, because the retry must download it
  // anew.
  await page.unroute(library)
  await retry.click()
  // A drawn path proves that the chart itself appeared, not just that the error message went away.
  await top(page).locator('.chart path').first().waitFor()
})
