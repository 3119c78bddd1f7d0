/*
 * Checks the home screen: which tiles a role sees, how the app reacts when it gets no position,
 * and how the super-administrator switches roles. Many tests turn on timing, so they hold back a
 * reply or a position, let the user act, release it and then check that the late result does no
 * harm. To prove that something does not happen, they first wait for a sign that the app has
 * handled the event, or let some time pass with `elapse`.
 */
import type { Route } from 'playwright-core'
import { articles } from '@platform/articles'
import { zaraService } from '@proto/zara/service'
import { describe } from 'vitest'
import { elapse, expect, hold, it, platform, press, sees, signIn, text } from '../app'

/**
 * Covers the tiles on each page of the menu, including pages that are not swiped into view.
 */
const titles = 'section:first-of-type .van-swipe-item button'

describe('home', () => {
  // A row holds a label, the account, tiles that must be there and tiles that must not.
  it.for([
    ['a villager', 'test4', ['我的补贴', '乡村治理', '担保贷款'], ['驾驶舱', '县域概况']],
    ['a village head', 'test3', ['县域概况', '乡村治理'], ['驾驶舱']],
    ['a town head', 'test2', ['驾驶舱', '镇情概况'], ['县域概况']],
    ['a county leader', 'test1', ['驾驶舱', '县域概况'], []],
  ] as const)('shows %s only the tiles of their role', async ([, account, shown, hidden], { page }) => {
    await signIn(page, account)
    // `allTextContents` does not wait, so the first expected tile has to appear before the titles
    // are read.
    await page.getByText(shown[0]).waitFor()
    const tiles = (await page.locator(titles).allTextContents()).map(title => title.trim())
    expect(tiles).toEqual(expect.arrayContaining([...shown]))
    expect(tiles.filter(tile => (hidden as readonly string[]).includes(tile))).toEqual([])
    // A menu page holds eight tiles.
    expect(await page.locator('section:first-of-type .van-swipe-item').count()).toBe(Math.ceil(tiles.length / 8))
  })

  it('does not open the page of a tile after the user has cancelled the loading with the back key', async ({ page }) => {
    const held: Route[] = []
    // Keeps the requests unanswered, so that the loading mask stays until the user goes back.
    // `void` drops the number that `push` returns.
    await page.route('**/isPersonMessage', route => void held.push(route))
    await signIn(page, 'test4')
    await sees(page, '我的补贴')
    await page.goto('/#/pages/home')
    await page.locator('.page-below').waitFor({ state: 'attached' })
    await press(page, '村集体合作社')
    const mask = page.locator('.loading-mask')
    await mask.waitFor()
    await page.goBack()
    await mask.waitFor({ state: 'detached' })
    await Promise.all(held.map(route => route.continue()))
    // The late reply has been handled once its result is in the stored user data. Checking the
    // address earlier would prove nothing.
    await page.waitForFunction(() => /isNull\W+true/.test(localStorage.getItem('app:userInfo')!))
    await elapse(page, 500)
    expect(page.url()).toContain('#/pages/home')
  })

  it('does not ask for access to the location after the user has left the home screen', async ({ page, allowedErrors }) => {
    allowedErrors.push(/use-place|PositionError/)
    await page.addInitScript(() => {
      const lost = new Promise(resolve => Object.assign(window, { losePosition: resolve }))
      // Withholds the answer until the test calls `losePosition`, and then reports code 1, a
      // denied permission.
      navigator.geolocation.getCurrentPosition = (_, fail) => void lost.then(() => fail!({ code: 1 } as GeolocationPositionError))
    })
    await signIn(page, 'test4')
    await press(page, '乡村治理')
    await sees(page, '村情概况')
    await page.evaluate('losePosition()')
    // The home screen now lies below another page, so the text only has to be attached, not
    // visible. It shows that the failure has arrived before the dialog is counted.
    await page.getByText('未定位').waitFor({ state: 'attached' })
    expect(await text(page, /需要获取您的位置/).count()).toBe(0)
  })

  it('asks the user to turn on the location service only if it may be off, and looks for the place again when they are back', async ({ page, allowedErrors }) => {
    allowedErrors.push(/use-place|PositionError/)
    await page.addInitScript(() => {
      navigator.geolocation.getCurrentPosition = (found, fail) => {
        // The code lives in `sessionStorage` because that survives the reload: 3 (timeout) is the
        // default, 1 means denied, and 0 means that the position is found.
        const code = Number(sessionStorage.getItem('failure') ?? 3)
        return code ? fail!({ code } as GeolocationPositionError) : found({ coords: { latitude: 39.9, longitude: 116.4 } } as GeolocationPosition)
      }
    })
    await signIn(page, 'test4')
    await sees(page, '未定位')
    await elapse(page)
    expect(await page.getByRole('dialog').count()).toBe(0)

    await page.evaluate(() => sessionStorage.setItem('failure', '1'))
    await page.reload()
    await press(page, '去设置')
    await page.evaluate(() => sessionStorage.setItem('failure', '0'))
    // Imitates the return from the phone's settings, which the app notices by this event.
    await page.evaluate(() => document.dispatchEvent(new Event('visibilitychange')))
    await sees(page, /市-.*县/)
  })

  it('removes image maps from an article, because their links would open in place of the app', async ({ page }) => {
    const [article] = articles.where({ categoryId: '3' }).all
    // The area with shape `default` covers the whole picture, so a tap anywhere on it would follow
    // the link.
    article!.articleDetail = '<p>正文</p><img usemap="#m" src="./static/logo.png"><map name="m"><area shape="default" href="https://example.org"></map>'
    await signIn(page, 'test4', `/pages/government/villageManage/notice/detail?id=${article!.articleId}`)
    await page.getByText('正文', { exact: true }).waitFor()
    expect(await page.locator('article [href]').count()).toBe(0)
  })

  it('lets the super-administrator switch to another role and back', async ({ page }) => {
    let asked = 0
    // Counts from before the sign-in, so that the first loading of the permissions is included.
    page.on('request', request => request.url().endsWith('/userPerms') && asked++)
    await signIn(page, 'admin')
    await page.getByText('县域概况').waitFor()
    for (const [role, tile] of [['镇长', '镇情概况'], ['管理者', '县域概况']]) {
      await press(page, '切换身份')
      await page.getByRole('radio', { name: role }).click()
      await press(page, '确认')
      await page.getByText(tile!).waitFor()
    }
    await page.getByText('乡村治理').click()
    await page.getByText('人员管理').waitFor()
    // The app loads the permissions at the start and after each of the two switches, but not again for each component that checks one.
    expect(asked).toBe(3)
  })

  it('opens no page after a switch of role until the permissions of the new role are loaded', async ({ page }) => {
    await signIn(page, 'admin')
    await page.getByText('县域概况').waitFor()
    // Set after the first permissions have arrived, so only the request that follows the switch is
    // held back.
    const release = await hold(page, 'userPerms')
    await press(page, '切换身份')
    await page.getByRole('radio', { name: '村民' }).click()
    await press(page, '确认')
    // The old tile is gone, so the new role is already in effect while its permissions are still
    // missing.
    await page.getByText('县域概况').waitFor({ state: 'detached' })
    await page.getByText('乡村治理').click()
    await elapse(page)
    expect(page.url()).toContain('/pages/index')
    release()
    // There is no second tap: the one made during the wait has to open the page once the
    // permissions are there.
    await sees(page, '村情概况')
  })

  it('switches the role although the reply is lost', async ({ page, allowedErrors }) => {
    allowedErrors.push(/504|updateUserRole|网络|服务|RoleSwitch/)
    await signIn(page, 'admin')
    platform.trouble('updateUserRole', 'lost')
    await press(page, '切换身份')
    await page.getByRole('radio', { name: '镇长' }).click()
    await press(page, '确认')
    await sees(page, '角色切换成功!')
    // The role is already switched, so selecting another one now must have no effect.
    await page.getByRole('radio', { name: '村民' }).click()
    // `force` skips Playwright's check that the button can be clicked, which a loading button
    // might not pass.
    await page.locator('.van-button--loading').click({ force: true })
    await sees(page, '镇情概况')
    // The last request still asks for the first choice, 镇长, so the later tap has sent nothing.
    expect(platform.lastRequest(zaraService, 'updateUserRole')).toMatchObject({ value: 'towns' })
  })

  it('lets the user open the list of roles again after the service has refused to switch the role', async ({ page, allowedErrors }) => {
    allowedErrors.push(/updateUserRole|PERMISSION_DENIED|RoleSwitch/)
    await signIn(page, 'admin')
    platform.trouble('updateUserRole', 7)
    await press(page, '切换身份')
    await page.getByRole('radio', { name: '村民' }).click()
    await press(page, '确认')
    await page.getByText('切换失败，请重试').waitFor()
    await press(page, '取消')
    // The last press is the check itself: it needs the button to be usable again after the
    // refusal.
    await press(page, '切换身份')
  })
})
