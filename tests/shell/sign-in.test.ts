/*
 * Drives the app in a browser against a simulated platform and checks the ways into and out of an
 * account: SMS code, password, the phone's own number and WeChat, along with password reset, token
 * renewal and sign-out. The tests act through the labels on the screen and steer the service side
 * through the shared `platform` object, whose `inbox` holds the codes sent so far. Trouble,
 * replaced answers and held replies must be set up before the tap that causes the call. The
 * phone's clock (`page.clock`) and the platform's (`platform.options.clock`) are separate, so a
 * test that lets time pass has to decide which of them moves. Errors that a scenario provokes are
 * listed in `allowedErrors` at its start.
 */
import type { Page } from 'playwright-core'
import { Failure } from '@platform/failure'
import { accountOf } from '@platform/users'
import { oauthUserService } from '@proto/oauth-user/service'
import { oauthService } from '@proto/oauth/service'
import { describe } from 'vitest'
import { comeBackLater, elapse, expect, field, hold, it, loseConnection, platform, press, sees, signIn } from '../app'

const account = (userName: string) => platform.accounts.find(account => account.userName === userName)!
const onRootPage = (page: Page) => page.getByRole('tab', { name: '首页' }).waitFor()
/**
 * Keys without the prefix `app:` are left out, so an empty result means that the app's own data is
 * gone, whatever a library may have stored beside it.
 */
const stored = (page: Page) => page.evaluate(() => Object.keys(localStorage).filter(key => key.startsWith('app:')))

/**
 * Expects the consent question after the tap, so it fits only where the user has not agreed since
 * the app started. It also starts at the field for the phone number, and so fails if the app opens
 * at another step.
 */
async function requestCode(page: Page, phone: string) {
  await field(page, '请输入手机号').fill(phone)
  await press(page, '获取短信验证码')
  await press(page, '同意')
  await page.getByText('验证码已发送').waitFor()
  // Read the inbox only after the message that the code was sent. Earlier, the last entry could be
  // an older code, or there could be none.
  return platform.inbox.at(-1)!.code
}

it('signs in a new phone number with an SMS code, and later with the password that the user has set', async ({ page, allowedErrors }) => {
  allowedErrors.push(/验证码错误或已失效/, /账号或密码错误/)
  const phone = '16612345678'
  await page.goto('/')
  const code = await requestCode(page, phone)
  await page.getByText('已向尾号为5678的手机发送验证码').waitFor()
  // Choose a code that is certainly wrong: if the real one happens to be 000000, type 111111,
  // otherwise 000000.
  await field(page, '请输入验证码').fill(code === '000000' ? '111111' : '000000')
  await press(page, '登录')
  await page.getByText('验证码错误或已失效').waitFor()

  await field(page, '请输入验证码').fill(code)
  // The reply must be held before the tap. Otherwise it could arrive at once, and the user would
  // have no time to go back and change the number.
  const answer = await hold(page, 'authorizePhone')
  await press(page, '登录')
  await field(page, '请输入验证码').click()
  await page.getByText('正在提交，请稍候').waitFor()
  // While the sign-in is under way, the user types another phone number. The new password must still be set for the first number.
  await press(page, '上一步')
  await field(page, '请输入手机号').fill('13712345679')
  answer()
  // Six digits are long enough but contain no letter, so the rule about letters and digits must
  // reject them. The next attempt, abcdefgh12345, has 13 characters, one more than allowed, and
  // abc123 is just long enough.
  await field(page, '请设置6位以上的密码').fill('123456')
  await page.getByText('密码为6到12位，需同时含有字母和数字').waitFor()
  // A password that is too long must be rejected, not cut: the user would later sign in with all of it.
  await field(page, '请设置6位以上的密码').fill('abcdefgh12345')
  await sees(page, '密码长度在6-12位之间')
  await field(page, '请设置6位以上的密码').fill('abc123')
  await press(page, '确认并登录')
  await press(page, '下次认证')
  await press(page, '我的', 'tab')
  await press(page, '退出登录')
  await press(page, '确定')
  await press(page, '密码登录')
  // This differs from the password just set in its last character only. The password is also typed
  // before the phone number, so the form must cope with that order.
  await field(page, '请输入密码').fill('abc124')
  await field(page, '请输入手机号').fill(phone)
  await press(page, '登录')
  await press(page, '同意')
  await page.getByText('账号或密码错误').waitFor()
  // The user has copied the password with the blank behind it.
  await field(page, '请输入密码').fill('abc123 ')
  // This time no consent question is expected, because the user agreed during the failed attempt.
  // The held reply keeps the sign-in under way while the policy is open.
  const release = await hold(page, 'authorizePwd')
  await field(page, '请输入密码').press('Enter')
  // While the sign-in is under way, the user opens the privacy policy. The sign-in must still succeed.
  await press(page, '《隐私政策》')
  await page.frameLocator('iframe').getByRole('link', { name: '未成年人' }).waitFor()
  await page.goBack()
  await field(page, '请输入密码').waitFor()
  release()
  await onRootPage(page)
})

