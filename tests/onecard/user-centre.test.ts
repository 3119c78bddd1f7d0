/*
 * Tests the user's own pages: identity verification, change of phone number, region and portrait,
 * a message form and the notices on the home pages. Several tests lose a reply after the platform
 * has done the work, and the app has to find out that the change was made. Others hold replies
 * back to compare the layout before and after. The helper that fills in the identity is shared by
 * the general form tests and by the test of a refused verification.
 */
import type { Page } from 'playwright-core'
import { cast } from '@platform/cast'
import { bankCards } from '@platform/identities'
import { identityNumber } from '@platform/identity-number'
import { accountOf } from '@platform/users'
import { nbAppService } from '@proto/nbapp/service'
import { choose, expect, field, fill, givePicture, hold, it, platform, press, sees, signIn, text, top } from '../app'
import { testForms } from '../form-troubles'
import { nb } from '../subsidy/parts'
import { pickArea } from '../subsidy/pick-area'
import { holdNext, ykt } from './parts'

const unverified = '村民（未实名认证）'
/**
 * The name and number come from the cast, so they match the register and the bank card used below.
 */
const { realName, paperNumber } = cast.find(({ label }) => label === unverified)!.person

/**
 * The card can be replaced by a wrong one, but the bank name is the one registered for the person.
 */
async function fillIdentity(page: Page, card = bankCards.get(paperNumber).bankCard) {
  await fill(page, { 姓名: realName, 身份证: paperNumber, 卡号: card })
  await pickArea(page, '行政区域', 'Mirran市', 'Wenlo县')
  // The user does not type the bank: the app looks it up from the identity. Waiting for it keeps a
  // caller from sending the form too early.
  await expect.poll(() => field(page, '银行名称').inputValue(), { timeout: 20_000 }).toBe(bankCards.get(paperNumber).bankName)
}

testForms({
  'an identity verification': {
    as: unverified,
    route: `${ykt}/user/Authentication`,
    fill: fillIdentity,
    send: '确认',
    method: 'addPersonMessage',
    done: '认证成功',
    refused: '认证失败，请重试',
    isFinal: true,
  },
})

it('keeps the user\'s input if the verification is refused, and shows the user as verified after a second try whose reply is lost', async ({ page, allowedErrors }) => {
  allowedErrors.push(/504|暂时无法连接服务/)
  await signIn(page, unverified, `${ykt}/mySubsidy/mySubsidy`)
  await sees(page, '完成身份验证')
  await press(page, '我的', 'tab')
  await text(page, '身份验证').and(page.locator('.van-cell *')).click()

  // Tries serial numbers 0 to 29 until the check character is an X, the only letter such a number
  // can end in.
  const endingInX = Array.from({ length: 30 }, (_, serial) => identityNumber('990121', '19800101', serial)).find(number => number.endsWith('X'))!
  await fill(page, { 身份证: endingInX.toLowerCase() })
  // Moving on to the next field makes the app turn the lower-case x into a capital.
  await field(page, '卡号').click()
  expect(await field(page, '身份证').inputValue()).toBe(endingInX)

  // This card does not belong to the person, so the platform refuses the form.
  await fillIdentity(page, '6230000000000001')
  // The bank that was found must not stay for another person, who has no card.
  await fill(page, { 姓名: '王五' })
  await expect.poll(() => field(page, '银行名称').inputValue()).toBe('')
  await fillIdentity(page, '6230000000000001')
  await press(page, '确认')
  await sees(page, '银行卡号与登记的卡号不一致')
  // After the refusal the user should need to correct only the card.
  expect(await field(page, '身份证').inputValue()).toBe(paperNumber)
  await fill(page, { 卡号: bankCards.get(paperNumber).bankCard })
  // The verification is carried out but its reply is lost, and a lookup in the register fails as
  // well. The app must still arrive at success.
  platform.trouble('addPersonMessage', 'lost')
  platform.trouble('findCountryFarmerList', 14)
  await press(page, '确认')
  await sees(page, '认证成功')
  await text(page, /^\s*确认\s*$/).waitFor({ state: 'hidden' })

  await press(page, '返回')
  await sees(page, '已验证')
  await press(page, '我的补贴', 'tab')
  await sees(page, '发放明细')
  expect(await text(page, '完成身份验证').count()).toBe(0)
})

it('changes the phone number although the reply is lost, keeps showing the user\'s real name, and lets them sign out', async ({ page, allowedErrors }) => {
  allowedErrors.push(/504|暂时无法连接服务/)
  const account = accountOf('test4')
  const name = account.realName
  // With no name left in the account, the name expected at the end must come from the real-name
  // record. It is saved first for that comparison.
  account.realName = ''
  // Runs twice, first for the old number and then for the new one. The countdown shows that the
  // code has been sent, so the newest message in the inbox is the right one.
  async function prove(phone: string) {
    await fill(page, { 请输入手机号: phone })
    await press(page, '获取验证码')
    await sees(page, /秒重新获取/)
    await fill(page, { 请输入验证码: platform.inbox.at(-1)!.code })
    await press(page, '确认')
  }
  await signIn(page, 'test4', `${ykt}/user/user`)
  await text(page, '手机号修改').click()
  await sees(page, '验证信息')
  await prove(accountOf('test4').mobilePhone)
  await sees(page, '下次登录使用新的手机号登录')
  platform.trouble('updatePhone', 'lost')
  await prove('13912345678')
  await sees(page, '退出登录', name)
  // The platform made the change although the app never got the reply.
  expect(accountOf('test4').mobilePhone).toBe('13912345678')

  await press(page, '退出登录')
  await press(page, '确定')
  await page.waitForURL(/login/)
  // Signing out must also delete the stored token, or the next start would find the user signed
  // in.
  await expect.poll(() => page.evaluate(() => localStorage.getItem('app:Tavlo-Token'))).toBeNull()
})

