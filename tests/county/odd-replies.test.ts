/*
 * Feeds the government pages replies that are incomplete or hold texts where numbers belong, and
 * checks what the pages then show. Each test replaces the replies through `platform.answer` before
 * signing in, since the pages request their data as they open.
 */
import { zaraService } from '@proto/zara/service'
import { expect, it, platform, sees, signIn } from '../app'

const GOVERNMENT = '/pages/government'
const words = '待核实'
/**
 * A valid number next to a text, so the charts have to cope with both in one list.
 */
const counts = [{ name: '甲', value: '3' }, { name: '乙', value: words }]
const land = { landSumArea: words, landChangeRatio: words }
const crops = [{ plantType: '小麦', plantArea: words }]

// The routes carry no query on purpose of the check: pages that normally get a village id must
// cope without one.
it.for([
  'index',
  'totality/villageProfile/villageProfile',
  'totality/landProfile/landProfile',
  'totality/landProfile/landVillageProfile/landVillageProfile',
  'totality/landProfile/landQuery/landQuery',
  'totality/industryProfile/industryProfile',
  'villageManage/personManage/personManage',
])('shows neither NaN nor undefined on %s if the URL has no query and the service sends texts instead of numbers', async (route, { page }) => {
  platform.answer(zaraService, {
    findCountyLandBasic: () => ({ landSumArea: words, resultsList: [{ landType: '旱地', landArea: words }] }),
    findCountyLandMess: () => ({ ...land, plantlistList: crops, changelistList: [{ villageName: '甲村', landChangeArea: words }] }),
    findVillageLandMess: () => ({ ...land, planttypelistList: crops }),
    findSearchResult: () => ({ landCount: 1, landArea: words, landListList: [{ landArea: words }] }),
    findCountryFarmerImageList: () => ({ farmerimageListList: counts }),
    findCountryVillageAgroImageList: () => ({ villageListList: counts, scaleListList: counts, typeListList: counts }),
  })
  await signIn(page, 'test1', `${GOVERNMENT}/${route}`)
  // Something has to be rendered before the next wait, which would succeed at once on a page that
  // has no placeholders yet.
  await page.locator('.statistic, .chart').first().waitFor()
  // `first()` is looked up again each time, so this ends only when no placeholder is left, not
  // when the first one goes.
  await page.locator('.loaded-wait').first().waitFor({ state: 'detached' })
  // The snapshot includes accessible names, so the values in the labels of charts are checked
  // along with the visible text. A failed load counts as an error too, as it would hide the
  // figures.
  expect(await page.locator('body').ariaSnapshot()).not.toMatch(/NaN|undefined|加载失败/)
})

it('shows each age group\'s number of people under its own name if a village has no entry for one of them', async ({ page }) => {
  // Turns { '18-30': 1 } into a list with the one entry { ageName: '18-30', peopleNum: 1 }; a
  // group left out of the object has no entry at all.
  const village = (villageName: string, groups: Record<string, number>) => ({ villageName, agelistList: Object.entries(groups).map(([ageName, peopleNum]) => ({ ageName, peopleNum })) })
  platform.answer(zaraService, {
    findCountryLineChartList: () => ({ listList: [village('甲村', { '18-30': 1, '46-60': 3, '≥61': 2 }), village('乙村', { '18-30': 4, '46-60': 5 }), village('丙村', { '31-45': 6, '46-60': 7 })] }),
  })
  await signIn(page, 'test1', `${GOVERNMENT}/totality/countyProfile/countyProfile`)
  // Absent groups must appear as 0. For 乙村 the reply lists only 4 and 5; matched by position, the
  // 5 would land under 31-45 instead of 46-60.
  await page.getByRole('img', { name: '甲村：18-30岁1，31-45岁0，46-60岁3，≥61岁2；乙村：18-30岁4，31-45岁0，46-60岁5，≥61岁0；丙村：18-30岁0，31-45岁6，46-60岁7，≥61岁0' }).waitFor()
})

it('shows the sections "位置交通" (transport) and "基础简介" (introduction) of the county\'s overview even if the service sends no texts for them', async ({ page }) => {
  // An empty reply leaves out the texts altogether, yet both headings must still appear.
  platform.answer(zaraService, { findCountryVillageBaseList: () => ({}) })
  await signIn(page, 'test1', `${GOVERNMENT}/index`)
  await sees(page, '土地总面积', '【位置交通】', '【基础简介】')
})