it('opens the home page when a new user leaves the password form with the back key', async ({ page }) => {
  await page.goto('/')
  await press(page, '密码登录')
  await press(page, '手机号登录')
  // Wait for the new page: the previous page also has a field 请输入手机号.
  await page.waitForURL(/login\/login$/)
  // The user has mistyped the number, and the request for the SMS code gets no reply. They must be able to correct the number and request a
  // new code at once.
  platform.trouble('sendSms', 'hang')
  await field(page, '请输入手机号').fill('13712345679')
  await press(page, '获取短信验证码')
  await press(page, '同意')
  await press(page, '上一步')
  await field(page, '请输入手机号').fill('13712345678')
  await press(page, '获取短信验证码')
  await page.getByText('验证码已发送').waitFor()
  // The trouble affected just the first request. The last code in the inbox therefore belongs to
  // the corrected number, which ends in 8.
  const { code } = platform.inbox.at(-1)!
  await field(page, '请输入验证码').fill(code)
  await press(page, '登录')
  await field(page, '请设置6位以上的密码').waitFor()
  // The account already exists at this point, and only the password is still missing. Going back
  // must therefore lead on into the app, not back to the form for the code.
  await page.goBack()
  await press(page, '下次认证')
  await onRootPage(page)
})

it('signs the user in on the second try, and shows no error when the first one times out later', async ({ page, allowedErrors }) => {
  allowedErrors.push(/超时|DEADLINE_EXCEEDED/)
  // Install the clock before the page loads, so that the timers which the app starts on loading
  // are under the test's control too.
  await page.clock.install()
  await page.goto('/')
  // The first call of each method gets no reply and the second one is answered. Both steps of the
  // sign-in thus leave a call behind that times out after the user has moved on.
  for (const method of ['sendSms', 'authorizePhone'])
    platform.trouble(method, 'hang')
  await field(page, '请输入手机号').fill(account('test4').phone)
  await press(page, '获取短信验证码')
  await press(page, '同意')
  await press(page, '上一步')
  await press(page, '获取短信验证码')
  await page.getByText('验证码已发送').waitFor()
  const { code } = platform.inbox.at(-1)!
  await field(page, '请输入验证码').fill(code)
  await press(page, '登录')
  await press(page, '上一步')
  await press(page, '获取短信验证码')
  // The platform does not send another code so soon, so the last one is still valid.
  await field(page, '请输入验证码').fill(code)
  await press(page, '登录')
  await page.getByText('登录成功').waitFor()
  await page.clock.runFor(1000)
  await onRootPage(page)
  const told: string[] = []
  // Messages vanish after a while, so collect them after each second instead of looking once at
  // the end. The loop covers 70 seconds, in which the abandoned calls are expected to time out.
  for (let seconds = 0; seconds < 70; seconds++) {
    await page.clock.runFor(1000)
    told.push(...await page.locator('.app-toast').allTextContents())
  }
  expect(told.filter(text => text !== '登录成功')).toEqual([])
})

it('refuses an SMS code after five minutes, and sends a new one', async ({ page, allowedErrors }) => {
  allowedErrors.push(/验证码错误或已失效/)
  const { phone } = account('test4')
  await page.clock.install()
  await page.goto('/')
  const code = await requestCode(page, phone)
  // Only the platform's clock jumps, by six minutes, which is one more than a code lasts. The
  // phone does not notice, so the app still submits the code and the refusal comes from the
  // service.
  platform.options.clock = () => Date.now() + 6 * 60_000
  await field(page, '请输入验证码').fill(code)
  await press(page, '登录')
  await page.getByText('验证码错误或已失效').waitFor()
  // Now the phone's clock moves by a minute as well, because the app offers 重新获取 only when its
  // countdown has ended.
  await page.clock.runFor(60_000)
  await press(page, '重新获取')
  await page.getByText('验证码已发送').waitFor()
  await field(page, '请输入验证码').fill(platform.inbox.at(-1)!.code)
  await press(page, '登录')
  await page.getByText('登录成功').waitFor()
  await page.clock.runFor(1000)
  await onRootPage(page)
})