it('lets the user choose a region of up to three levels, and uploads the portrait to the configured URL', async ({ page }) => {
  platform.options.settings = { portraitUploadUrl: '/portraits' }
  // Answers the upload here, since the fake platform has no such address.
  await page.route('**/portraits', route => route.fulfill())
  await signIn(page, 'test4', `${ykt}/user/user`)
  await text(page, accountOf('test4').realName).click()

  const pick = (name: string) => page.getByRole('option', { name }).click()
  await press(page, '地区 请选择')
  // Orlen县 is tapped after Wenlo县 and replaces it at the third level, as the label below shows.
  for (const name of ['Harlu省', 'Mirran市', 'Wenlo县', 'Orlen县'])
    await pick(name)
  await press(page, '确认')
  await press(page, '地区 Harlu省-Mirran市-Orlen县')
  // Goes back to the second level. Choosing another city there drops the county, so two levels are
  // enough to confirm.
  await press(page, 'Mirran市')
  await pick('Selva市')
  await press(page, '确认')
  await sees(page, /^\s*Harlu省-Selva市\s*$/)

  await givePicture(page, '点击更换头像')
  // Has to listen before the tap, as the upload may start at once.
  const upload = page.waitForRequest('**/portraits')
  await page.locator('.cropper button:not(.van-button--loading)').filter({ hasText: '确定' }).click()
  expect((await upload).headers()['content-type']).toContain('multipart/form-data')
  // The new portrait is shown from the picture in memory, without loading it from the server.
  await top(page).locator('img[src^="blob:"]').waitFor()

  await press(page, '保存')
  await sees(page, '保存成功', '退出登录')
})

it('refuses an incomplete message, then confirms a complete one and clears the form (a sample page, which sends nothing)', async ({ page }) => {
  await signIn(page, 'test4', `${ykt}/mySubsidy/sendLeavingMessage/sendLeavingMessage`)
  await choose(page, '咨询类型', '其他')
  await press(page, '提交')
  await sees(page, '示例页面', /^请输入问题标题$/, /^请输入问题描述$/)
  // Sixty characters go in, but the title takes fifty, hence the counter 50/50 below.
  await fill(page, { 问题标题: '问'.repeat(60) })
  // Typed key by key: a space or a line break is at first the end of the text.
  await field(page, '问题描述').pressSequentially(' 何时 发放\n急 ')
  expect(await field(page, '问题描述').inputValue()).toContain('何时 发放\n急')
  // The spaces at both ends do not count: 何时, a space, 发放, a line break and 急 make 2 + 1 + 2 + 1 +
  // 1 = 7.
  await sees(page, '50/50', '7/1000')
  await press(page, '提交')
  await sees(page, '您的留言已提交成功！')
  await press(page, '我知道了')
  await sees(page, /^0\/50$/, /^0\/1000$/, '请选择咨询类型')
})

// Runs once for each of the two home pages, which both show notices above the tiles.
it.for([`${ykt}/index`, `${nb}/views/index`])('does not move the tiles of %s when the reply shows that there are no notices', async (route, { page }) => {
  platform.answer(nbAppService, { getSiteArticlePage: () => ({}) })
  // Must be held before signing in, because the page asks for the notices as soon as it opens.
  const release = await hold(page, 'getSiteArticlePage')
  await signIn(page, 'test4', route)
  const tile = top(page).getByRole('button', { name: '补贴查询' })
  // Measured while the reply is still held, so this is the layout during loading.
  const before = await tile.boundingBox()
  release()
  await sees(page, '暂无通知公告')
  expect(await tile.boundingBox()).toEqual(before)
})

it('does not move the tiles of the home page when the name of the area and the notices fail to load', async ({ page, allowedErrors }) => {
  allowedErrors.push(/UNAVAILABLE|暂时无法连接/)
  // Both replies are held first, so that the position can be measured before either failure is
  // shown.
  const slow = [await holdNext(page, 'getAreaName'), await holdNext(page, 'getSiteArticlePage')]
  platform.trouble('getAreaName', 14)
  platform.trouble('getSiteArticlePage', 14)
  await signIn(page, 'test4', `${ykt}/index`)
  const tile = top(page).getByRole('button', { name: '补贴查询' })
  const before = await tile.boundingBox()
  for (const reply of slow)
    await reply.arrive()
  await sees(page, '加载失败，点击重试')
  expect(await tile.boundingBox()).toEqual(before)
})

it('shows the notices of the home page in turn, and opens one on a tap', async ({ page }) => {
  await signIn(page, 'test4', `${ykt}/index`)
  await sees(page, '柳湾村惠民惠农')
  // Asks the browser which element is really painted at a point near the left end of the bar.
  // Titles of slides outside the visible part would also be found by a search for text.
  const shownTitle = () => top(page).locator('.ticker .van-swipe').evaluate((bar) => {
    const { x, y, height } = bar.getBoundingClientRect()
    return document.elementFromPoint(x + 20, y + height / 2)!.textContent
  })
  for (const title of ['关于核对一卡通账户信息的通知', '惠农补贴全部通过一卡通发放'])
    await expect.poll(shownTitle, { timeout: 20_000 }).toBe(title)
  // The ticker keeps moving, and a normal click would wait for it to stand still. Dispatching the
  // event does not.
  await top(page).locator('.ticker button').last().dispatchEvent('click')
  await top(page).getByRole('heading', { name: '关于核对一卡通账户信息的通知' }).waitFor()
  await top(page).locator('table').waitFor()
})
