/*
 * Breaks the connection, the service or the phone's storage on purpose, and checks what the user
 * reads and how they get on afterwards. Faults come from the browser context going offline, from
 * `platform.trouble`, which makes a named service method fail, and from page scripts that tamper
 * with the storage. A fault that must hit the start of the app is set before `signIn`; one that
 * must hit a loaded page comes after a wait that proves the page is there. Error messages that a
 * test provokes have to be covered by its `allowedErrors`.
 */
import { articleCategory } from '@codes/cms'
import { oauthUserService } from '@proto/oauth-user/service'
import { describe } from 'vitest'
import { expect, it, platform, press, signIn } from '../app'

describe('when something fails', () => {
  it.extend({ allowedErrors: [/./] })('reports that a page cannot open while the phone is offline, and opens it on retry when the phone is online again', async ({ page }) => {
    await signIn(page, 'test3')
    await page.getByText('乡村资讯').first().waitFor()
    // The home screen must have finished locating the phone, or going offline would also interrupt
    // that step and not only the opening of the page.
    await page.getByText('定位中').waitFor({ state: 'hidden' })

    await page.context().setOffline(true)
    await page.getByText('乡村治理').click()
    await page.getByText('页面打开失败，请检查网络').waitFor()

    await page.context().setOffline(false)
    await page.getByRole('button', { name: '重试' }).click()
    await page.getByText('村规民约').first().waitFor()
  })

  it.extend({ allowedErrors: [/./] })('shows the dialog that confirms a sign-out even while the phone is offline', async ({ page }) => {
    await signIn(page, 'test4', '/pages/user/user')
    await page.getByText('已认证').waitFor()
    await page.context().setOffline(true)
    await press(page, '退出登录')
    await press(page, '取消')
  })

  it.extend({ allowedErrors: [/./] })('does not ask a verified villager to verify their real name again when the name fails to load', async ({ page }) => {
    const tile = page.getByRole('button', { name: '村集体合作社' })
    platform.trouble('isPersonMessage', 14, 1000)
    await signIn(page, 'test4')
    await tile.click()
    await page.getByText('实名信息获取失败，请重试').waitFor()

    // The count 0 ends the fault that was set with 1000 above, so the next tap on the tile can get
    // its answer.
    platform.trouble('isPersonMessage', 14, 0)
    await tile.click()
    // `\W+` spans whatever punctuation stands between key and value, so both `"isNull":true` and
    // an escaped `\"isNull\":true` match. The wait has to come before the count below, because
    // `count()` does not wait and would find nothing too early.
    await page.waitForFunction(() => /isNull\W+true/.test(localStorage.getItem('app:userInfo')!))
    expect(await page.getByText('请先实名认证').count()).toBe(0)
  })

  it.extend({ allowedErrors: [/./] }).for([
    ['without a connection', 'userInfo', 14],
    ['while the service lacks a method', 'userInfo', 12],
    ['while the service has lost its database', 'userInfo', 13],
    ['while a new release is being installed and the user is refused their permissions', 'userPerms', 7],
  ] as const)('keeps the user signed in when the app is opened %s', async ([, method, status], { page }) => {
    platform.trouble(method, status)
    await signIn(page, 'test4')
    await page.getByText('页面打开失败，请检查网络').waitFor()
    // The fault was set without a count and is used up by now: the retry works although nothing
    // lifts it.
    await page.getByRole('button', { name: '重试' }).click()
    await page.getByText('我的补贴').waitFor()
  })

  it.extend({ allowedErrors: [/./] }).for([
    ['a damaged reply', 'damaged'],
    ['a failed call', 14],
  ] as const)('shows an error in one block of the home screen after %s, and the other blocks as usual', async ([, trouble], { page }) => {
    // The filter limits the fault to requests for the notices, so other blocks that call the same
    // method still get their articles.
    platform.trouble('findCmsArticlePage', trouble, { categoryId: articleCategory.notices })
    await signIn(page, 'test4')
    await page.getByText('乡村资讯').first().waitFor()
    await page.getByText('加载失败，点击重试').click()
    await page.getByText('柳湾村停水检修通知').waitFor()
  })

  it.extend({ allowedErrors: [/./] })('loads the options of form fields again if the home screen could not load them', async ({ page }) => {
    // The first 14 says how the call fails, the second how often.
    platform.trouble('findDictionary', 14, 14)
    await signIn(page, 'test3')
    await page.waitForLoadState('networkidle')
    await page.getByText('乡村治理').click()
    await page.getByText('村情概况').waitFor()
    await page.goBack()
    await page.waitForLoadState('networkidle')
    // Only the part after `#` changes, so the app is not restarted and has to fetch the missing
    // options by itself.
    await page.goto('/#/pages/government/villageManage/personManage/personDetail/personEdit')
    await page.getByText('学历').click()
    await page.getByRole('option', { name: '高中' }).waitFor()
  })

  it.extend({ allowedErrors: [/./] })('opens the area picker of a loaded page while the phone is offline', async ({ page }) => {
    await signIn(page, 'test1', '/pages/government/villageManage/villageManage')
    await page.getByText('村规民约').first().waitFor()
    await page.waitForLoadState('networkidle')
    await page.context().setOffline(true)
    await page.locator('.pick').click()
    await page.getByRole('button', { name: '东坡村', exact: true }).waitFor()
  })

  it('reports that a draft is not saved if the storage of the phone is full', async ({ page, allowedErrors }) => {
    allowedErrors.push(/本机存储不可用/)
    await signIn(page, 'test4', '/packages/tavlo-xccs-app/pages/ruralMarket/release/release')
    // Both `localStorage` and `sessionStorage` inherit from this prototype, so neither can be
    // written from here on. The sign-in above still needs a working storage.
    await page.evaluate(() => Storage.prototype.setItem = () => {
      throw new Error('QuotaExceededError')
    })
    await press(page, '存草稿')
    await page.getByText('草稿保存失败').waitFor()
  })

  it('shows a message for a tile whose page does not exist', async ({ page }) => {
    platform.answer(oauthUserService, { userMenus: () => ({ resultsList: [{ resourceKey: 'visitor', url: 'pages/nowhere' }] }) })
    await signIn(page, 'test4')
    await page.getByText('乡村旅游').click()
    await page.getByText('功能开发中').waitFor()
    expect(page.url()).toContain('#/pages/index')
  })

  it.extend({ allowedErrors: [/./] })('starts although values in the storage are damaged', async ({ page }) => {
    await signIn(page, 'test4')
    await page.getByText('我的补贴').waitFor()
    // The string is cut off inside a JSON key, so `JSON.parse` throws on it. Damage to these four
    // values must not cost the user their sign-in, whereas a damaged token below leads to the
    // sign-in form.
    await page.evaluate(() => ['personDict', 'userInfo', 'collectiveList', 'areaCode'].forEach(key => localStorage.setItem(`app:${key}`, '{"half')))
    await page.reload()
    await page.getByText('我的补贴').waitFor()
    // Wait for all calls to end before damaging the token: a call that found it damaged would restart the app before the test does.
    await page.waitForLoadState('networkidle')

    await page.evaluate(() => localStorage.setItem('app:Tavlo-Token', '"not a token'))
    await page.reload()
    await page.getByPlaceholder('请输入手机号').waitFor()
  })
})