it('reports a phone number without an account, and lets the user reset a forgotten password', async ({ page, allowedErrors }) => {
  allowedErrors.push(/UNAVAILABLE|暂时无法连接服务/)
  const { phone } = account('test4')
  await page.goto('/')
  await press(page, '密码登录')
  await field(page, '请输入密码').waitFor()
  await field(page, '请输入手机号').fill('13712345678')
  await page.getByText('请先注册账号').waitFor()
  await press(page, '忘记密码？')
  await page.getByText('请输入您的手机号码验证进行找回密码').waitFor()
  await field(page, '请输入手机号').fill('13712345678')
  await page.getByText('手机号码暂未注册').waitFor()
  // The user can continue even if the lookup of the number gets no reply or fails.
  platform.trouble('findPhoneIsExist', 'hang')
  // The number must differ from the one before, so that the field changes and a new lookup starts.
  // That is why test3 is used here and test4 for the failing lookup below.
  await field(page, '请输入手机号').fill(account('test3').phone)
  await expect.poll(() => page.getByRole('button', { name: '获取验证码' }).isEnabled(), { timeout: 10_000 }).toBe(true)
  // 14 is the gRPC status UNAVAILABLE, so this lookup fails at once, while the one before got no
  // reply at all. The button must work in both cases.
  platform.trouble('findPhoneIsExist', 14)
  await field(page, '请输入手机号').fill(phone)
  await press(page, '获取验证码')
  await page.getByText('验证码已发送').waitFor()
  await field(page, '请输入验证码').fill(platform.inbox.at(-1)!.code)
  await press(page, '下一步')
  // newPassword2025 has 15 characters and breaks the limit of 12. After that, new2025 and new2026
  // have a valid length and differ in the last digit, which leaves the mismatch as the only error.
  for (const name of ['请输入密码', '请再次输入密码'])
    await field(page, name).fill('newPassword2025')
  await sees(page, '密码长度在6-12位之间')
  await field(page, '请输入密码').fill('new2025')
  await field(page, '请再次输入密码').fill('new2026')
  await sees(page, '两次输入密码不一致')
  await field(page, '请再次输入密码').fill('new2025')
  await press(page, '确认')
  await page.getByText('重置密码成功').waitFor()
  await page.getByRole('heading', { name: '密码登录' }).waitFor()
  await field(page, '请输入手机号').fill(phone)
  await field(page, '请输入密码').fill('new2025')
  await press(page, '登录')
  await press(page, '同意')
  await onRootPage(page)
})

it('opens at the step for the SMS code again if the phone has ended the app meanwhile, and signs in with the same code', async ({ page }) => {
  const { phone } = account('test4')
  const digits = `已向尾号为${phone.slice(-4)}的手机发送验证码`
  await page.clock.install()
  await page.goto('/')
  const code = await requestCode(page, phone)
  await page.clock.runFor(20_000)
  await page.goto('/')
  // The countdown starts at 60 seconds and must go on across the restart: after 20 seconds, 40 are
  // left. The installed clock also keeps running by itself, so any value from 30 to 39 is accepted
  // on a slow machine.
  await sees(page, digits, /^(?:40|3\d)s$/)
  // In total 70 seconds have passed: the countdown of 60 is over, but the code is valid for five
  // minutes and must still be accepted.
  await page.clock.runFor(50_000)
  await page.goto('/')
  await sees(page, digits, '重新获取')
  await field(page, '请输入验证码').fill(code)
  await press(page, '登录')
  // The consent given when the code was requested does not survive a restart before the sign-in,
  // so the app has to ask again.
  await press(page, '同意')
  await page.getByText('登录成功').waitFor()
  await page.clock.runFor(1000)
  await onRootPage(page)
})

