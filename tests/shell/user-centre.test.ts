/*
 * Follows a user through real-name verification, changes to their account and the pages about the
 * app, with stress on replies that come late or get lost. `hold` keeps back the replies of a
 * method until the function it returns is called, which lets a test act in the gap; it has to be
 * set before the tap that sends the request. `platform.trouble` with 'lost' lets the service carry
 * out a call whose reply never arrives, so the app must find out the result by itself. Records in
 * `platform.accounts` and `villagers` supply names and passwords, so the tests do not repeat them.
 */
import { Buffer } from 'node:buffer'
import { png } from '@platform/png'
import { villagers } from '@platform/zara/villagers'
import { nbAppService } from '@proto/nbapp/service'
import { zaraService } from '@proto/zara/service'
import { elapse, expect, field, fill, hold, it, platform, press, sees, signIn, text } from '../app'

it('verifies the real name of a new user although the reply is lost, and then shows the name in the user centre', async ({ page, allowedErrors }) => {
  allowedErrors.push(/504|暂时无法连接服务/)
  // Picks an adult who is not linked to a user yet. Someone with a `userId` is already taken by an
  // account.
  const person = villagers.all.find(({ userId, age }) => !userId && age > 30)!
  const visitor = platform.accounts.find(account => account.userName === 'test5')!
  // The lookup of the user's bank card gets no reply. The form must not wait for it.
  platform.trouble('getPersonMessage', 'hang')
  await signIn(page, visitor.phone)
  await press(page, '立即认证')
  await field(page, '姓名').fill(person.realName)
  // Two characters short, so the form itself can tell that the number is wrong.
  await field(page, '身份证').fill(person.paperNumber.slice(0, -2))
  // End the typing, so that the field is checked.
  await field(page, '姓名').click()
  await page.getByText('请填写正确的身份证号').waitFor()
  // This number has the right form, so the complaint now is that it does not belong to the name.
  await field(page, '身份证').fill('99012119500101001X')
  await press(page, '立即认证')
  await page.getByText('姓名与身份证号不匹配').waitFor()
  await field(page, '身份证').fill(person.paperNumber)
  platform.trouble('addPersonMessage', 'lost')
  // Both holds are needed before the form is sent: the first lets the user leave before the
  // verification is answered, the second keeps the new record away while the home screen is
  // checked.
  const [releaseWrite, releaseRecord] = [await hold(page, 'addPersonMessage'), await hold(page, 'findCountryFarmerList')]
  // Starts listening before the tap, since a request that goes out earlier than the listener would
  // be missed.
  const sent = page.waitForRequest('**/addPersonMessage')
  await press(page, '立即认证')
  await sent
  // The user goes back to the home screen before the reply arrives.
  await page.goBack()
  await page.getByRole('tab', { name: '首页' }).waitFor()
  const asked = page.waitForRequest('**/findCountryFarmerList')
  releaseWrite()
  await page.getByText('认证成功').waitFor()
  await asked
  // While the new real-name record loads, the home screen must not ask the user to verify their name again.
  expect(await text(page, /您还未认证身份信息/).count()).toBe(0)
  releaseRecord()

  // The user now has the role of a villager, so the home screen shows the tile 我的补贴.
  await page.getByRole('button', { name: '我的补贴' }).waitFor()
  await press(page, '我的', 'tab')
  await page.getByRole('heading', { name: person.realName }).waitFor()
  await page.getByText('已认证').waitFor()
  await page.reload()
  await page.getByText('已认证').waitFor()
  await page.getByText('实名认证').click()
  // The page shows the first six and the last four characters with stars between them. For
  // example, 99012119500101001X may appear as 990121********001X.
  expect(await field(page, '身份证').inputValue()).toMatch(new RegExp(`^${person.paperNumber.slice(0, 6)}\\*+${person.paperNumber.slice(-4)}$`))
  await press(page, '重新认证')
  expect(await field(page, '姓名').inputValue()).toBe('')
})

it('sends the bank account with the real name even if the user taps the button before the account has been found', async ({ page }) => {
  const { realName, paperNumber } = villagers.all.find(({ userId, age }) => !userId && age > 30)!
  platform.answer(nbAppService, { getPersonMessage: () => ({ searchResult: true, bankName: '农信社', bankCard: '***1234' }) })
  await signIn(page, 'test5', '/pages/user/auth')
  // The lookup of the account is held before the form is filled in, so it is still open when the
  // button is tapped. The request at the end must contain the bank details all the same.
  const release = await hold(page, 'getPersonMessage')
  await fill(page, { 姓名: realName, 身份证: paperNumber })
  await press(page, '立即认证')
  await elapse(page)
  release()
  await sees(page, '认证成功')
  expect(platform.lastRequest(zaraService, 'addPersonMessage')).toMatchObject({ realName, bankType: '农信社', bankCard: '***1234' })
})

