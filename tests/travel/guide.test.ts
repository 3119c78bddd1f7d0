/*
 * Tests the travel guide from the first sign-in of a new user to the driving route, and with late,
 * failing, empty and harmful replies. `siteOf` finds a sight by name in the platform's data,
 * `detailOf` turns it into a route, and `routeOf` taps the map button there and returns the URL
 * for comparison. Replies come from the platform, but some tests intercept the requests to the map
 * service with `page.route`.
 */
import type { Page, Route } from 'playwright-core'
import { sites } from '@platform/travel/sites'
import { travelService } from '@proto/travel/service'
import { expect, field, it, platform, press, sees, signIn, text, top } from '../app'
import { readToEnd } from '../boards'

/**
 * The `!` only satisfies the compiler: a name that is not in the data gives undefined, and the
 * first access to a property throws.
 */
const siteOf = (travelName: string) => sites.where({ travelName }).all[0]!
const detailOf = (name: string) => `/pages/visitor/travel/detail?id=${siteOf(name).travelId!.value}&mainType=1`
const rows = (page: Page) => top(page).locator('.list-row')

/** Taps "地图·周边", and returns the URL of the map page that opens with the driving route. */
async function routeOf(page: Page) {
  // The route starts at the phone's position, so permission and position must be set before the
  // tap.
  await page.context().grantPermissions(['geolocation'])
  await page.context().setGeolocation({ longitude: 110.5, latitude: 35.5 })
  // Waits for the new page and taps at the same time, since the page could open before a later
  // wait began.
  const [route] = await Promise.all([page.context().waitForEvent('page'), press(page, '地图·周边')])
  await route.getByText('驾车路线').waitFor()
  // Chinese names are percent-encoded in the URL. Decoding it lets the tests compare them as plain
  // text.
  return decodeURI(route.url())
}

it('shows a new user the travel guide with its sights (景点), a farm stay and the driving route to it', async ({ page }) => {
  await page.goto('/')
  await field(page, '请输入手机号').fill('13712345678')
  await press(page, '获取短信验证码')
  await press(page, '同意')
  await sees(page, '验证码已发送')
  await field(page, '请输入验证码').fill(platform.inbox.at(-1)!.code)
  await press(page, '登录')
  await field(page, '请设置6位以上的密码').fill('abc123')
  await press(page, '确认并登录')
  await press(page, '下次认证')

  await sees(page, '端午特惠，限时开抢')
  // One page of the list, as the `pageSize` of the request checked next shows.
  await expect.poll(() => rows(page).count()).toBe(20)
  expect(platform.lastRequest(travelService, 'findTravelSitePage')).toMatchObject({ curPage: 1, pageSize: 20, mainType: 1, parentId: { value: '' } })
  for (const [name, price] of [['杏树沟杏花村', /￥30\s*\d+条评论/], ['东坡油菜花田', /免费/], ['白石大峡谷', /￥12\.5\s*\d+条评论/], ['上河文昌阁', /免费/]] as const)
    expect(await rows(page).filter({ hasText: name }).textContent()).toMatch(price)

  await page.goto(`/#${detailOf('青禾花海')}`)
  await sees(page, /￥30\.0/, /60(\.0)?元/, 'Harlu省Mirran市Wenlo县青禾镇柳湾村', '大家都喜欢')
  // The ticket belongs to 花海小火车, a sight of its own, which the next tap opens.
  expect(await text(page, '小火车票').count()).toBe(0)
  await press(page, '花海小火车')
  await sees(page, '小火车票', '团体票（3人）')
  await press(page, '查看全部')
  await sees(page, '图文介绍', '山里早晚凉')
  // Three steps back lead through the ticket, the flower sea and the guide, each recognised by a
  // text of its own.
  for (const below of ['小火车票', /￥30\.0/, '特价好货直播']) {
    await page.goBack()
    await sees(page, below)
  }

  // The same label is tapped twice: in the guide it opens the list, and there it selects the farm
  // stays.
  await press(page, '农家乐')
  await sees(page, '柳湾老灶台')
  await press(page, '农家乐')
  await sees(page, /人家$/)
  // The list arrives in pages, so it is read to its end before the test looks for one entry.
  await readToEnd(page)
  await press(page, '石桥山居')
  await sees(page, /Qeltia精选榜第\d+名/, '山景大床房', /￥168\.0/)
  // The start is checked only for its form, but the destination must have the exact position and
  // address of the farm stay.
  expect(await routeOf(page)).toMatch(/carmap\/saddr=[\d.]+,[\d.]+,.+&daddr=110\.502,35\.45,Harlu省Mirran市Wenlo县青禾镇石桥村$/)
})

it('does not open the map if the user opens another page while the app is still looking up the place', async ({ page }) => {
  const held: Route[] = []
  // Includes the longitude, so that lookups of other positions pass.
  const findsPhone = /regeo.*location=110\.505/
  // Keeps the request without answering it, so the app goes on waiting until `continue` is called
  // below.
  await page.route(findsPhone, route => void held.push(route))
  await signIn(page, 'test4', detailOf('青禾花海'))
  // Only records the URL, so a map that opens by mistake shows up in `window.opened`.
  await page.evaluate('window.open = url => { window.opened = url; return {} }')
  await press(page, '地图·周边')
  // The lookup must have begun before the user leaves, or there would be no late reply to test.
  await expect.poll(() => held.length).toBe(1)
  await press(page, '花海小火车')
  await sees(page, '小火车票')
  // The reply arrives while the other page is shown. The check comes after the return, so a map
  // that opens only then is caught too.
  await Promise.all([page.waitForResponse(findsPhone), held[0]!.continue()])
  await page.goBack()
  await sees(page, '大家都喜欢')
  expect(await page.evaluate('window.opened')).toBeUndefined()
})