it('opens at the step for the phone number after a restart if the user has gone back to correct it, or if the SMS code has expired', async ({ page }) => {
  await page.clock.install()
  await page.goto('/')
  await requestCode(page, '13712345679')
  await press(page, '上一步')
  await page.goto('/')
  // The helper starts by filling in the phone number, so this call also proves that the app opened
  // at that step after the restart.
  await requestCode(page, '13712345678')
  await page.clock.runFor(5 * 60_000)
  await page.goto('/')
  await field(page, '请输入手机号').waitFor()
})

it('resets a password with the same SMS code after the phone has ended the app, and does not offer to use the code again', async ({ page }) => {
  const { phone } = account('test4')
  // Needed twice, because after a restart the app opens at the SMS sign-in and not at the password
  // reset.
  const openForgotten = async () => {
    await press(page, '密码登录')
    await press(page, '忘记密码？')
  }
  await page.goto('/')
  await openForgotten()
  await field(page, '请输入手机号').fill(phone)
  await press(page, '获取验证码')
  await page.getByText('验证码已发送').waitFor()
  await page.goto('/')
  await sees(page, `已向尾号为${phone.slice(-4)}的手机发送验证码`)
  await openForgotten()
  await sees(page, phone)
  await field(page, '请输入验证码').fill(platform.inbox.at(-1)!.code)
  await press(page, '下一步')
  for (const name of ['请输入密码', '请再次输入密码'])
    await field(page, name).fill('new2025')
  await press(page, '确认')
  await page.getByText('重置密码成功').waitFor()
  // The reset has used up the code. The SMS sign-in must therefore start with the phone number
  // again, whereas it offered the step for the code after the restart above.
  await press(page, '手机号登录')
  await field(page, '请输入手机号').waitFor()
})

it('signs in with the phone\'s own number in one tap, and offers other ways to sign in if that fails', async ({ page, allowedErrors }) => {
  allowedErrors.push(/404/)
  const { phone } = account('test4')
  // The parameter `sim` sets the number that the simulated phone reports. The value `fail` below
  // stands for a phone whose number cannot be read.
  await page.goto(`/?sim=${phone}`)
  await press(page, '其他登录方式')
  await field(page, '请输入手机号').waitFor()

  await page.goto('/?sim=fail')
  await press(page, '本机号码一键登录')
  await page.getByText('本机号码获取失败').waitFor()
  await press(page, '其他登录方式')
  await field(page, '请输入手机号').waitFor()

  await page.goto(`/?sim=${phone}`)
  platform.trouble('authorizePhone', 14)
  await press(page, '本机号码一键登录')
  await page.getByText('登录失败').waitFor()
  await field(page, '请输入手机号').waitFor()

  await page.reload()
  await press(page, '本机号码一键登录')
  await onRootPage(page)

  await press(page, '我的', 'tab')
  await press(page, '账户与安全')
  await press(page, '返回')
  // After a sign-out the button 本机号码一键登录 is shown again. Tapping it at once must sign the user in.
  await press(page, '退出登录')
  await press(page, '确定')
  await press(page, '本机号码一键登录')
  await onRootPage(page)
  // The forward key must not open a page of the previous user.
  await page.goForward()
  // Nothing visible marks a page that does not open, so give the app time to react to the forward
  // key before checking that it has stayed on the home page.
  await elapse(page, 500)
  expect(page.url()).toMatch(/pages\/index$/)
  expect(await page.getByText('本机号码一键登录').count()).toBe(0)
  await page.reload()
  await onRootPage(page)
})

it('sends the phone\'s model, and reads its id, only after the user has agreed to the privacy policy by signing in', async ({ page }) => {
  // A function, so that each check looks at the requests made up to that moment. It returns
  // undefined until the first such call.
  const sent = () => platform.lastRequest(oauthService, 'insertUserAccessLog')
  await page.goto(`/?sim=${account('test4').phone}`)
  await page.getByText('本机号码一键登录').waitFor()
  await elapse(page, 1000)
  expect(sent()).toBeUndefined()
  // A browser has no id of its own: the library makes one up and stores it when the app asks for the id.
  expect(await page.evaluate(() => localStorage.getItem('_capuid'))).toBeNull()
  await press(page, '本机号码一键登录')
  await onRootPage(page)
  await expect.poll(sent).toMatchObject({ systemType: 'app' })
})

