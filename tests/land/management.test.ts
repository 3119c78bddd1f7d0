/*
 * Tests the pages for a villager's own land: the crop and size of parcels, the map in its iframe,
 * and the weather. Odd parcel data comes from replaced replies of `zaraService`, while the weather
 * is intercepted as a plain web request. What the app tells the map is read from the iframe's
 * address with `mapQuery`.
 */
import type { Page } from 'playwright-core'
import { parcels } from '@platform/zara/land'
import { zaraService } from '@proto/zara/service'
import { choose, expect, it, platform, press, sees, signIn, text, top } from '../app'

const home = '/pages/landManage/index'
/**
 * `getAttribute` waits until the iframe exists. `new URL` throws if the address is not absolute.
 */
const mapQuery = async (page: Page) => Object.fromEntries(new URL((await top(page).locator('iframe').getAttribute('src'))!).searchParams)

it('lets a villager change the crop of a parcel, and shows the new crop in the list', async ({ page }) => {
  await signIn(page, 'test4')
  await press(page, '土地管理')
  // Once the temperature is there, the page has loaded, and the count in the next line means
  // something.
  await sees(page, /\d℃/)
  expect(await text(page, '土地地图').count()).toBe(0)
  await press(page, '地块认领')
  await sees(page, '敬请期待...')
  await press(page, '我的土地')
  await text(page, parcels.all[0]!.landName).click()
  await top(page).getByRole('button', { name: '编辑' }).nth(1).click()
  await choose(page, '种植作物', '胡麻')
  await press(page, '保存')
  await press(page, '确定')
  await sees(page, '保存成功')
  await page.goBack()
  await top(page).locator('.card', { hasText: parcels.all[0]!.landName }).getByText('胡麻').waitFor()
})

it('adds up the sizes of the parcels (亩), and skips a size that is empty or not a number', async ({ page }) => {
  // 1.5 + 2.25 = 3.75. The two parcels without a usable size still count as parcels, hence 4块.
  platform.answer(zaraService, { findSearchResult: () => ({ landListList: ['1.5', '2.25', '', '待测'].map(landArea => ({ landName: '东坡', landArea })) }) })
  await signIn(page, 'test4', '/pages/landManage/myLand/index')
  await sees(page, '4块', '3.75亩')
  expect(await text(page, /您共有/).count()).toBe(0)
})

it('says that only the first 20 parcels are listed and added up if the user has more', async ({ page }) => {
  // 20 × 1.5 = 30.00. The note appears because `landCount` (23) exceeds the number of rows in the
  // reply (20).
  platform.answer(zaraService, { findSearchResult: () => ({ landListList: Array.from({ length: 20 }, () => ({ landName: '东坡', landArea: '1.5' })), landCount: 23 }) })
  await signIn(page, 'test4', '/pages/landManage/myLand/index')
  await sees(page, '20块', '30.00亩', '您共有23块地，这里只列出并合计前20块')
})

it('passes the user\'s token to the map, and never logs it', async ({ page }) => {
  const logged: string[] = []
  // Listen before signing in, so that messages from the start of the app are included.
  page.on('console', message => logged.push(message.text()))
  await signIn(page, 'test3', home)
  await press(page, '土地地图')
  const { token, ...rest } = await mapQuery(page)
  // The general map gets the token and nothing else about the user. The map of the user's own
  // land, below, also gets the identity number.
  expect(rest).toEqual({})
  expect(await text(page, /地块列表|用浏览器打开/).count()).toBe(0)

  await page.goBack()
  await press(page, '我的土地')
  await press(page, '数字地球')
  await top(page).frameLocator('iframe').locator('svg').waitFor()
  expect(await mapQuery(page)).toEqual({ token, idcard: expect.stringMatching(/^\d{17}[\dX]$/), type: 'personal' })
  await press(page, '地块列表')
  await sees(page, '共有地块：')
  await page.goBack()
  await sees(page, '服务内容')
  // The `token` parameter is JSON. The part to look for in the log is the `accessToken` inside it.
  expect(logged.filter(line => line.includes(JSON.parse(token!).accessToken))).toEqual([])
})

it('does not open the map for a user without an identity number', async ({ page }) => {
  await signIn(page, '村民（未实名认证）', '/pages/landManage/myLand/myLandMap')
  await sees(page, '实名认证后可查看名下的地块')
  expect(await top(page).locator('iframe').count()).toBe(0)
})

it.for([['', '地图服务未配置'], ['http://map.example.org', '不是 https 地址']])('requests neither weather nor map if no weather service is configured and the map address is "%s"', async ([landMapUrl, note], { page }) => {
  const asked: string[] = []
  // Registered before the app opens, so that early requests are noticed too.
  page.on('request', request => /weather\/now|token=/.test(request.url()) && asked.push(request.url()))
  platform.options.settings = { weatherHost: '', landMapUrl, channel: 'yyb' }
  await signIn(page, 'test3', home)
  await sees(page, '天气服务未配置', '病虫害分析')
  expect(await text(page, '地块认领').count()).toBe(0)
  await press(page, '土地地图')
  await sees(page, note!)
  expect(asked).toEqual([])
})

it('shows an error if the code of the weather reply is not "200", loads the weather on a retry, and opens the climate page when the user taps the weather', async ({ page, allowedErrors }) => {
  allowedErrors.push(/402/)
  // The HTTP status is a success and the reply even contains a temperature, so only `code` reveals
  // the failure. `times: 1` lets the retry reach the usual weather service.
  await page.route('**/v7/weather/now*', route => route.fulfill({ json: { code: '402', now: { icon: '100', text: '晴', temp: '99' } } }), { times: 1 })
  await signIn(page, 'test4', home)
  await sees(page, '天气获取失败')
  await press(page, '加载失败，点击重试')
  await text(page, /\d℃/).click()
  await press(page, '最低温', 'tab')
  await top(page).getByRole('img', { name: /^各月最低温.*-11/ }).waitFor()
})