it('opens a tile while the roles of a newly verified villager are reloaded, and does not reload the tiles', async ({ page }) => {
  // Collects the last part of each request's address, which is the method name, so that calls can
  // be counted at the end.
  const asked: string[] = []
  page.on('request', request => asked.push(request.url().split('/').at(-1)!))
  const { phone } = platform.accounts.find(({ label }) => label === '村民（未实名认证）')!
  const { realName, paperNumber } = villagers.all.find(({ mobilePhone }) => mobilePhone === phone)!
  await signIn(page, phone)
  await press(page, '立即认证')
  await fill(page, { 姓名: realName, 身份证: paperNumber })
  // While the roles are held, the user already opens a tile. The tiles must work with the menus
  // that the home screen has.
  const release = await hold(page, 'userRoles')
  await press(page, '立即认证')
  await page.goBack()
  await press(page, '乡村治理')
  await sees(page, '村情概况')
  release()
  // Waits until the complete user data is stored. Counting the menu calls before that could miss a
  // reload that the new roles set off.
  await page.waitForFunction(() => /isNull\W+true/.test(localStorage.getItem('app:userInfo')!))
  await page.goBack()
  await press(page, '乡村治理')
  await sees(page, '村情概况')
  // The one call is that of the app's start. A second would mean that the tiles were loaded again
  // after the verification.
  expect(asked.filter(call => call === 'userMenus')).toHaveLength(1)
})

it('changes the nickname, portrait and password', async ({ page, allowedErrors }) => {
  allowedErrors.push(/修改密码失败|504|暂时无法连接服务/)
  const { phone, password } = platform.accounts.find(account => account.userName === 'test4')!
  // The record is held from before the sign-in until after two changes of the nickname, so the app
  // completes its user data with a reply that is older than both.
  const [releaseRecord, releaseUpdate] = [await hold(page, 'findCountryFarmerList'), await hold(page, 'updateUserInfo')]
  await signIn(page, phone, '/pages/user/user')
  await page.getByText('账户与安全').click()
  await page.getByText('昵称').click()
  await field(page, '请输入您的昵称~').fill('老张')
  await press(page, '确认')
  // The user types another nickname before the reply to the first one arrives.
  await page.goBack()
  await text(page, /^昵称$/).click()
  await field(page, '请输入您的昵称~').fill('老李')
  releaseUpdate()
  await page.getByText('修改昵称成功').waitFor()
  // The saved nickname 老张 appears on the page, while the field must go on showing 老李, which the
  // user has typed since and not sent yet.
  await page.getByText('老张').waitFor()
  await elapse(page)
  expect(await field(page, '请输入您的昵称~').inputValue()).toBe('老李')
  platform.trouble('updateUserInfo', 'lost')
  await press(page, '确认')
  await page.getByText('老李').waitFor()
  // This reply completes the user's data, which the app began to load before the nickname was changed. The old nickname in the data must
  // not replace the new one.
  releaseRecord()
  await page.waitForFunction(() => /isNull\W+true/.test(localStorage.getItem('app:userInfo')!))
  await page.getByText('老李').waitFor()
  await page.getByText('修改密码').click()
  await field(page, '旧密码').fill('wrong123')
  // 123456 has the right length but no letter, so the form refuses it. new2025 has letters and
  // digits in seven characters and gets as far as the service, which then refuses the wrong old
  // password.
  await field(page, '新密码').fill('123456')
  await field(page, '确认新密码').fill('123456')
  await press(page, '确定修改')
  await sees(page, '需同时含有字母和数字，长度在6-12之间')
  await field(page, '新密码').fill('new2025')
  await field(page, '确认新密码').fill('new2025')
  await press(page, '确定修改')
  await page.getByText('修改密码失败').waitFor()
  await field(page, '旧密码').fill(password)
  platform.trouble('changePwd', 'lost')
  await press(page, '确定修改')
  await page.getByText('修改密码成功').waitFor()
  // The form is used successfully now, so emptying its fields must not leave complaints about
  // missing input behind.
  expect(await page.locator('.van-field__error-message').count()).toBe(0)

  await page.getByText('个人资料').click()
  await page.getByText('老李').waitFor()
  const choosing = page.waitForEvent('filechooser')
  await press(page, '更换头像')
  await (await choosing).setFiles({ name: 'me.png', mimeType: 'image/png', buffer: Buffer.from(png(600, 800, () => 120)) })
  await page.locator('.cropper img').waitFor()
  // Holds the upload's last step, so that a second tap on 更换头像 meets a change that is still being
  // saved and is told to wait.
  const store = await hold(page, 'updateUserInfo')
  const saving = page.waitForRequest('**/updateUserInfo')
  await press(page, '确定')
  await saving
  await press(page, '更换头像')
  await sees(page, '正在提交，请稍候')
  store()
  const onUserCentre = page.locator('img[src*="/download/"]').first()
  // The picture is only awaited in the document here, since the user centre is not the page in
  // front. It must become visible after 返回.
  await onUserCentre.waitFor({ state: 'attached' })
  await press(page, '返回')
  await onUserCentre.waitFor()
  // A picture that has not loaded yet reports 0 × 0, hence the poll. The portrait of 600 × 800 has
  // to arrive as a square of 300 × 300.
  await expect.poll(() => onUserCentre.evaluate((image: HTMLImageElement) => [image.naturalWidth, image.naturalHeight])).toEqual([300, 300])
})

