/*
 * Checks that the app survives failed and slow requests: at its start, while it renews the token,
 * when it opens a page and when it sends a form. The tests block files with `page.route`, or calls
 * with `platform.trouble`, and then look for a retry that works or for input that is still there.
 * Several wait for `networkidle` before they block anything, so that the failure hits the step
 * under test and not a request left over from the previous one.
 */
import type { Page } from 'playwright-core'
import { describe } from 'vitest'
import { it as anyTest, expect, platform, press, signIn } from '../app'

/**
 * The failures here are deliberate and cause many different errors, so this variant of `it`
 * accepts any error text.
 */
const it = anyTest.extend({ allowedErrors: [/./] })
const PERSON = '/pages/government/villageManage/personManage'

/** Sets the phone's clock to a time when the token has expired, so that the next call has to renew it. */
function expireToken(page: Page) {
  // Relies on the token living for less than 30 days. `setSystemTime` moves the clock without
  // firing the timers in between.
  return page.clock.setSystemTime(Date.now() + 30 * 24 * 3600_000)
}

describe('on a bad connection', () => {
  // Even 200 and 401, which look like an accepted and a refused renewal, must not sign the user
  // out, as the answer is not the service's own.
  it.for([200, 401, 429, 502, 503])('keeps the user signed in when a gateway, not the service, answers the renewal of the token with HTTP status %i', async (http, { page }) => {
    await signIn(page, 'test3')
    await page.getByText('乡村资讯').first().waitFor()
    await page.waitForLoadState('networkidle')
    platform.trouble('refreshToken', { http }, Infinity)
    await expireToken(page)
    // The reload makes the app start with the expired token, so it needs the renewal before it can
    // show the home screen.
    await page.reload()
    await page.getByText('页面打开失败，请检查网络').waitFor()

    platform.trouble('refreshToken', { http }, 0)
    await press(page, '重试')
    await page.getByText('乡村资讯').first().waitFor()
  })

  // Each row has a pattern for the file and the delay before its request is aborted. The
  // stylesheet appears twice, so that its failure is tested both at once and late.
  it.for([
    ['settings.js', 0],
    ['{lost-file,settings}.js', 0],
    ['assets/rolldown-runtime-*.js', 0],
    ['assets/index-*.js', 0],
    ['assets/index-*.css', 0],
    ['assets/index-*.css', 1500],
  ] as const)('offers only to try again if %s fails to load at the start of the app, after %i ms', async ([file, delay], { page }) => {
    await page.route(`**/${file}`, route => setTimeout(() => route.abort(), delay))
    await page.goto('/')
    await page.getByText('打开失败，请检查网络').waitFor()
    // No page of the app may exist behind the message.
    expect(await page.locator('.page-host').count()).toBe(0)
    // Has to come before the retry, which would otherwise fail in the same way.
    await page.unrouteAll()
    await page.getByRole('button', { name: '重试' }).click()
    await page.getByPlaceholder('请输入手机号').waitFor()
  })

  it('keeps what the user has typed if files fail to load that browsers or gateways have added to the page', async ({ page }) => {
    await page.goto('/')
    const phone = page.getByPlaceholder('请输入手机号')
    await phone.fill('13800000000')
    // Both files have names like those of the app, `settings.js` and a stylesheet in `assets`, but
    // come from other hosts. A check by name alone would take them for the app's own and replace
    // the page, and the typed number would be lost.
    await page.evaluate(async () => {
      const script = Object.assign(document.createElement('script'), { src: 'https://gateway.test/settings.js' })
      const style = Object.assign(document.createElement('link'), { rel: 'stylesheet', href: 'https://extension.test/assets/dark.css' })
      for (const element of [script, style]) {
        // The listener is attached before the element is added, so the error cannot be missed, and
        // waiting for it ensures that the app has had its chance to react.
        const hasFailed = new Promise(resolve => element.addEventListener('error', resolve))
        document.head.append(element)
        await hasFailed
      }
    })
    expect(await phone.inputValue()).toBe('13800000000')
  })

  it('says that the phone is too old if its web view cannot read the app, and hides the splash screen', async ({ page }) => {
    // Runs before the scripts of the page on each load. It removes `WeakRef` to imitate an old web
    // view, and replaces the native bridge by a function that writes the plugin and method it is
    // asked for into the title, here 'SplashScreen.hide'.
    await page.addInitScript(() => {
      Reflect.deleteProperty(window, 'WeakRef')
      Object.assign(window, { Capacitor: { isNativePlatform: () => false, nativePromise: (...call: string[]) => document.title = call.join('.') } })
    })
    // The body is not valid JavaScript, as new syntax would be to an old browser. It is served
    // once, so the reload gets the real file.
    await page.route('**/assets/index-*.js', route => route.fulfill({ contentType: 'text/javascript', body: 'newer syntax' }), { times: 1 })
    await page.goto('/')
    await page.getByText('手机系统太旧').waitFor()
    expect(await page.title()).toBe('SplashScreen.hide')
    // A web view that can read the app may run it, however old it is.
    await page.reload()
    // `WeakRef` is missing after the reload too, so its absence alone must not lock the user out.
    await page.getByPlaceholder('请输入手机号').waitFor()
  })

  it('sends a form without loading more files of the app', async ({ page }) => {
    await signIn(page, 'test3', `${PERSON}/groupMange/groupMange`)
    await page.getByText('编辑').first().waitFor()
    await page.waitForLoadState('networkidle')
    // From now on each script or stylesheet that the app still asks for is missing, so the dialog
    // and the sending must already be loaded.
    await page.route('**/assets/*.{js,css}', route => route.fulfill({ status: 404 }))
    await press(page, '更多')
    await page.getByText('新增群组').click()
    await page.getByPlaceholder('群组名称').fill('护林组')
    await press(page, '确认')
    await page.getByText('护林组').waitFor()
  })

  it('opens a page on retry after one of its files could not be loaded', async ({ page }) => {
    await signIn(page, 'test3')
    await page.getByText('乡村资讯').first().waitFor()
    await page.waitForLoadState('networkidle')
    // Fails only once. The retry therefore has to request the file again.
    await page.route('**/assets/schema-message-*.js', route => route.abort(), { times: 1 })
    await page.getByText('乡村治理').click()
    await page.getByText('页面打开失败，请检查网络').waitFor()
    await press(page, '重试')
    await page.getByText('村规民约').first().waitFor()
  })

  it('loads the home screen with at most 12 files, and none of them twice', async ({ page }) => {
    const files: string[] = []
    // Registered before the sign-in to catch the first files. `requestfinished` does not fire for
    // aborted requests, which keeps the blocked ones out of the list.
    page.on('requestfinished', request => ['script', 'stylesheet'].includes(request.resourceType()) && files.push(request.url()))
    // Block the files that the home screen prefetches for other pages, so that they are not counted. The home screen must work without them.
    await page.route('**/assets/shared-*', route => route.abort())
    await signIn(page, 'test3')
    await page.getByText('乡村资讯').first().waitFor()
    await page.waitForLoadState('networkidle')
    expect(files).toEqual([...new Set(files)])
    // The second argument prints the list of files if the check fails.
    expect(files.length, files.join('\n')).toBeLessThanOrEqual(12)
  })
})
