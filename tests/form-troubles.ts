import type { Page } from 'playwright-core'
import { refusalText } from '@platform/grpc'
import { elapse, expect, it, loseLine, platform, press, resetPlatform, sees, signIn, text, top, withinReach } from './app'
import { watchRequests } from './visits'

export interface FormCase {
  /** Who fills it in. */
  as: string
  /** Its page, with the query. */
  route: string | (() => string)
  /** Leads from the page to a form that can be sent. */
  fill: (page: Page) => Promise<unknown>
  /** The button that sends; with the answer to its question when it asks one: `['删除', '确定']`. */
  send: string | [string, string]
  /** The service method that writes. */
  method: string
  /** What the user reads on success, if anything. */
  done?: string | RegExp
  /** What he reads of a refusal in the reply, where that is not the platform's own text. */
  refused?: string
  /** Nobody can change what has been sent. */
  isFinal?: boolean
  /** No service tells whether a lost write was done: he has to look for himself. */
  untold?: boolean
}

/**
 * Tries each form against what can happen to a write: `testForms({ 'a leave request': { as, route, fill, send, method, done } })`.
 * Nothing typed is lost, nothing is sent twice or by the keyboard's confirm key, no failure reads as success, and the next tap works.
 */
export function testForms(forms: Record<string, FormCase>) {
  for (const [name, form] of Object.entries(forms)) {
    it(`${name}: survives every failure, and is then sent once for two taps`, async ({ page, allowedErrors }) => {
      allowedErrors.push(/UNAVAILABLE|PERMISSION_DENIED|Failed to load resource|网络|没有访问权限/, new RegExp(refusalText))
      const settled = watchRequests(page)
      await open(page, form)
      // A picture that is still on its way would be lost with the connection.
      await settled()
      const before = await entered(page)
      const told = async (words: string) => {
        await (await lastButton(page, form)).click()
        await sees(page, words)
        expect(await page.locator('.app-toast[role=status]').count()).toBe(0)
      }
      const kept = () => expect.poll(() => entered(page)).toEqual(before)

      // First of all: what the write needs must have come with the page.
      await page.context().setOffline(true)
      await told('网络连接失败')
      await page.context().setOffline(false)
      await kept()

      platform.trouble(form.method, 'refuse')
      await told(form.refused ?? refusalText)
      await kept()

      platform.trouble(form.method, 7)
      await told('没有访问权限')
      await kept()

      const calls = await holdCalls(page, form)
      await endTyping(page)
      expect(calls.count()).toBe(0)
      await (await lastButton(page, form)).dblclick()
      await expect.poll(calls.count).toBe(1)
      await calls.succeed()
      expect(calls.count()).toBe(1)
    })

    it(`${name}: is stored as by one quiet try, whatever replies are lost`, async ({ phoneOf, allowedErrors }) => {
      allowedErrors.push(/UNAVAILABLE|Failed to load resource|503|网络|获取失败|记录不存在/)
      const written: string[][] = []
      for (const line of ['good', 'loses a reply', 'goes dead'] as const) {
        resetPlatform()
        const page = await phoneOf(form.as)
        written.push(await story(page, form, line))
        await page.close()
      }
      expect(written[0]).not.toEqual([])
      expect(written[1]).toEqual(written[0])
      expect(written[2]).toEqual(written[0])
    })

    it(`${name}: tells of a late success, and leaves the user where he has gone`, async ({ page }) => {
      const below = await open(page, form)
      const calls = await holdCalls(page, form)
      await (await lastButton(page, form)).click()
      await expect.poll(calls.count).toBe(1)
      while (page.url() !== below) {
        const address = page.url()
        const left = await top(page).elementHandle()
        await page.goBack()
        // A sheet takes a back key of its own: then the page has its address again.
        await expect.poll(async () => page.url() === address || await left!.evaluate(host => !host.isConnected || host.matches('.page-leave-active'))).toBe(true)
      }

      await calls.succeed()
      await page.locator('.app-toast').waitFor({ state: 'detached' })
      await elapse(page)
      expect([page.url(), calls.count()]).toEqual([below, 1])
    })
  }
}

/** Waits for a message, which may go again before the page has come that is on its way. */
const hears = (page: Page, words: string | RegExp) => expect.poll(() => text(page, words).count(), { timeout: 20_000 }).toBeGreaterThan(0)

type Line = 'good' | 'loses a reply' | 'goes dead'