it('opens one dialog about the app\'s version after a double tap', async ({ page }) => {
  await signIn(page, 'test4', '/pages/user/user')
  await text(page, /^当前版本/).dblclick()
  await sees(page, '当前版本已经是最新版本了！')
  await elapse(page)
  await press(page, '确定')
  // If the double tap had opened two dialogs, one would survive the single tap on 确定 and this wait
  // would time out.
  await text(page, '当前版本已经是最新版本了！').waitFor({ state: 'detached' })
})

it('keeps a villager out of the pages for cadres', async ({ page }) => {
  const writeNotice = '/pages/government/villageManage/noticeGid/noticeRelease/noticeRelease'
  await signIn(page, 'test4', writeNotice)
  await page.getByText('没有访问权限').waitFor()
  await press(page, '我的', 'tab')
  await page.getByText('关于我们').click()
  await page.getByText('我们的目标是').waitFor()
  await page.goto(`/#${writeNotice}`)
  await page.getByText('没有访问权限').waitFor()
  // The refused page must not stay in the address: the user ends up where they were before.
  await expect.poll(() => page.url()).toMatch(/about$/)
})

it('shows the legal documents without a sign-in, and closes the start guide after a few seconds', async ({ page }) => {
  await page.goto('/')
  for (const [link, chapter] of [['《用户服务协议》', '二、账号'], ['《隐私政策》', '未成年人']]) {
    await press(page, link!)
    await page.frameLocator('iframe').getByRole('link', { name: chapter }).click()
    await page.goBack()
    await field(page, '请输入手机号').waitFor()
  }
  // Opening and closing the documents must not tick the consent for the user.
  expect(await page.getByRole('checkbox', { name: '登录代表同意' }).isChecked()).toBe(false)
  // A link must not show any other page inside the app, such as a false sign-in page.
  await page.goto(`/#/views/webview?url=${encodeURIComponent('https://www.example.org/')}`)
  await page.getByText('请先登录').waitFor()
  await page.goto('/#/views/guide')
  await page.getByText('秒').waitFor()
  await field(page, '请输入手机号').waitFor()
})

it('shows a privacy policy from the app\'s own host, without giving it access to the user\'s token', async ({ page }) => {
  platform.options.settings = { policy: '/published/policy.html' }
  // The page tries to read the storage of the window around it. Only if the browser forbids this
  // does the `catch` branch write the text that the test waits for; with access, the frame would
  // stay blank and the test would time out.
  await page.route('**/published/policy.html', route => route.fulfill({
    contentType: 'text/html; charset=utf-8',
    body: '<body><script>try { parent.localStorage.length } catch { document.write("已发布的政策") }</script>',
  }))
  const published = page.frameLocator('iframe').getByText('已发布的政策')
  await page.goto('/')
  await press(page, '《隐私政策》')
  await published.waitFor()
  await signIn(page, 'test4', '/pages/user/about')
  await press(page, '隐私政策')
  await published.waitFor()
})
