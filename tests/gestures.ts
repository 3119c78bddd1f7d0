import type { Locator, Page } from 'playwright-core'
import { Buffer } from 'node:buffer'

/** Pages below the top one stay in the document, and what has closed for a moment: a page, a sheet, a dialog. */
export const withinReach = ':not([inert] *, [class*=-leave-active], [class*=-leave-active] *)'

const escaped = (text: string) => text.replace(/\W/g, '\\$&')

const icons = '[\\uE000-\\uF8FF\\s]*'
const named = (name: string) => ({ name: new RegExp(`^${icons}${escaped(name)}${icons}$`) })

/**
 * The user looks before he taps: each gesture waits for the page that is on its way. Who does not wait taps with
 * `{ force: true }`, or goes back by `history.back()`.
 */
export async function lookFirst(page: Page) {
  const coming = page.locator('body[aria-busy=true]')
  await page.addLocatorHandler(coming, async () => {})
  const { goto, goBack, goForward } = page
  const afterwards = <Args extends unknown[], Reply>(go: (...args: Args) => Promise<Reply>) => async (...args: Args) => {
    await coming.waitFor({ state: 'detached' })
    return go.apply(page, args)
  }
  Object.assign(page, { goto: afterwards(goto), goBack: afterwards(goBack), goForward: afterwards(goForward) })
}

/** The page that the user sees, without its sheets and dialogs. */
export const top = (page: Page) => page.locator('.page-host:not(.page-below, .page-leave-active)')

export const onTop = (page: Page, words: string) => top(page).getByText(words)

/** A text that the user sees: on the top page, in a sheet, a dialog or a message. */
export const text = (page: Page, words: string | RegExp) => page.getByText(words).and(page.locator(withinReach)).filter({ visible: true })

/** Waits until the user sees each of these texts. */
export async function sees(page: Page, ...texts: (string | RegExp)[]) {
  for (const words of texts)
    await text(page, words).first().waitFor()
}

/** Taps the button, tab or link of this name; icons beside it do not count. */
export async function press(page: Page, name: string, role: 'button' | 'tab' | 'link' | 'radio' | 'checkbox' = 'button') {
  await page.getByRole(role, named(name)).and(page.locator(withinReach)).click()
}

/** The text field of this label or placeholder. */
export const field = (page: Page, name: string) => page.getByRole('textbox', { name, exact: true }).and(page.locator(withinReach))

/** Types into the text fields of these labels. */
export async function fill(page: Page, values: Record<string, string>) {
  for (const [label, value] of Object.entries(values))
    await field(page, label).fill(value)
}

/** Opens the picker of this label and taps an option; several in a row for one that leads from town to village. */
export async function choose(page: Page, label: string, ...options: string[]) {
  await page.getByRole('button', { name: new RegExp(`^${escaped(label)}(\\s|$)`) }).and(page.locator(withinReach)).click()
  for (const name of options)
    await page.getByRole('option', named(name)).or(page.getByRole('menuitemradio', named(name))).last().click()
  // The next picker may offer the same.
  await page.getByRole('option').or(page.getByRole('menuitemradio')).first().waitFor({ state: 'hidden' })
}

/** Sets the date field of this label, in one part of the page where others have the same: `'2026-03-05'` or `'2026-03-05 08:30'`, or where the wheels stand. */
export async function chooseDate(page: Page, label: string, date = '', within: Page | Locator = page) {
  await within.getByRole('button', { name: new RegExp(`^${escaped(label)}(\\s|$)`) }).and(page.locator(withinReach)).click()
  const wheels = page.locator('.date-wheels').filter({ visible: true })
  // No pointer reaches what a wheel has turned away.
  for (const [index, part] of (date.match(/\d+/g) ?? []).entries())
    await wheels.locator('.van-picker-column').nth(index).getByText(new RegExp(`^${part}\\D$`)).dispatchEvent('click')
  await press(page, '确定')
  await wheels.waitFor({ state: 'hidden' })
}

/** Has the phone wait for the answers to this call until the function is called that it gives. */
export async function hold(page: Page, method: string) {
  let release!: () => void
  const isReleased = new Promise<void>(resolve => release = resolve)
  await page.route(`**/${method}`, async (route) => {
    const response = await route.fetch()
    await isReleased
    await route.fulfill({ response })
  })
  return release
}

/** Lets so many ms pass for the phone, which a busy machine slows down with the app: before a look at what must not have happened. */
export async function elapse(page: Page, time = 300) {
  await page.evaluate(time => new Promise(done => setTimeout(() => requestAnimationFrame(() => setTimeout(done)), time)), time)
}

/** Brings the app back after a quarter of an hour in the background: all that is shown loads again. */
export function comeBackLater(page: Page) {
  return page.evaluate(() => {
    const { now } = Date
    Date.now = () => now() + 15 * 60_000
    document.dispatchEvent(new Event('visibilitychange'))
  })
}

/** Stops the phone's clock, so that a moment of the app lasts until the test lets time pass. The test has begun with `page.clock.install()`. */
export async function stopClock(page: Page) {
  // Only a time to come can be set, and what has moved before has come to rest by then.
  await page.clock.pauseAt(await page.evaluate(() => Date.now()) + 5000)
}

/** Taps twice in the same place, the second time as soon as the page has changed: by the phone's clock, which the test has begun with (`page.clock.install()`). */
export async function tapTwice(page: Page, target: Locator, hasChanged: () => Promise<boolean>) {
  const position = { x: 5, y: 5 }
  // A page that still slides in would stand still with the clock, and take no tap.
  await target.click({ position, trial: true })
  await stopClock(page)
  const { x, y } = (await target.boundingBox())!
  await target.click({ position })
  while (!await hasChanged())
    await page.clock.runFor(10)
  // Two frames later: he taps at what has been drawn.
  await (await page.$('body'))!.waitForElementState('stable')
  await page.mouse.click(x + position.x, y + position.y)
  await page.clock.resume()
  await elapse(page, 500)
}

interface File { name: string, mimeType: string, buffer: Buffer }

/** Taps the button of this name, or does what is given, and hands a file to the chooser that opens: a photograph unless another is given. */
export async function givePicture(page: Page, open: string | (() => Promise<unknown>) = '添加图片', file?: File) {
  const given = file ?? await photograph(page)
  const [chooser] = await Promise.all([page.waitForEvent('filechooser'), typeof open === 'string' ? press(page, open) : open()])
  await chooser.setFiles(given)
}

async function photograph(page: Page): Promise<File> {
  const url = await page.evaluate(() => {
    const canvas = Object.assign(document.createElement('canvas'), { width: 800, height: 600 })
    Object.assign(canvas.getContext('2d')!, { fillStyle: 'seagreen' }).fillRect(0, 0, 800, 600)
    return canvas.toDataURL('image/jpeg')
  })
  return { name: 'IMG_1.jpg', mimeType: 'image/jpeg', buffer: Buffer.from(url.split(',')[1]!, 'base64') }
}