/** Opens the app in WeChat's browser, in which a new WeChat account is signed in, by a link with another person's code. */
async function openInWeChat(page: Page) {
  // The settings, the browser's name and the route must all be in place before the page opens,
  // because the app looks for a WeChat sign-in as soon as it starts.
  platform.options.settings = { wxH5Id: 'wx1' }
  await page.addInitScript(() => Object.defineProperty(navigator, 'userAgent', { value: 'MicroMessenger' }))
  // Plays WeChat's part in the redirect: it sends the browser back to the address that the app
  // named, with the same `state` and the code `somebody`. The tests can thus tell the user's own
  // code from `stranger`, which comes from the link.
  await page.route('https://open.weixin.qq.com/**', (route) => {
    const { searchParams } = new URL(route.request().url())
    return route.fulfill({ status: 302, headers: { location: `${searchParams.get('redirect_uri')}?code=somebody&state=${searchParams.get('state')}` } })
  })
  await page.goto('/?code=stranger&state=1')
}

/**
 * Set `hasAgreed` if the user has agreed since the app was last loaded. The consent question does
 * not appear then, and waiting for its button would fail the test.
 */
async function askToBind(page: Page, phone: string, hasAgreed = false) {
  await page.getByText('您的微信账号未在Qeltia完成绑定手机验证').waitFor()
  await field(page, '请输入手机号').fill(phone)
  await press(page, '获取短信验证码')
  if (!hasAgreed)
    await press(page, '同意')
  await page.getByText('验证码已发送').waitFor()
}

async function bind(page: Page, phone: string, hasAgreed = false) {
  await askToBind(page, phone, hasAgreed)
  await field(page, '请输入验证码').fill(platform.inbox.at(-1)!.code)
  await press(page, '绑定')
}

it('signs in with WeChat after binding a new WeChat account to a phone number', async ({ page }) => {
  await page.goto('/')
  await press(page, '微信登录')
  await press(page, '同意')
  await page.getByText('没有微信登录授权服务').waitFor()

  await page.goto('/?wechat=somebody')
  await press(page, '密码登录')
  await field(page, '请输入密码').waitFor()
  await press(page, '微信登录')
  await press(page, '同意')
  await press(page, '拒绝')
  // If the user cancels the sign-in with the back key, its late reply must not open another page.
  const release = await hold(page, 'weiXinLogin')
  await press(page, '微信登录')
  await press(page, '允许')
  await page.getByText('登录中...').waitFor()
  await page.goBack()
  // Start waiting before the reply is released, or it could pass unnoticed. The pause that follows
  // gives the app time to open a page wrongly.
  const answered = page.waitForResponse('**/weiXinLogin')
  release()
  await answered
  await elapse(page, 500)
  await press(page, '微信登录')
  await page.getByText('微信用户').waitFor()
  await page.reload()
  await bind(page, account('test4').phone)
  // The WeChat account is bound now, but the user refuses the sign-in that follows. The next tap must not send the used SMS code again.
  await press(page, '拒绝')
  await page.getByText('绑定失败').waitFor()
  await press(page, '绑定')
  await press(page, '允许')
  await onRootPage(page)
})

/** Requests another SMS code and binds the WeChat account with it. A minute must have passed since the last code. */
async function bindWithNewCode(page: Page) {
  // This moves the platform's clock, which decides whether another code may be sent. The caller
  // has to move the page's clock, which ends the countdown.
  platform.options.clock = () => Date.now() + 60_000
  await press(page, '重新获取')
  await page.getByText('验证码已发送').waitFor()
  await field(page, '请输入验证码').fill(platform.inbox.at(-1)!.code)
  await press(page, '绑定')
  await onRootPage(page)
}

it('binds a WeChat account with a new SMS code while the first try is unanswered', async ({ page }) => {
  await page.clock.install()
  await openInWeChat(page)
  await askToBind(page, account('test4').phone)
  // The unanswered call starts 55 seconds after the code was sent. Five seconds later the
  // countdown of 60 ends, so the user can ask for a new code while that call is still open. As it
  // gets no answer, the code typed for it need not be the real one.
  platform.trouble('weiXinRegister', 'hang')
  await field(page, '请输入验证码').fill('000000')
  await page.clock.runFor(55_000)
  await press(page, '绑定')
  await page.clock.runFor(5000)
  await bindWithNewCode(page)
})

async function bindInApp(page: Page) {
  await page.goto('/?wechat=somebody')
  await press(page, '微信登录')
  await press(page, '同意')
  await press(page, '允许')
  await bind(page, account('test4').phone, true)
}

