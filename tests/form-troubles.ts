import type { Locator, Page } from 'playwright-core'
import { refusalText } from '@platform/grpc'
import { elapse, expect, it, loseConnection, platform, press, resetPlatform, sees, signIn, text, top, withinReach } from './app'
import { userCentre, watchRequests } from './visits'

export interface FormCase {
  /** The account that fills in the form. */
  as: string
  /** The route of the form's page, with its query. */
  route: string | (() => string)
  /** Fills in the whole form. If `route` does not show the form at once, opens it first. */
  fill: (page: Page) => Promise<unknown>
  /** The button that sends the form. If a confirmation dialog follows, also the button there: `['删除', '确定']`. */
  send: string | [string, string]
  /** The service method that stores the form. */
  method: string
  /** The message on success, if there is one. */
  done?: string | RegExp
  /** The message that the app shows when the service refuses the write. By default it is the service's own message, `refusalText`. */
  refused?: string
  /** True for a record that the user cannot change after sending it, such as an order. */
  isFinal?: boolean
  /** True if the app cannot find out after a lost reply whether the record was stored. The user then has to check. */
  cannotVerify?: boolean
}

/**
 * Tests how each form handles failures when it is sent: `testForms({ 'a new villager': { as, route, fill, send, method, done } })`.
 * The form must keep its input and must not report a failure as a success. The user must be able to try again at once, but nothing may be
 * stored twice. The keyboard's confirm key must not send the form.
 */
export function testForms(forms: Record<string, FormCase>) {
  for (const [name, form] of Object.entries(forms)) {
    it(`the form for ${name} keeps its input when sending fails, and stores it only once, also after lost replies`, async ({ page, phoneOf, allowedErrors }) => {
      allowedErrors.push(/UNAVAILABLE|PERMISSION_DENIED|Failed to load resource|503|网络|获取失败|没有访问权限|记录不存在/, new RegExp(refusalText))
      const settled = watchRequests(page)
      await signIn(page, form.as, userCentre)
      await open(page, form)
      // Wait for all requests of the page, such as pictures: they would fail once the phone is offline.
      await settled()
      const before = await readInput(page)
      const failsWith = async (message: string | RegExp) => {
        await (await sendButton(page, form)).click()
        await sees(page, message)
        expect(await page.locator('.app-toast[role=status]').filter({ hasNotText: message }).count()).toBe(0)
      }
      const keepsInput = () => expect.poll(() => readInput(page)).toEqual(before)

      // Send offline first, so that the test fails if the app loads part of its code only when the form is sent.
      await page.context().setOffline(true)
      await failsWith(/网络连接失败|未能加载最新内容/)
      await page.context().setOffline(false)
      await keepsInput()

      platform.trouble(form.method, 'refuse')
      await failsWith(form.refused ?? refusalText)
      await keepsInput()

      platform.trouble(form.method, 7)
      await failsWith('没有访问权限')
      await keepsInput()

      const calls = await holdCalls(page, form)
      await pressConfirmKey(page)
      expect(calls.count()).toBe(0)
      await (await sendButton(page, form)).dblclick()
      await expect.poll(calls.count).toBe(1)
      await calls.succeed()
      expect(calls.count()).toBe(1)
      const stored = platform.changes()
      expect(stored).not.toEqual([])
      await page.close()

      for (const connection of ['loses one reply', 'breaks'] as const) {
        resetPlatform()
        const phone = await phoneOf(form.as, userCentre)
        expect(await sendUntilStored(phone, form, connection)).toEqual(stored)
        await phone.close()
      }
    })

    it(`the form for ${name} reports its success after the user has left it, and does not open another page`, async ({ page }) => {
      await signIn(page, form.as, userCentre)
      const below = await open(page, form)
      const calls = await holdCalls(page, form)
      await (await sendButton(page, form)).click()
      await expect.poll(calls.count).toBe(1)
      while (page.url() !== below) {
        const address = page.url()
        const left = await top(page).elementHandle()
        await page.goBack()
        // Wait until the page closes, unless the back key has closed only a sheet: the URL then stays the same.
        await expect.poll(async () => page.url() === address || await left!.evaluate(host => !host.isConnected || host.matches('.page-leave-active'))).toBe(true)
      }

      await calls.succeed()
      await page.locator('.app-toast').waitFor({ state: 'detached' })
      await elapse(page)
      expect([page.url(), calls.count()]).toEqual([below, 1])
    })
  }
}

/**
 * Waits until a message appears. Unlike `sees`, it does not first wait for a page that is being opened: the message may disappear
 * meanwhile.
 */
const appears = (message: Locator) => expect.poll(() => message.count(), { timeout: 20_000, message: `${message} has not appeared` }).toBeGreaterThan(0)

/**
 * Sends the form until it is stored, and returns the changes to the stored records. If the connection breaks, the user edits the form before
 * sending it again:
 * - a form whose record can be changed is first sent with a typo, which the second try corrects;
 * - a form with `isFinal` is first sent correctly. The user then adds a typo, but cancels when the app says that the form is already stored.
 */
