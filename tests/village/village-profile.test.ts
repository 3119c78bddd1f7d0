/*
 * Tests the profile of a village, with its texts, photos and facilities, and the pages that people
 * reach from the home screen. The profile and the facilities have separate forms, and the second
 * opens from within the first, so several tests save one while the other is still open. Where a
 * test needs full control, it answers the calls from a local `stored` object and changes that
 * object to act as another user. The last request, or the stored data, then shows what was really
 * saved.
 */
import type { Page } from 'playwright-core'
import { imageCategory } from '@codes/zara'
import { areaName, villageId } from '@platform/county'
import { accounts } from '@platform/users'
import { photos } from '@platform/zara/villages'
import { oauthUserService } from '@proto/oauth-user/service'
import { zaraService } from '@proto/zara/service'
import { comeBackLater, expect, field, fill, givePicture, hold, it, onTop, platform, press, sees, signIn, text, top } from '../app'

const village = '990121100201'
/**
 * The name is encoded because it is part of an address.
 */
const profile = `/pages/government/villageManage/profile/profile?areaid=${village}&name=${encodeURIComponent('柳湾村')}`
/**
 * Reads the photos anew at each call, so a test can compare the state before and after a save.
 */
const stored = () => photos.where({ area: village }).all.map(photo => photo.imgSrc)

async function openForm(page: Page) {
  await press(page, '编辑')
  await page.getByRole('heading', { name: '编辑' }).waitFor()
}

it('keeps the photos of a village when its profile is saved, even if they failed to load at first', async ({ page, allowedErrors }) => {
  allowedErrors.push(/findCountryVillageImageList|UNAVAILABLE|网络/)
  const before = stored()
  platform.trouble('findCountryVillageImageList', 14, 2)
  await signIn(page, 'test3', profile)
  await onTop(page, '加载失败').waitFor()
  await openForm(page)

  // The form sends the complete list of photos, so it cannot be saved before they are loaded.
  await onTop(page, '加载失败').waitFor()
  // The failure message is already visible, so the missing button is not just a form that is still
  // loading.
  expect(await page.getByRole('button', { name: '保存' }).count()).toBe(0)
  await press(page, '加载失败，点击重试')
  await field(page, '基础简介').fill('柳湾村盛产苹果。')
  await press(page, '保存')
  await onTop(page, '柳湾村盛产苹果。').waitFor()
  // The order counts as well as the content: saving a text must leave the photos exactly as they
  // were.
  expect(stored()).toEqual(before)
})

// Runs the same steps twice, with and without a lost reply. Both runs must end with the same
// photos.
for (const isLost of [false, true]) {
  it(`hides a removed photo at once, and does not restore it with the next save${isLost ? ', even after a lost reply' : ''}`, async ({ page, allowedErrors }) => {
    const before = stored()
    await signIn(page, 'test3', profile)
    await page.getByRole('button', { name: /村容村貌照片/ }).nth(3).waitFor()
    await openForm(page)
    // The first button belongs to the cover picture, so the second one removes the first photo of
    // the village, `before[0]`.
    await page.getByRole('button', { name: '删除' }).nth(1).click()
    if (isLost) {
      allowedErrors.push(/UNAVAILABLE|Gateway Timeout/)
      platform.trouble('updateCountryVillageBase', 'lost')
    }
    await press(page, '保存')
    await page.getByRole('heading', { name: '村情概况' }).waitFor()
    // With one of four photos gone, the others move up and there is no fourth one any more. An
    // outdated copy of the list would still show it.
    await page.getByRole('button', { name: /村容村貌照片4/ }).waitFor({ state: 'detached' })

    // Saves again without a change. The form sends all photos, so an old list would bring the
    // removed one back.
    await openForm(page)
    await press(page, '保存')
    await page.getByRole('heading', { name: '村情概况' }).waitFor()
    expect(stored()).toEqual(before.filter(photo => photo !== before[0]))
  })
}