it('signs the user in although the reply to the binding of their WeChat account is lost', async ({ page, allowedErrors }) => {
  allowedErrors.push(/status of 504/)
  // With `lost`, the service does the binding but its reply does not arrive, so the account is
  // already bound when the app sees an error.
  platform.trouble('weiXinRegister', 'lost')
  await bindInApp(page)
  await onRootPage(page)
})

it('after the connection was lost, reports that the WeChat account may already be bound, and signs in at the next tap', async ({ page, allowedErrors }) => {
  allowedErrors.push(/status of 50\d/)
  // The connection stays down until `reconnect` is called. Unlike after a single lost reply, the
  // app cannot find out at once whether the binding worked, and has to tell the user so.
  const reconnect = loseConnection('weiXinRegister')
  await bindInApp(page)
  await sees(page, /可能已经成功/)
  reconnect()
  await press(page, '我知道了')
  await press(page, '绑定')
  await onRootPage(page)
})

it('in a browser, after a lost reply, reports that the WeChat account may already be bound, and signs in with a new SMS code', async ({ page, allowedErrors }) => {
  allowedErrors.push(/status of 504/)
  await page.clock.install()
  platform.trouble('weiXinRegister', 'lost')
  await openInWeChat(page)
  await bind(page, account('test4').phone)
  await sees(page, /可能已经成功/)
  await press(page, '我知道了')
  // Ends the countdown on the page. The helper then moves the platform's clock by the same minute.
  await page.clock.runFor(60_000)
  await bindWithNewCode(page)
})

it('binds a WeChat account with the same SMS code after the phone has ended the app, and lets the user correct a mistyped number', async ({ page }) => {
  await openInWeChat(page)
  await askToBind(page, '13712345678')
  await page.goto('/?code=stranger&state=1')
  await sees(page, '微信用户', '13712345678')
  await press(page, '返回')
  await askToBind(page, account('test4').phone)
  await page.goto('/?code=stranger&state=1')
  await sees(page, '微信用户', account('test4').phone)
  await field(page, '请输入验证码').fill(platform.inbox.at(-1)!.code)
  await press(page, '绑定')
  await press(page, '同意')
  await onRootPage(page)
})

it('in WeChat\'s browser, signs the user in with their own WeChat account, not with the one in a link', async ({ page }) => {
  await openInWeChat(page)
  await bind(page, account('test4').phone)
  await onRootPage(page)
  expect(platform.lastRequest(oauthService, 'weiXinRegister')).toMatchObject({ wxCode: 'somebody' })
  // Leave the app for a plain script of the same origin. The storage can be cleared there without
  // the running app writing to it again.
  await page.goto('/settings.js')
  await page.evaluate(() => localStorage.clear())
  await page.goto('/?code=stranger&state=1')
  // No binding step appears this time: `somebody` is bound already, and the platform knows that
  // even though the phone has forgotten everything.
  await onRootPage(page)
})

it('in WeChat\'s browser, opens the sign-in page if the phone stores nothing', async ({ page, allowedErrors }) => {
  allowedErrors.push(/本机存储不可用/)
  // Each attempt to store something now throws, so the app cannot remember anything across the
  // redirect to WeChat.
  await page.addInitScript('Storage.prototype.setItem = undefined')
  await openInWeChat(page)
  await field(page, '请输入手机号').waitFor()
})

it('in any other browser, ignores the WeChat account in a link', async ({ page }) => {
  await page.goto('/?code=stranger&state=1')
  await field(page, '请输入手机号').waitFor()
  expect(platform.lastRequest(oauthService, 'weiXinLoginH')).toBeUndefined()
  expect(page.url()).not.toContain('stranger')
})

/** Opens the user centre, lets the token expire, and then opens the home screen, which starts many calls at once. */
async function openHomeWithExpiredToken(page: Page) {
  await signIn(page, 'test4', '/pages/user/user')
  await page.getByText('已认证').waitFor()
  // The lifetime is in seconds and the clocks count milliseconds. Both clocks get the same shift,
  // so that the phone and the services agree that the token has expired.
  const later = () => Date.now() + platform.options.tokenLifetime * 1000
  platform.options.clock = later
  await page.clock.setSystemTime(later())
  const opened: string[] = []
  page.on('framenavigated', frame => opened.push(frame.url()))
  // Records the last part of each address, which is the name of the called method. Listening
  // starts after the sign-in, and the lists go on filling after this function has returned.
  const calls: string[] = []
  page.on('request', request => calls.push(request.url().split('/').at(-1)!))
  await press(page, '首页', 'tab')
  return { calls, opened }
}