async function sendUntilStored(page: Page, form: FormCase, connection: 'loses one reply' | 'breaks') {
  const { method, done, cannotVerify, isFinal, send } = form
  const settled = watchRequests(page)
  await open(page, form)
  const typo = typoIn(page)
  let reconnect = () => {}
  if (connection === 'breaks') {
    if (!isFinal)
      await typo.make()
    reconnect = loseConnection(method)
  }
  else {
    platform.trouble(method, 'lost')
  }
  await (await sendButton(page, form)).click()

  if (connection === 'breaks' || cannotVerify) {
    await sees(page, '可能已经成功')
    reconnect()
    await press(page, '我知道了')
    if (cannotVerify)
      return platform.changes()
    await elapse(page)
    await settled()
    // Stop here if the app has already found the stored record and closed the form.
    if (isFinal && !await page.getByRole('button', { name: [send].flat()[0], exact: true }).count())
      return platform.changes()
    await (isFinal ? typo.make() : typo.correct())
    const question = text(page, '上次提交的内容已经保存')
    // Instead of this question, the app may show a message that the record has changed, is already stored or no longer exists.
    const notice = text(page, /内容有更新|已经记录过|记录不存在|请选择要删除|请至少选择|您已完成|上次提交已经成功/)
    await Promise.race([sendButton(page, form).then(button => button.click()), appears(notice)])
    await Promise.race([appears(question.or(notice)), done ? appears(text(page, done)) : elapse(page, 3000)])
    // Use `last()`, because a dialog below the question may have a button with the same name.
    if (await question.count())
      await page.getByRole('button', { name: isFinal ? '取消' : '修改已保存的内容' }).last().click()
    else if (isFinal || await notice.count())
      return platform.changes()
  }
  await (done && !(connection === 'breaks' && isFinal) ? appears(text(page, done)) : elapse(page, 1000).then(settled))
  return platform.changes()
}

/** `make` adds a typo to the last text field that has a value, and `correct` removes the typo. */
function typoIn(page: Page) {
  let correct = async () => {}
  return {
    async make() {
      // A sheet covers the fields of the page below it.
      const sheet = page.getByRole('dialog').filter({ visible: true })
      // Skip passwords: they are typed twice, and the two must be equal.
      const fields = (await sheet.count() ? sheet.last() : page).locator('.van-field :is(input:not([type=password]), textarea):read-write:not([inert] *, .van-search *)').filter({ visible: true })
      for (const field of (await fields.all()).reverse()) {
        const value = await field.inputValue()
        // Skip identity numbers: with a typo, their check digit would be wrong and the form would not be sent.
        if (!value || /^\d{17}/.test(value))
          continue
        await field.fill(/\d$/.test(value) ? value.slice(0, -1) + (Number(value.at(-1)) + 1) % 10 : `${value}好`)
        correct = () => field.fill(value)
        return
      }
    },
    correct: () => correct(),
  }
}

/**
 * Opens the form and fills it in. The phone must show the user centre. That page and 关于我们 (about us) stay open below the form, so that the
 * test notices if the app goes back too far. Returns the URL of 关于我们.
 */
async function open(page: Page, { route, fill }: FormCase) {
  await text(page, '关于我们').click()
  await sees(page, '我们的目标是')
  const below = page.url()
  await page.goto(`/#${typeof route === 'string' ? route : route()}`)
  await text(page, '我们的目标是').waitFor({ state: 'hidden' })
  await fill(page)
  return below
}

/** Returns the button that finally sends the form, after opening the confirmation dialog if there is one. */
async function sendButton(page: Page, { send }: FormCase) {
  if (typeof send !== 'string')
    await press(page, send[0])
  const name = typeof send === 'string' ? send : send[1]
  return page.getByRole('button', { name, exact: true }).and(page.locator(withinReach)).last()
}

/** Presses the keyboard's confirm key in the first text field, if there is one. */
async function pressConfirmKey(page: Page) {
  const field = page.locator('.van-field input:read-write:not([inert] *, .van-search *)').filter({ visible: true }).first()
  if (await field.count())
    await field.press('Enter')
  await elapse(page, 100)
}

/** Returns the URL, and everything that is typed, selected or ticked on the page. */
function readInput(page: Page) {
  return page.evaluate(() => [
    location.hash,
    ...Array.from(document.querySelectorAll<HTMLInputElement>('input, textarea, .van-field, [aria-checked=true]'))
      .filter(element => element.offsetParent && !element.closest('[inert]'))
      .map(element => element.value ?? element.textContent),
  ])
}

/** Holds back the calls that send the form, until `succeed()` lets them reach the services. */
async function holdCalls(page: Page, { method, done }: FormCase) {
  let count = 0
  let release!: () => void
  const released = new Promise<void>(resolve => release = resolve)
  await page.route(`**/${method}`, async (route) => {
    count++
    await released
    await route.continue()
  })
  async function succeed() {
    const answer = page.waitForResponse(`**/${method}`)
    release()
    await (await answer).finished()
    await (done ? appears(text(page, done)) : elapse(page))
    expect(await page.locator('.app-toast[role=alert]').count()).toBe(0)
  }
  return { count: () => count, succeed }
}