it('edits the numbers of facilities in a village, and hides facilities without a number in the profile', async ({ page }) => {
  await signIn(page, 'test3', profile)
  await onTop(page, '路灯').waitFor()
  await openForm(page)
  // Text that is not saved yet. It must survive the visit to the facilities form and the reload
  // that follows.
  await field(page, '基础简介').fill('写到一半')
  await press(page, '编辑')
  // An empty field means that no number is known, and the profile then leaves the facility out.
  await field(page, '路灯').fill('')
  await field(page, '公交站').fill('7')
  await press(page, '保存')
  await onTop(page, '7个').waitFor()
  expect(await field(page, '基础简介').inputValue()).toBe('写到一半')

  await press(page, '编辑')
  await field(page, '公交站').fill('8')
  await press(page, '保存')
  await sees(page, '编辑成功')
  // Holds back the profile that the form loads again after the facilities were saved.
  const release = await hold(page, 'findMoodProfile')
  await onTop(page, '人文历史').waitFor()
  // The profile form is still reloading, because the facilities were saved. The app must save the form after the reload, without a second tap.
  await press(page, '保存')
  release()
  await sees(page, '保存成功')
  await expect.poll(() => onTop(page, '路灯').count()).toBe(0)
  await onTop(page, '8个').waitFor()
})

/** Saves a form of which another user has changed the record. */
async function saveChanged(page: Page) {
  await press(page, '保存')
  await sees(page, '内容有更新，请核对后再操作')
  // The first tap only showed that the record has changed. The second one confirms the updated
  // form.
  await press(page, '保存')
}

it('keeps the changes that other users have saved while the forms were open', async ({ page }) => {
  // The replies return this same object, so a later assignment to it acts like a change by another
  // user.
  const stored = { basicInfo: '简介', historyInfo: '历史', stationCount: 1, schoolCount: 1, villageIduuid: villageId(village) }
  const resultsList: object[] = []
  platform.answer(zaraService, { findMoodProfile: () => stored, findCountryVillageImageList: () => ({ resultsList }) })
  await signIn(page, 'test3', profile)
  await page.getByText('历史', { exact: true }).waitFor()
  await openForm(page)
  await field(page, '基础简介').fill('柳湾村盛产苹果。')
  // Changes one field of each form while the profile form is open: the history and the number of
  // stations.
  Object.assign(stored, { historyInfo: '新的历史', stationCount: 2 })
  await press(page, '编辑')
  await field(page, '路灯').fill('7')
  // Comes after the facilities form was opened, so its next save must notice the change.
  stored.schoolCount = 2
  await saveChanged(page)
  await onTop(page, '人文历史').waitFor()
  await expect.poll(() => field(page, '人文历史').inputValue()).toBe('新的历史')
  // The request combines the user's 7 street lights with the stations and schools that others have
  // changed. An outdated form would have sent 1 for both.
  expect(platform.lastRequest(zaraService, 'updateCountryVillageFacilities')).toMatchObject({ stationCount: 2, streetlightCount: 7, schoolCount: 2 })
  // Adds a photo just before the profile is saved, so this form has to announce a change too.
  resultsList.push({ imageCategory: imageCategory.village, imgSrc: 'gate' })
  await saveChanged(page)
  await sees(page, '保存成功')
  expect(platform.lastRequest(zaraService, 'updateCountryVillageBase')).toMatchObject({ basicInfo: '柳湾村盛产苹果。', historyInfo: '新的历史', rmImages: 'gate' })
})

