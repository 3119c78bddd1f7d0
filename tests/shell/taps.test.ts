import { expect, field, it, press, signIn, stopClock, tapTwice, text, top, withinReach } from '../app'

it.for([
  { screen: 'a new page', route: '/pages/index', tapped: '乡村治理', other: '通知' },
  { screen: 'a page with the same tab bar', route: '/pages/user/user', tapped: '首页', other: '我的' },
  { screen: 'a form, after the user has gone back to it', route: '/pages/government/villageManage/noticeGid/noticeRelease/noticeRelease', open: '收件人 请选择', tapped: '返回', other: '标题' },
  { screen: 'a form, after a sheet has closed', route: '/pages/government/villageManage/personManage/personDetail/personEdit', open: '学历 请选择', tapped: '高中', other: '姓名' },
  { screen: 'a question', route: '/pages/user/user', tapped: '退出登录', other: '取消' },
])('ignores the second tap of a slow double tap, but not a tap elsewhere, on $screen', async ({ route, open, tapped, other }, { page }) => {
  const find = (name: string) => text(page, new RegExp(`^\\s*${name}\\s*$`)).or(page.getByRole('button', { name, exact: true }).and(page.locator(withinReach))).first()
  async function middleOf(name: string) {
    const { x, y, width, height } = (await find(name).boundingBox())!
    return [x + width / 2, y + height / 2] as const
  }
  // Animations run in real time, not on the phone's clock. On a busy machine, one could end before the app waits for its end.
  await page.emulateMedia({ reducedMotion: 'reduce' })
  await page.clock.install()
  await signIn(page, 'test3', route)
  if (open) {
    // Playwright scrolls the page when it repeats a tap that was ignored, so wait until the new page accepts taps.
    await page.locator('.page-paused').waitFor({ state: 'detached' })
    await press(page, open)
  }
  // Wait until the page accepts taps. It would ignore them forever once the clock is stopped.
  await find(tapped).click({ trial: true })
  const hits = await page.evaluateHandle(() => {
    const hits: string[] = []
    document.addEventListener('click', ({ target }) => {
      const hit = (target as Element).closest('button, .van-cell')
      if (hit)
        hits.push(hit.getAttribute('aria-label') ?? hit.textContent!.trim())
    }, true)
    return hits
  })
  await stopClock(page)
  const place = await middleOf(tapped)
  await page.touchscreen.tap(...place)
  // The app pauses when an animation starts, which takes two of the browser's frames. Wait for them after each step of the clock:
  // without a frame in between, the animation would end before it has started.
  const body = (await page.$('body'))!
  const isPaused = () => page.locator('.page-paused, body[style*=pointer-events]').count()
  do {
    await page.clock.runFor(10)
    await body.waitForElementState('stable')
  } while (!await isPaused())
  await page.clock.runFor(50)
  await page.locator('[class*=-enter-active], [class*=-leave-active]').first().waitFor({ state: 'detached' })
  await page.clock.runFor(150)
  const elsewhere = await middleOf(other)
  // The user aimed this tap at the former screen.
  await page.touchscreen.tap(...elsewhere)
  await page.clock.runFor(180)
  await page.touchscreen.tap(...place)
  await page.touchscreen.tap(...elsewhere)
  expect(await hits.jsonValue()).toEqual([tapped, other])
})

it('ignores the second tap of a double tap on a field if the keyboard has lifted the send button under the finger', async ({ page }) => {
  await page.clock.install()
  await signIn(page, 'test3', '/pages/government/villageManage/personManage/personDetail/personEdit')
  const send = top(page).getByRole('button', { name: '确认' })
  const clicks = await send.evaluateHandle((button) => {
    const clicks: Event[] = []
    button.addEventListener('click', click => clicks.push(click))
    return clicks
  })
  const { width, height } = page.viewportSize()!
  const household = field(page, '户号')
  // Without a text, the field would show an error when it loses the focus.
  await household.fill('12')
  const [{ y: above }, { y: below }] = [(await household.boundingBox())!, (await send.boundingBox())!]
  await tapTwice(page, household, async () => {
    // The keyboard opens.
    await page.setViewportSize({ width, height: height - (below - above) })
    return true
  })
  expect(await clicks.evaluate(clicks => clicks.length)).toBe(0)
})
