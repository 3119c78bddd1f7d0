/*
 * Tests how parcels are found, edited and listed, with a county account that searches and an
 * owner's account that edits. Checks read both the page and the platform behind it, and some tests
 * change a stored parcel directly to imitate another user. The first test is one long story: its
 * later searches depend on the grade and crop saved earlier.
 */
import type { Page } from 'playwright-core'
import { parcels, sumArea } from '@platform/zara/land'
import { zaraService } from '@proto/zara/service'
import { choose, chooseDate, expect, field, hold, it, platform, sees, signIn, top } from '../app'

const LAND = '/pages/government/totality/landProfile'
/**
 * Takes the first match because several buttons can share a name, as the two "编辑" on a parcel's
 * page do. The second one is reached with `nth(1)`.
 */
const press = (page: Page, name: string | RegExp) => page.getByRole('button', { name }).first().click()

it('finds a parcel by its crop and grade after the owner has entered them', async ({ page }) => {
  const household = '100201001'
  await signIn(page, 'test1', `${LAND}/landProfile`)
  await page.getByText('土地流转率').waitFor()
  await press(page, '柳湾村')
  await expect.poll(() => platform.lastRequest(zaraService, 'findVillageLandMess')).toMatchObject({ area: '990121100201' })
  const transferred = parcels.all.filter(({ area, isChange }) => area === '990121100201' && isChange)
  // `Number` drops trailing zeros, so a sum of '12.50' would be looked for as 12.5.
  await top(page).locator('.statistic', { hasText: '土地流转面积' }).getByText(`${Number(sumArea(transferred))}`).waitFor()
  await page.goBack()
  await press(page, '查询')
  await choose(page, '行政区域', '青禾镇柳湾村')
  await page.getByLabel('户主编号').fill(household)
  await press(page, '确定')
  await page.getByText('查询结果: 共4条').waitFor()
  await page.getByText('所属村庄：').first().click()
  await page.getByText('贷款信息').waitFor()
  // The county account opened the parcel without `edit=true` and must not be offered any editing.
  expect(await page.getByRole('button', { name: '编辑' }).count()).toBe(0)

  // Opens the same parcel as its owner: the route and its id are taken from the hash of the
  // current URL, without the leading "#".
  await signIn(page, 'test4', `${new URL(page.url()).hash.slice(1)}&edit=true`)
  await press(page, '编辑')
  await choose(page, '地力等级', '五等地')
  await press(page, '保存')
  await page.getByText('编辑成功').waitFor()
  // The first "编辑" belongs to the grade, the second to the crop.
  await page.getByRole('button', { name: '编辑' }).nth(1).click()
  await choose(page, '种植作物', '中药材')
  await press(page, '保存')
  await sees(page, '将修改2021年的种植作物')
  await press(page, '确定')
  await page.getByText('保存成功').waitFor()
  // Adding a crop for an earlier year must not replace the current crop.
  await page.getByRole('button', { name: '编辑' }).nth(1).click()
  await chooseDate(page, '年度', '1999')
  await choose(page, '种植作物', '苹果')
  await press(page, '保存')
  await page.getByText('1999年苹果').waitFor()
  await page.getByText('中药材', { exact: true }).waitFor()
  // From here on the service answers with its own message, which must be shown in place of "保存成功".
  // The apple crop sent below is not stored, so the later search still finds 中药材.
  platform.answer(zaraService, { saveLandPlant: () => ({ message: '已提交村委会核对' }) })
  await page.getByRole('button', { name: '编辑' }).nth(1).click()
  await choose(page, '种植作物', '苹果')
  await press(page, '保存')
  await press(page, '确定')
  await page.getByText('已提交村委会核对').waitFor()

  await signIn(page, 'test1', `${LAND}/landQuery/landQuery`)
  await press(page, '查询')
  await choose(page, '作物种植类型', '中药材')
  await choose(page, '地力等级', '五等地')
  await page.getByLabel('户主编号').fill(household)
  await press(page, '确定')
  await page.getByText('查询结果: 共1条').waitFor()
  // The `s` flag lets the dots span line breaks between the two labels.
  await page.getByText(/地力等级：\s*五等地.*种植作物：\s*中药材/s).waitFor()

  await page.getByPlaceholder('请输入关键词').fill('柳湾村')
  await press(page, '搜索')
  // Waiting for the old count to vanish makes sure that the keyword search has taken effect before
  // conditions are removed.
  await page.getByText('查询结果: 共1条').waitFor({ state: 'hidden' })
  await press(page, '删除条件中药材')
  // With crop and grade gone, four parcels are found again, as in the first search by household.
  await press(page, '删除条件五等地')
  await page.getByText('查询结果: 共4条').waitFor()
})