it('renews an expired token only once for all waiting calls', async ({ page }) => {
  const { calls } = await openHomeWithExpiredToken(page)
  await page.getByRole('button', { name: '我的补贴' }).waitFor()
  // Wait until all these calls have been sent before counting the renewals, or a surplus renewal
  // could still follow unseen.
  await expect.poll(() => calls.filter(call => call === 'findDictionary')).toHaveLength(14)
  expect(calls.filter(call => call === 'refreshToken')).toHaveLength(1)
})

it('opens the sign-in page only once when the token cannot be renewed, however many calls wait for it', async ({ page, allowedErrors }) => {
  allowedErrors.push(/请先登录!/)
  platform.trouble('refreshToken', 16, 20)
  const { opened } = await openHomeWithExpiredToken(page)
  await field(page, '请输入手机号').waitFor()
  await elapse(page, 500)
  expect(opened.filter(url => url.includes('login'))).toHaveLength(1)
})

it('closes all pages and clears the storage when the services reject the user, and asks for consent again', async ({ page, allowedErrors }) => {
  allowedErrors.push(/未认证/)
  const form = '/pages/government/villageManage/personManage/personDetail/personEdit'
  await signIn(page, 'test3', '/pages/user/user')
  // Opens a second page with unsaved input on top of the first, so that there are several pages to
  // close and a draft to delete. The address contains `person`, which the last check looks for.
  await page.goto(`/#${form}`)
  await field(page, '身份证号').fill('990121195001010018')
  await page.evaluate(() => localStorage.setItem('app:draft', '{}'))
  platform.trouble('refreshToken', 16, 20)
  // 16 is the gRPC status UNAUTHENTICATED. The refused query makes the app try to renew the token,
  // and as that is refused as well, the user has to be signed out.
  platform.trouble('findCountryFarmerPage', 16)
  await page.goto('/#/pages/government/villageManage/personManage/personQuery/personQuery')
  await sees(page, '登录已失效，请重新登录')
  await field(page, '请输入手机号').waitFor()
  expect(await stored(page)).toEqual([])
  expect(await page.getByRole('checkbox', { name: '登录代表同意' }).isChecked()).toBe(false)
  expect(await page.locator('.page-host').count()).toBe(1)
  await page.goBack()
  await elapse(page, 500)
  expect(page.url()).not.toContain('person')
})

it('opens the home page if a signed-in user opens the address of the sign-in page', async ({ page }) => {
  await signIn(page, 'test4', '/packages/tavlo-oauth-app/views/login/login')
  await onRootPage(page)
})

it('after ten minutes in the background, shows the phone number that the user has got meanwhile', async ({ page }) => {
  await signIn(page, 'test4', '/pages/user/userDetail')
  await sees(page, account('test4').phone)
  platform.answer(oauthUserService, { userInfo: () => ({ mobilePhone: '13712345678' }) })
  await comeBackLater(page)
  await sees(page, '13712345678')
})

it('shows the same user in all browser tabs, even if a tab was suspended during the change of user', async ({ page }) => {
  await signIn(page, 'test3')
  const awake = await page.context().newPage()
  await awake.goto('/#/pages/user/user')
  await press(awake, '退出登录')
  // Simulate a suspended tab, which receives no events.
  await page.evaluate(() => ['storage', 'visibilitychange'].forEach(event => window.addEventListener(event, event => event.stopImmediatePropagation(), true)))
  await press(awake, '确定')
  await field(awake, '请输入手机号').waitFor()
  await signIn(awake, 'test4')
  await awake.getByRole('button', { name: '我的补贴' }).waitFor()

  await press(page, '我的', 'tab')
  // The tap may come a second time, after the tab has restarted: then the new user's page 我的 is shown.
  await page.getByRole('button', { name: '我的补贴' }).or(page.getByRole('heading', { name: accountOf('test4').realName })).first().waitFor()
  await press(awake, '我的', 'tab')
  await press(awake, '退出登录')
  await press(awake, '确定')
  await field(page, '请输入手机号').waitFor()
})

