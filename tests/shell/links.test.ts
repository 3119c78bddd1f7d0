/*
 * Follows links from one area of the app into another, with one test for each row of the table. A
 * test signs in at the start page, taps the link, compares the route, waits for a text that
 * depends on loaded data, and returns with the back button.
 */
import { accountOf } from '@platform/users'
import { expect, it, press, sees, signIn, text } from '../app'
import { routeOf } from './route-of'

const village = '/pages/government/villageManage'
const county = '/pages/government/totality'
const villager = accountOf('村民').realName

/** Links to pages of other areas. `tap`: the text of the link. `shown`: a text that the opened page shows once its data are loaded. */
const links: [account: string, from: string, tap: string, to: string, shown: string][] = [
  ['村民', '/pages/index', '查看更多', `${village}/notice/notice`, '柳湾村停水检修通知'],
  ['村民', '/pages/index', '柳湾村杏花节', `${village}/villageNews/villageDetail`, '柳湾村杏花节'],
  ['村民', '/pages/landManage/myLand/index', '老井旁4号', `${county}/landProfile/landQuery/landDetail`, '老井旁4号'],
  ['村民', '/pages/landManage/index', '病虫害分析', '/pages/cropDiscern/cropDiscern', '拍照识病'],
  ['村民', '/pages/mySubsidy/mySubsidy', '姓名：', '/packages/tavlo-nb-app/pages/cockpit/farmerDetails', '土地确权证'],
  ['村民', '/packages/tavlo-xccs-app/pages/ruralMarket/center/center', villager, '/pages/user/account', '修改密码'],
  ['leader', `${county}/coperationProfile/coperationProfile`, '柳湾村', '/pages/cooperation/villageProfile/stockManage/stockManage', '柳湾村'],
  ['leader', `${county}/countyProfile/peopleSelectlist/peopleSelectlist?obj={"name":"${villager}"}`, villager, `${village}/personManage/personDetail/personDetail`, villager],
]

it.for(links)('lets %s open a page of another area from %s with the link "%s", and go back', async ([account, from, tap, to, shown], { page }) => {
  await signIn(page, account, from)
  // Ignore the same text in a chart.
  await text(page, tap).and(page.locator(':not(svg *)')).first().click()
  // Compares the path alone: a query that the link adds, such as an id, goes unchecked.
  await expect.poll(() => routeOf(page)).toBe(to)
  await sees(page, shown)
  await press(page, '返回')
  // A start address may carry a query, as the last row does with `?obj=`, while routeOf yields the
  // path without it. The query is therefore cut off before comparing.
  await expect.poll(() => routeOf(page)).toBe(from.split('?')[0])
})
