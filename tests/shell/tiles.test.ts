import { expect, it, press, sees, signIn, top } from '../app'
import { watchRequests } from '../visits'
import { routeOf } from './route-of'

/** The route to which each tile leads; null for one that is not shown. */
type Ways = Record<string, string | null>

const leader: Ways = {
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
const villageHead: Ways = { ...leader, 驾驶舱: null, 村集体合作社: ownCooperative }

const tourist: Ways = {
  乡村旅游: '/pages/visitor/travel/travel',
  乡村超市: leader.乡村超市,
  家有鲜菜: '/packages/tavlo-jyxc-app/pages/index',
  Wenlo风土: leader.县域概况,
  疫情防控: leader.疫情防控,
}

const accounts: [string, Ways][] = [
  ['游客', tourist],
  ['村民', { ...villageHead, 县域概况: null }],
  ['村长', villageHead],
  ['镇长', { ...leader, 县域概况: null, 镇情概况: leader.县域概况, daz: null }],
  ['管理者（县领导）', leader],
  ['贷款：信息审核', { ...leader, 村集体合作社: ownCooperative, 担保贷款: '/packages/tavlo-xyloan-app/pages/index/other' }],
  ['农补：农户', { ...villageHead, 县域概况: null, 村集体合作社: '/pages/user/auth' }],
  // Their area codes are shorter than a village's.
  ['农补：负责人', leader],
  ['农补：审核员', leader],
]

const unverified = ['游客', '农补：农户']

/** These pages have a way home in place of the arrow. */
const waysHome: Record<string, string> = { 智慧便民: '首页', 担保贷款: '返回首页' }

// A call that is refused or unimplemented is an error in the console, which fails the test.
it.for(accounts)('leads %s from each tile to its page, and back', { timeout: 240_000 }, async ([account, ways], { page }) => {
  const settled = watchRequests(page)
  const shown = Object.entries(ways).filter(([, route]) => route)
  const tiles = top(page).locator('.menu button')
  await signIn(page, account)
  if (unverified.includes(account))
    await press(page, '下次认证')
  await tiles.first().waitFor()
  const titles = await tiles.evaluateAll(all => all.map(tile => tile.textContent!.trim()))
  expect([...titles].sort()).toEqual(shown.map(([title]) => title).sort())

  for (const [index, title] of titles.entries()) {
    // Most tiles lie on menu pages beyond the screen's edge.
    await tiles.nth(index).dispatchEvent('click')
    await expect.poll(() => routeOf(page), { message: title }).toBe(ways[title])
    await settled()
    expect(await top(page).textContent(), title).not.toMatch(/加载失败|功能开发中|页面出错了/)
    await press(page, waysHome[title] ?? '返回')
    await expect.poll(() => routeOf(page), { message: `back from ${title}` }).toBe('/pages/index')
  }
})

it('shows the profile also to an official of the province, which has no record of its own', async ({ page }) => {
  await signIn(page, '农补：负责人', leader.乡村治理!)
  await press(page, '村情概况')
  await sees(page, '【村支两委】', '两委干部')
  await expect.poll(() => top(page).textContent()).toContain('暂无')
})