it('loads the travel guide only when a resident opens it, and lets them open the shop from there', async ({ page }) => {
  const fetched: string[] = []
  // Listens before the sign-in, so that the requests of the very first page count as well.
  page.on('request', request => fetched.push(request.url()))
  await signIn(page, 'test4')
  await sees(page, '通知公告')
  await page.waitForLoadState('networkidle')
  expect(fetched.filter(url => /travel|visitor\//i.test(url))).toEqual([])

  // The tile is on the second page of the menu, where Playwright cannot click it, so dispatch the event.
  await page.getByText('乡村旅游').dispatchEvent('click')
  await press(page, '家有鲜菜')
  await page.waitForURL(/tavlo-jyxc-app\/pages\/index/)
})

it('opens the market, the shop, the county overview and the epidemic pages from a tourist\'s menu, and goes back', async ({ page }) => {
  await signIn(page, 'test5')
  await press(page, '下次认证')
  for (const [tile, route] of [['乡村超市', /xccs-app/], ['家有鲜菜', /jyxc-app/], ['Wenlo风土', /government\/index/], ['疫情防控', /epidemic\/index/]] as const) {
    await press(page, tile)
    await page.waitForURL(route)
    // The guide must be gone first, or its text could be found after `goBack` while the other page
    // is still there.
    await text(page, '特价好货直播').waitFor({ state: 'hidden' })
    await page.goBack()
    await sees(page, '特价好货直播')
  }
})

it('lists all farm stays although the second page of the list fails to load at first', async ({ page, allowedErrors }) => {
  allowedErrors.push(/暂时无法连接/)
  await signIn(page, 'test4', '/pages/visitor/fineSelect/fineSelect')
  await sees(page, '柳湾老灶台')
  await press(page, '农家乐')
  await sees(page, /人家$/)
  // Set after the first page of farm stays has arrived, so the failure hits the second.
  platform.trouble('findTravelSitePage', 14)
  await rows(page).last().scrollIntoViewIfNeeded()
  await press(page, '加载失败，点击重试')
  await expect.poll(() => rows(page).count()).toBe(40)
  // 20 + 20 + 5 = 45: the retry has brought the second page, and reading on brings the last five.
  // A page skipped or loaded twice would change the sum.
  expect(await readToEnd(page)).toHaveLength(45)
})

it('removes harmful HTML from the description of a sight (景点), and shows no map button if the sight has no position', async ({ page }) => {
  platform.answer(travelService, {
    // The description mixes allowed HTML with an `onclick` and a script. The record has no
    // position, which is why the map button must be missing.
    findTravelSiteById: () => ({ travelName: '无名坡', price: { value: '0.00' }, content: `<p onclick="alert(1)">一片草坡</p><script>alert(1)</script><img src="/private/preview${sites.all[0]!.picUrl}">` }),
    findTravelSiteList: () => ({}),
  })
  await signIn(page, 'test4', detailOf('青禾花海'))
  await sees(page, '暂无评分', '免费', '一片草坡', '大家都喜欢')
  // The pattern covers the whole content, so nothing may remain besides the plain paragraph and
  // the picture.
  expect(await top(page).locator('.rich-text').innerHTML()).toMatch(/^<p>一片草坡<\/p><img [^>]*>$/)
  // `naturalWidth` is 0 until a picture has loaded, so this shows that its address still works
  // after the cleaning.
  await expect.poll(() => top(page).locator('.rich-text img').evaluate((picture: HTMLImageElement) => picture.naturalWidth)).toBeGreaterThan(0)
  expect(await text(page, '地图·周边').count()).toBe(0)
})

it.for([
  ['travel/detail', '该景点已不存在'],
  ['fineSelect/hotalDetail', '该商家已不存在'],
])('says on %s that the place no longer exists if the reply is empty', async ([route, words], { page }) => {
  platform.answer(travelService, { findTravelSiteById: () => ({}) })
  await signIn(page, 'test4', `/pages/visitor/${route}?id=gone`)
  await sees(page, words!)
})

it.for([
  ['stored address', 'Wenlo县青禾镇柳湾村'],
  ['name, if it has no address,', ''],
])('opens the driving route to a sight (景点) with its %s if the map service finds no address for its position', async ([, address], { page, allowedErrors }) => {
  // Changes the platform's record, so it must happen before the page loads the sight.
  siteOf('青禾花海').address = address!
  allowedErrors.push(/地图服务暂时不可用/)
  // Only the lookup of the sight's own position fails; the phone's position has another longitude
  // and is still found.
  await page.route(/regeo.*location=110\.44/, route => route.fulfill({ json: { status: '0' } }))
  // The position in the record is enough: the map service need not know the address.
  await page.route('**/geocode/geo?*', route => route.fulfill({ json: { status: '1', geocodes: [] } }))
  await signIn(page, 'test4', detailOf('青禾花海'))
  // The first row ends with Wenlo县青禾镇柳湾村. A sight without an address falls back to its name.
  expect(await routeOf(page)).toContain(`daddr=110.44,35.45,${address || '青禾花海'}`)
})

it('shows how many characters a review still needs, and allows at most 400', async ({ page }) => {
  await signIn(page, 'test4', '/pages/visitor/travel/comment')
  await press(page, '写点评')
  await sees(page, '还差15字，即可发表点评')
  await top(page).locator('textarea').fill('好'.repeat(10))
  // 15 are needed and 10 are typed, so 5 are missing.
  await sees(page, '还差5字')
  await top(page).locator('textarea').fill('好'.repeat(401))
  // The number stops at 0 instead of turning negative, and the field keeps 400 of the 401
  // characters.
  await sees(page, '还差0字')
  expect(await top(page).locator('textarea').inputValue()).toHaveLength(400)
})