/**
 * Sends the form until it is stored, and answers what has been written. Where the line goes dead there is a slip in it, which he
 * puts right before his second try; what nobody can change any more he changes then, and thinks better of it.
 */
async function story(page: Page, form: FormCase, line: Line) {
  const { method, done, untold, isFinal, send } = form
  const settled = watchRequests(page)
  await open(page, form)
  const slip = slipIn(page)
  let revive = () => {}
  if (line === 'goes dead') {
    if (!isFinal)
      await slip.make()
    revive = loseLine(method)
  }
  else if (line === 'loses a reply') {
    platform.trouble(method, 'lost')
  }
  await (await lastButton(page, form)).click()

  if (line === 'goes dead' || (line === 'loses a reply' && untold)) {
    await sees(page, '可能已经成功')
    revive()
    await press(page, '我知道了')
    if (untold)
      return platform.changes()
    await settled()
    await elapse(page)
    // What can be done only once has no form any more, once its sheet is down.
    if (isFinal && !await page.getByRole('button', { name: [send].flat()[0], exact: true }).count())
      return platform.changes()
    await (isFinal ? slip.make() : slip.mend())
    const question = text(page, '上次提交的内容已经保存')
    // By now his record shows what he has done, or is gone.
    const news = text(page, /内容有更新|已经记录过|记录不存在|请选择要删除|请至少选择|您已完成|上次提交已经成功/)
    await Promise.race([lastButton(page, form).then(button => button.click()), news.first().waitFor()])
    await Promise.race([question.waitFor(), news.first().waitFor(), done ? hears(page, done) : elapse(page, 3000)])
    // A dialog below has a button of the same name.
    if (await question.count())
      await page.getByRole('button', { name: isFinal ? '取消' : '修改已保存的内容' }).last().click()
    else if (isFinal || await news.count())
      return platform.changes()
  }
  await (done && !(line === 'goes dead' && isFinal) ? hears(page, done) : elapse(page, 1000).then(settled))
  return platform.changes()
}

/** A mistyped word or figure in the last text field that has one. */
function slipIn(page: Page) {
  let mend = async () => {}
  return {
    async make() {
      // A password is typed twice.
      const fields = page.locator('.van-field :is(input:not([type=password]), textarea):read-write:not([inert] *, .van-search *)').filter({ visible: true })
      for (const field of (await fields.all()).reverse()) {
        const value = await field.inputValue()
        // An identity number has a check digit.
        if (!value || /^\d{17}/.test(value))
          continue
        await field.fill(/\d$/.test(value) ? value.slice(0, -1) + (Number(value.at(-1)) + 1) % 10 : `${value}好`)
        mend = () => field.fill(value)
        return
      }
    },
    mend: () => mend(),
  }
}

/** Opens the form over two other pages, so that a step back too many shows. Answers the address below it. */
async function open(page: Page, { as, route, fill }: FormCase) {
  await signIn(page, as, '/pages/user/user')
  await text(page, '关于我们').click()
  await sees(page, '我们的目标是')
  const below = page.url()
  await page.goto(`/#${typeof route === 'string' ? route : route()}`)
  await text(page, '我们的目标是').waitFor({ state: 'hidden' })
  await fill(page)
  return below
}

async function lastButton(page: Page, { send }: FormCase) {
  if (typeof send !== 'string')
    await press(page, send[0])
  const name = typeof send === 'string' ? send : send[1]
  return page.getByRole('button', { name, exact: true }).and(page.locator(withinReach)).last()
}

/** Taps the keyboard's confirm key in a text field, where there is one. */
async function endTyping(page: Page) {
  const field = page.locator('.van-field input:read-write:not([inert] *, .van-search *)').filter({ visible: true }).first()
  if (await field.count())
    await field.press('Enter')
  await elapse(page, 100)
}

/** The address, and all that is typed, chosen or ticked. */
function entered(page: Page) {
  return page.evaluate(() => [
    location.hash,
    ...Array.from(document.querySelectorAll<HTMLInputElement>('input, textarea, .van-field, [aria-checked=true]'))
      .filter(element => element.offsetParent && !element.closest('[inert]'))
      .map(element => element.value ?? element.textContent),
  ])
}

/** Keeps the calls of a form on the line until they may succeed. */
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
    await (done ? hears(page, done) : elapse(page))
    expect(await page.locator('.app-toast[role=alert]').count()).toBe(0)
  }
  return { count: () => count, succeed }
}