it('deletes all data of the user from the phone on sign-out', async ({ page }) => {
  await signIn(page, 'test4')
  await page.getByRole('button', { name: '我的补贴' }).waitFor()
  await press(page, '我的', 'tab')
  await press(page, '退出登录')
  await press(page, '取消')
  // Slow replies let calls that are under way at the sign-out finish after the storage has been
  // cleared. The pause below outlasts them, so anything they wrote back would be found.
  platform.options.latency = 300
  await press(page, '退出登录')
  await press(page, '确定')
  await field(page, '请输入手机号').waitFor()
  await elapse(page, 1000)
  expect(await stored(page)).toEqual([])
  await page.goto('/#/pages/user/userDetail')
  await field(page, '请输入手机号').waitFor()
})

it('renews a token that the services reject although it is still valid by the phone\'s clock', async ({ page, allowedErrors }) => {
  allowedErrors.push(/userInfo|未认证/)
  // Just one call is refused. The app has to renew the token and repeat the call, although by its
  // own clock there is no reason to.
  platform.trouble('userInfo', 16)
  await signIn(page, 'test4')
  await page.getByRole('button', { name: '我的补贴' }).waitFor()
})

it.for([
  ['', '登录已失效，请重新登录'],
  ['账号已停用，请联系村委会', '账号已停用，请联系村委会'],
] as const)('returns to the sign-in page when the services refuse a disabled account with the text "%s", and says "%s"', async ([text, reason], { page, allowedErrors }) => {
  allowedErrors.push(/没有访问权限|账号已停用/)
  const refuse = () => {
    throw new Failure(7, text)
  }
  // All three calls are refused, so the outcome does not depend on which of them the app sends or
  // receives first.
  platform.answer(oauthUserService, { userInfo: refuse, userRoles: refuse, userPerms: refuse })
  await signIn(page, 'test4')
  await sees(page, reason)
  await field(page, '请输入手机号').waitFor()
  expect(await stored(page)).not.toContain('app:Tavlo-Token')
})

describe('a month after the sign-in, if the service answers the renewal of the token with an exception', () => {
  async function openMonthLater(page: Page) {
    await signIn(page, 'test4')
    await page.getByRole('button', { name: '我的补贴' }).waitFor()
    // Let the calls of the home page finish first, so that none of them is still open when the
    // clock jumps.
    await page.waitForLoadState('networkidle')
    await page.evaluate(() => localStorage.setItem('app:draft', '{}'))
    // Only the phone's clock moves, by 31 days or 2,678,400,000 ms. The reload then has to begin
    // with a renewal of the token.
    await page.clock.setSystemTime(Date.now() + 31 * 24 * 3600_000)
    await page.reload()
    await sees(page, '页面打开失败，请检查网络')
  }

  // Pairs each failure with the beginning of the question. Of the two texts, only the Chinese one
  // is shown to the user; the English one is left out, as if the service had sent none.
  it.for([
    [new Failure(2, 'Exception was thrown by handler.'), /^无法确认/],
    [new Failure(13, '系统繁忙，请稍后重试'), /^系统繁忙，请稍后重试\n无法确认/],
    [new Failure(8), /^无法确认/],
  ] as const)('asks whether to sign in again: %o', async ([failure, question], { page, allowedErrors }) => {
    allowedErrors.push(/./)
    platform.answer(oauthService, { refreshToken: () => {
      throw failure
    } })
    await openMonthLater(page)
    // A hasty user taps twice.
    await page.getByRole('button', { name: '重试' }).dblclick()
    // The locator accepts a single match only, so this also fails if the double tap has opened two
    // dialogs.
    expect(await page.locator('.van-dialog__message').textContent()).toMatch(question)
    await press(page, '稍后再试')
    await press(page, '重试')
    // Putting off the decision must not cost the user their draft. It is deleted only when they
    // choose to sign in again.
    expect(await stored(page)).toContain('app:draft')
    await press(page, '重新登录')
    await field(page, '请输入手机号').waitFor()
    expect(await stored(page)).toEqual([])
  })

  it('keeps the user signed in, with their drafts, if the service has recovered by the next try', async ({ page, allowedErrors }) => {
    allowedErrors.push(/./)
    // Only the first renewal fails, so the retry below succeeds without any question.
    platform.trouble('refreshToken', 13)
    await openMonthLater(page)
    await press(page, '重试')
    await page.getByRole('button', { name: '我的补贴' }).waitFor()
    expect(await stored(page)).toContain('app:draft')
  })
})
