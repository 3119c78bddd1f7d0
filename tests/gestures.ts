import type { Locator, Page } from 'playwright-core'
import { Buffer } from 'node:buffer'
import process from 'node:process'
import { selectors } from 'playwright-core'

// Playwright evaluates `:not` itself, which takes long on a page with many elements. With this engine, the browser does it.
await selectors.register('native', { content: `({
  query: (root, selector) => root.querySelector(selector),
  queryAll: (root, selector) => Array.from(root.querySelectorAll(selector)),
})` }, { contentScript: true })

/**
 * Matches only elements that the user can reach. The document also contains the pages below the top one, pages, sheets and dialogs that are
 * closing, and texts for screen readers only.
 */
export const withinReach = 'native=:not([inert] *, [class*=-leave-active], [class*=-leave-active] *, .announcement *)'

const escaped = (text: string) => text.replace(/\W/g, '\\$&')

const icons = '[\\uE000-\\uF8FF\\s]*'
const named = (name: string) => ({ name: new RegExp(`^${icons}${escaped(name)}${icons}$`) })

/**
 * Makes every tap and navigation wait until the page that is being opened is shown, as a user would.
 * To act earlier, a test taps with `{ force: true }`, or goes back with `history.back()`.
 */
export async function actAfterNavigation(page: Page) {
  const openingPage = page.locator('body[aria-busy=true]')
  await page.addLocatorHandler(openingPage, async () => {})
  const { goto, goBack, goForward } = page
  const afterwards = <Args extends unknown[], Reply>(go: (...args: Args) => Promise<Reply>) => async (...args: Args) => {
    await openingPage.waitFor({ state: 'detached' })
    return go.apply(page, args)
  }
  Object.assign(page, { goto: afterwards(goto), goBack: afterwards(goBack), goForward: afterwards(goForward) })
}

/** The page that the user sees, without the pages below it. */
export const top = (page: Page) => page.locator('.page-host:not(.page-below, .page-leave-active)')

export const onTop = (page: Page, words: string) => top(page).getByText(words)

/**
 * With `ROUGH=1` the services report a success without words, so the app shows words of its own. "可能已经成功" is the app's own message about a
 * lost reply.
 */
const expected = (words: string | RegExp) => process.env.ROUGH && typeof words === 'string' && /成功/.test(words) && !words.includes('可能') ? /(?<!可能已经)成功/ : words

/** Finds a text that the user can see: on the top page, or in a sheet, dialog or message. */
export const text = (page: Page, words: string | RegExp) => page.getByText(expected(words)).and(page.locator(withinReach)).filter({ visible: true })

/** Waits until the user sees each of these texts. */
export async function sees(page: Page, ...texts: (string | RegExp)[]) {
  for (const words of texts)
    await text(page, words).first().waitFor()
}

/** Taps the button, tab, link, radio button or checkbox with this name. Icons beside the text are ignored. */
export async function press(page: Page, name: string, role: 'button' | 'tab' | 'link' | 'radio' | 'checkbox' = 'button') {
  await page.getByRole(role, named(name)).and(page.locator(withinReach)).click()
}

/** The text field with this label or placeholder. */
export const field = (page: Page, name: string) => page.getByRole('textbox', { name, exact: true }).and(page.locator(withinReach))

/** Types into the text fields with these labels. */
export async function fill(page: Page, values: Record<string, string>) {
  for (const [label, value] of Object.entries(values))
    await field(page, label).fill(value)
}

/** Opens the picker with this label and taps an option. If the picker has several levels, such as town and village, pass an option for each. */
export async function choose(page: Page, label: string, ...options: string[]) {
  await page.getByRole('button', { name: new RegExp(`^${escaped(label)}(\\s|$)`) }).and(page.locator(withinReach)).click()
  for (const name of options)
    await page.getByRole('option', named(name)).or(page.getByRole('menuitemradio', named(name))).last().click()
  // Wait until the picker is closed: the next one may have an option with the same name.
  await page.getByRole('option').or(page.getByRole('menuitemradio')).first().waitFor({ state: 'hidden' })
}

/**
 * Sets the date field with this label to a date like `'2026-03-05'` or `'2026-03-05 08:30'`. Without `date`, it confirms the date that the
 * picker shows.
 * `within`: the part of the page to search, if several fields have this label.
 */
export async function chooseDate(page: Page, label: string, date = '', within: Page | Locator = page) {
  await within.getByRole('button', { name: new RegExp(`^${escaped(label)}(\\s|$)`) }).and(page.locator(withinReach)).click()
  const wheels = page.locator('.date-wheels').filter({ visible: true })
  // Options scrolled out of the picker cannot be clicked, so dispatch the event.
  for (const [index, part] of (date.match(/\d+/g) ?? []).entries())
    await wheels.locator('.van-picker-column').nth(index).getByText(new RegExp(`^${part}\\D$`)).dispatchEvent('click')
  await press(page, '确定')
  await wheels.waitFor({ state: 'hidden' })
}

/** Holds back the replies to this method until the test calls the returned function. The services still carry out the calls at once. */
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

/**
 * Waits `time` ms. Use it before checking that something has not happened. The timer runs in the page, so a busy machine delays it as much
 * as the app.
 */
export async function elapse(page: Page, time = 300) {
  await page.evaluate(time => new Promise(done => setTimeout(() => requestAnimationFrame(() => setTimeout(done)), time)), time)
}

/** Simulates a return to the app after 15 minutes in the background. The app then reloads the data on the screen. */
export function comeBackLater(page: Page) {
  return page.evaluate(() => {
    const { now } = Date
    Date.now = () => now() + 15 * 60_000
    document.dispatchEvent(new Event('visibilitychange'))
  })
}

/**
 * Stops the phone's clock, so that the app's timers run only when the test advances the clock. The test must have called
 * `page.clock.install()` first.
 */
export async function stopClock(page: Page) {
  // `pauseAt` accepts only a time in the future. On a busy machine the call may arrive late, so add 5 s.
  await page.clock.pauseAt(await page.evaluate(() => Date.now()) + 5000)
}

/**
 * Taps twice in the same place, the second time as soon as `hasChanged` returns true. The clock is simulated, so that a busy machine
 * does not delay the second tap: the test must have called `page.clock.install()` first.
 */
export async function tapTwice(page: Page, target: Locator, hasChanged: () => Promise<boolean>) {
  const position = { x: 5, y: 5 }
  // Wait until the page accepts taps. A new page ignores them for a moment, and would do so forever once the clock is stopped.
  await target.click({ position, trial: true })
  await stopClock(page)
  const { x, y } = (await target.boundingBox())!
  await target.click({ position })
  while (!await hasChanged())
    await page.clock.runFor(10)
  // Wait for two frames, so that the second tap hits the changed page.
  await (await page.$('body'))!.waitForElementState('stable')
  await page.mouse.click(x + position.x, y + position.y)
  await page.clock.resume()
  await elapse(page, 500)
}

interface File { name: string, mimeType: string, buffer: Buffer }

/**
 * Opens a file chooser and selects one or more files in it, by default a photo. `open`: the name of the button that opens the chooser, or a
 * function that does.
 */
export async function givePicture(page: Page, open: string | (() => Promise<unknown>) = '添加图片', files?: File | File[]) {
  const given = files ?? await photograph(page)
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