it('when the user saves a new grade for a parcel, keeps the size that somebody else has entered meanwhile, and shows the grade at once', async ({ page }) => {
  const [parcel] = parcels.all
  await signIn(page, 'test4', `${LAND}/landQuery/landDetail?id=${parcel!.landlId!.value}&edit=true`)
  await press(page, '编辑')
  await choose(page, '地力等级', '五等地')
  // Stands for another user's change, made while the form is open with an unsaved grade.
  parcel!.landArea = { value: '7.77' }
  await press(page, '种植信息表')
  await choose(page, '种植作物', '中药材')
  await press(page, '确认')
  await press(page, '确定')
  // After the crop is saved, the form must have picked up the new size without losing the chosen
  // grade, which is checked at the end.
  await expect.poll(() => field(page, '土地面积').inputValue()).toBe('7.77')
  // This second change happens unseen by the form, so the next save must stop with a message; only
  // pressing again sends the data.
  parcel!.landArea = { value: '8.88' }
  await press(page, '保存')
  await sees(page, '内容有更新，请核对后再操作')
  // Holding the reply keeps the form in its sending state long enough to try typing into it.
  const store = await hold(page, 'updateLandDetailMess')
  await press(page, '保存')
  await expect.poll(() => platform.lastRequest(zaraService, 'updateLandDetailMess')).toBeDefined()
  // The reload is held as well, so the grade seen below cannot come from a fresh reply.
  const release = await hold(page, 'findLandDetailMess')
  // The form is locked while it is sent: later input would look as if it had been saved too.
  await field(page, '土地面积').pressSequentially('9')
  expect(await field(page, '土地面积').inputValue()).toBe('8.88')
  store()
  await field(page, '土地面积').waitFor({ state: 'detached' })
  await sees(page, '五等地')
  release()
  // The stored parcel must have both changes: the other user's 8.88 and this user's grade.
  expect(parcel).toMatchObject({ landArea: { value: '8.88' }, landLevel: '五等地' })
})

it('asks for the maximum size of a parcel if the user enters only a minimum, and keeps the sheet open', async ({ page }) => {
  await signIn(page, 'test1', `${LAND}/landQuery/landQuery`)
  await press(page, '查询')
  await page.getByLabel('土地面积下限').fill('10')
  await press(page, '确定')
  await page.getByText('请填写面积上限').waitFor()
  // The ideographic full stop, as typed on a Chinese keyboard, must be read as a decimal point:
  // "50。5" becomes 50.5.
  await page.getByLabel('土地面积上限').fill('50。5')
  await press(page, '确定')
  await page.getByRole('button', { name: '删除条件10-50.5' }).waitFor()
})

it('keeps the total area of the parcels found when more of them are loaded, even if the service tells it only with the first page', async ({ page }) => {
  const rows = Array.from({ length: 25 }, (_, index) => ({ landId: { value: `${index}` }, landName: `${index}号地` }))
  platform.answer(zaraService, {
    // The first page brings 20 rows with the count and the area. The second brings the other 5
    // without either, so taking totals from the latest reply would lose them.
    findSearchResult: ({ curPage }) => curPage === 1 ? { landListList: rows.slice(0, 20), landCount: 25, landArea: '90' } : { landListList: rows.slice(20) },
  })
  await signIn(page, 'test1', `${LAND}/landQuery/landQuery`)
  // Reaching the last row of the first page triggers loading of the second.
  await page.getByText('19号地').scrollIntoViewIfNeeded()
  await page.getByText('24号地').waitFor()
  await sees(page, '25块', '90亩')
})

it('shows neither 0 nor the figures of the previous search if loading has failed', async ({ page, allowedErrors }) => {
  allowedErrors.push(/UNAVAILABLE/)
  // A locator is looked up anew at each use, so this one serves both failures.
  const retry = page.getByRole('button', { name: '加载失败，点击重试' })
  platform.trouble('findCountyLandMess', 14)
  await signIn(page, 'test1', `${LAND}/landProfile`)
  await retry.waitFor()
  expect(await page.getByText(/0[亩%]/).count()).toBe(0)
  await retry.click()
  await page.getByText('土地流转率').waitFor()

  await press(page, '查询')
  await press(page, '确定')
  // A successful search comes first, so that there are old figures which the failed one could
  // wrongly leave on the page.
  await page.getByText(/查询结果: 共[1-9]/).waitFor()
  platform.trouble('findLandByKey', 14)
  await page.getByPlaceholder('请输入关键词').fill('柳湾村')
  await press(page, '搜索')
  await retry.waitFor()
  expect(await page.getByText(/查询结果|总地块数/).count()).toBe(0)
})
