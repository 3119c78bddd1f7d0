import { expect, it, press, sees, signIn, top } from '../app'
import { watchRequests } from '../visits'
import { routeOf } from './route-of'

/** The route that each tile opens, or null if the tile is not shown. */
type TileRoutes = Record<string, string | null>

const leader: TileRoutes = {
  驾驶舱: '/pages/cockpit/cockpit',
  我的补贴: '/pages/mySubsidy/mySubsidy',
  土地管理: '/pages/landManage/index',
  智慧便民: '/pages/servicePage/servicePage',
  县域概况: '/pages/government/index',
  乡村治理: '/pages/government/villageManage/villageManage',
  乡村超市: '/packages/tavlo-xccs-app/pages/index',
  村集体合作社: '/pages/cooperation/index',
  土地当铺: '/packages/tavlo-tddp-app/pages/index',
  担保贷款: '/packages/tavlo-xyloan-app/pages/index/index',
  农补补贴: '/packages/tavlo-nb-app/pages/cockpit/cockpit',
  一卡通补贴: '/packages/tavlo-ykt-app/pages/index/SubsidyInquiry/Subsidy',
  虫害识别: '/pages/cropDiscern/cropDiscern',
  智慧大棚: '/pages/greenHouse/greenHouse',
  乡村旅游: '/pages/visitor',
  daz: '/pages/houseManage/index',
  疫情防控: '/pages/epidemic/index',
}
const ownCooperative = '/pages/cooperation/villageProfile/villageProfile'
const villageHead: TileRoutes = { ...leader, 驾驶舱: null, 村集体合作社: ownCooperative }

const tourist: TileRoutes = {
  乡村旅游: '/pages/visitor/travel/travel',
  乡村超市: leader.乡村超市!,
  家有鲜菜: '/packages/tavlo-jyxc-app/pages/index',
  Wenlo风土: leader.县域概况!,
  疫情防控: leader.疫情防控!,
}

const accounts: [string, TileRoutes][] = [
  ['游客', tourist],
  ['村民', { ...villageHead, 县域概况: null }],
  ['村长', villageHead],
  ['镇长', { ...leader, 县域概况: null, 镇情概况: leader.县域概况!, daz: null }],
  ['管理者（县领导）', leader],
  ['贷款：信息审核', { ...leader, 村集体合作社: ownCooperative, 担保贷款: '/packages/tavlo-xyloan-app/pages/index/other' }],
  ['农补：农户', { ...villageHead, 县域概况: null, 村集体合作社: '/pages/user/auth' }],
  // The accounts of these officials have the area code of the province or the county, which is shorter than a village's. Their tiles must work too.
  ['农补：负责人', leader],
  ['农补：审核员', leader],
]

const unverified = ['游客', '农补：农户']

/** The pages of these tiles have a home button with this name, instead of the back button. */
const homeButtons: Record<string, string> = { 智慧便民: '首页', 担保贷款: '返回首页' }

// The test also fails if a call is refused or unimplemented, because that logs a console error.
it.for(accounts)('opens the page of each tile on the home screen for %s, and goes back', { timeout: 240_000 }, async ([account, routes], { page }) => {
  const settled = watchRequests(page)
  const shown = Object.entries(routes).filter(([, route]) => route)
  const tiles = top(page).locator('.menu button')
  await signIn(page, account)
  if (unverified.includes(account))
    await press(page, '下次认证')
  await tiles.first().waitFor()
  const titles = await tiles.evaluateAll(all => all.map(tile => tile.textContent!.trim()))
  expect([...titles].sort()).toEqual(shown.map(([title]) => title).sort())

  for (const [index, title] of titles.entries()) {
    // The menu shows eight tiles at a time. The others are outside the screen and cannot be clicked, so dispatch the event.
    await tiles.nth(index).dispatchEvent('click')
    await expect.poll(() => routeOf(page), { message: title }).toBe(routes[title])
    await settled()
    expect(await top(page).textContent(), title).not.toMatch(/加载失败|功能开发中|页面出错了/)
    await press(page, homeButtons[title] ?? '返回')
    await expect.poll(() => routeOf(page), { message: `back from ${title}` }).toBe('/pages/index')
  }
})

it('shows the page for village profiles to an official of the province, although the province has no profile', async ({ page }) => {
  await signIn(page, '农补：负责人', leader.乡村治理!)
  await press(page, '村情概况')
  await sees(page, '【村支两委】', '两委干部')
  await expect.poll(() => top(page).textContent()).toContain('暂无')
})