it('does not restore photos that were removed or replaced on another phone', async ({ page, allowedErrors }) => {
  allowedErrors.push(/Failed to load resource/)
  const stored = { picUrl: 'old', villageIduuid: villageId(village) }
  const photo = (category: string, imgSrc: string) => ({ imageCategory: category, imgSrc })
  // The replies read this variable at each call, so assigning a new array changes what the app
  // gets next.
  let resultsList = [photo(imageCategory.village, 'gate'), photo(imageCategory.village, 'square'), photo(imageCategory.honour, 'medal')]
  platform.answer(zaraService, {
    findMoodProfile: () => stored,
    findCountryVillageImageList: () => ({ resultsList }),
    updateCountryVillageBase({ rmImages }) {
      // Keeps the value of `rmImages` as the source of one photo, which is enough for this test.
      resultsList = [photo(imageCategory.village, rmImages)]
      return { code: '200' }
    },
  })
  await signIn(page, 'test3', profile)
  await openForm(page)
  const remove = top(page).getByRole('button', { name: '删除图片' })
  // The buttons follow the order cover, `gate`, `square`, `medal`, so index 3 removes `medal`.
  await remove.nth(3).click()
  await press(page, '编辑')
  await field(page, '路灯').fill('7')
  stored.picUrl = 'new'
  // The other phone removes `gate`, the first entry, shortly after it has replaced the cover.
  resultsList = resultsList.slice(1)
  await press(page, '保存')
  await onTop(page, '人文历史').waitFor()

  // Two pictures are left: the new cover and `square`. The user has removed `medal`, and the other phone `gate`.
  await expect.poll(() => remove.count()).toBe(2)
  await givePicture(page, () => top(page).getByRole('button', { name: '添加图片' }).first().click())
  await press(page, '确定')
  // The third picture is the new one. Waiting for it makes sure that the save includes it.
  await expect.poll(() => remove.count()).toBe(3)
  await press(page, '保存')
  await sees(page, '保存成功')
  // The pattern allows `square` and exactly one more picture, so `gate` has not come back. The
  // empty `ryImages` shows the same for `medal`.
  expect(platform.lastRequest(zaraService, 'updateCountryVillageBase')).toMatchObject({ picUrl: 'new', rmImages: expect.stringMatching(/^square,[^,]+$/), ryImages: '' })
})

it('names what the user has removed from a village\'s profile, but the service has kept', async ({ page, allowedErrors }) => {
  allowedErrors.push(/Failed to load resource/)
  const stored = { picUrl: 'cover', basicInfo: '简介', historyInfo: '历史', rewardInfo: '文明村', stationCount: 5, villageIduuid: villageId(village) }
  const resultsList = [{ imageCategory: imageCategory.village, imgSrc: 'gate' }, { imageCategory: imageCategory.honour, imgSrc: 'medal' }]
  platform.answer(zaraService, {
    findMoodProfile: () => stored,
    findCountryVillageImageList: () => ({ resultsList }),
    // Stores only the introduction and reports success, so whatever else the user removes stays in
    // the record.
    updateCountryVillageBase({ basicInfo }) {
      stored.basicInfo = basicInfo
      return { code: '200' }
    },
    updateCountryVillageFacilities({ streetlightCount }) {
      Object.assign(stored, { streetlightCount })
      return {}
    },
  })
  await signIn(page, 'test3', profile)
  await openForm(page)
  // The cover, one photo of the village and one of an honour make three pictures. Waiting for 2, 1
  // and 0 keeps a tap from hitting a button that is about to disappear.
  for (const count of [2, 1, 0]) {
    await top(page).getByRole('button', { name: '删除图片' }).first().click()
    await expect.poll(() => top(page).getByRole('button', { name: '删除图片' }).count()).toBe(count)
  }
  // The message also comes when the user tries again. The second time, they restore the old introduction.
  for (const introduction of ['柳湾村盛产苹果。', '简介']) {
    await fill(page, { 基础简介: introduction, 人文历史: '' })
    await press(page, '保存')
    // Names only what the user has removed. The text 文明村 is also unchanged, but the user did not
    // touch it.
    await sees(page, '轮播图片、村容村貌、人文历史、荣誉风采照片未能更改，其余内容已保存')
    // The message must go away first, or the next round could mistake it for its own.
    await text(page, '未能更改').waitFor({ state: 'hidden' })
  }
  await press(page, '编辑')
  await fill(page, { 公交站: '', 路灯: '7' })
  await press(page, '保存')
  await sees(page, '公交站未能更改，其余内容已保存')
  expect(stored).toMatchObject({ basicInfo: '简介', streetlightCount: 7 })
})

it('opens the notices and the news from the home screen for a villager', async ({ page }) => {
  await signIn(page, 'test4')
  await press(page, '查看更多')
  await onTop(page, '柳湾村停水检修通知').waitFor()
  await page.getByPlaceholder('请输入关键词').fill('护林防火')
  await press(page, '搜索')
  // The old notices must be gone before the next tap, which is meant for a result of the search.
  await onTop(page, '停水检修').first().waitFor({ state: 'detached' })
  await onTop(page, '护林防火公告').first().click()
  await onTop(page, '具体安排').waitFor()

  await page.goBack()
  await page.goBack()
  await top(page).getByRole('button', { name: '乡村资讯' }).first().click()
  await onTop(page, '发布时间：').waitFor()
})

it('removes the tiles for which the user has lost the permission during a long absence', async ({ page }) => {
  await signIn(page, 'test3', '/pages/government/villageManage/villageManage')
  await sees(page, '村情概况', '人员管理')
  // Leaves the user with one permission. The tiles are already on screen, so only a fresh check on
  // their return can remove one.
  platform.answer(oauthUserService, { userPerms: () => ({ permNameList: ['qelt:person_manager:menu'] }) })
  await comeBackLater(page)
  await text(page, '村情概况').waitFor({ state: 'detached' })
  // The tile that remains must still work after the update.
  await press(page, '人员管理')
  await sees(page, '人员查询')
})

it('shows a villager their own village, even if it is not a pilot village and they have no real-name record', async ({ page }) => {
  const villager = accounts.all.find(({ areaCode }) => areaName(areaCode) === '平川村')!
  // An empty reply stands for a user without a real-name record.
  platform.answer(zaraService, { isPersonMessage: () => ({}) })
  await signIn(page, villager.userName, '/pages/government/villageManage/villageManage')
  await press(page, '村情概况')
  await page.getByRole('heading', { name: '平川村-村情概况' }).waitFor()
})

// Each row is passed as one array. Its first entry serves only for the title of the test, so the
// function skips it.
it.for([
  ['county leader', 'test1', '县域概况', 'Wenlo县'],
  ['town head who lives in another town', 'test2', '镇情概况', '青禾镇'],
])('shows a %s the details behind the figures of their area', async ([, account, tile, area], { page }) => {
  await signIn(page, account!, '/pages/user/user')
  await onTop(page, '已认证').waitFor()
  await press(page, '首页', 'tab')
  await press(page, '乡村治理')
  await top(page).getByRole('button', { name: area }).waitFor()
  await page.goBack()
  await press(page, tile!)
  await onTop(page, `${area}位于`).first().waitFor()
  for (const [block, title, name] of [
    ['【人口】', '试点村-人口详情', '总人口'],
    ['【土地】', '试点村--土地详情', '土地总面积'],
    ['【村集体经济合作社】', '试点村-村集体经济合作社', '股份总数'],
    ['【产业经营】', '试点村-产业经营详情', ''],
  ]) {
    const figure = top(page).locator('.statistic').filter({ hasText: name })
    // Read before the tap, while the overview is still on top. The last block has an empty name,
    // so `value` stays empty as well.
    const value = name && await figure.locator('strong').textContent()
    await page.getByRole('button', { name: block }).click()
    await page.getByRole('heading', { name: title, exact: true }).waitFor()
    // The page with the details must repeat the figure from the overview. Without a figure, the
    // heading is the only check.
    if (value)
      await figure.filter({ hasText: value }).waitFor()
    await page.goBack()
  }
})
