import type { BrowserContext, BrowserContextOptions, Page } from 'playwright-core'
import type { RunnerTestCase as Test } from 'vitest'
import process from 'node:process'
import { afterAll, expect, onTestFinished, test } from 'vitest'
import { launchBrowser, phoneContext } from '../scripts/browser'
import { openAs } from '../scripts/open-as'
import { serve } from '../scripts/server'
import { actAfterNavigation } from './gestures'
import { useHands } from './hands'
import { beOldPhone } from './old-phone'

export * from './gestures'
export { expect, openAs as signIn }

/**
 * Serves the built app and the simulated services (`platform`), separately for each test file. The services have a different origin from
 * the app, as in production.
 */
const [server, browser] = await Promise.all([serve({ apart: true, built: true }), launchBrowser()])
export const { platform } = server
const usual = { ...platform.options, log: () => {} }

afterAll(async () => {
  await browser.close()
  await server.close()
})

/** Resets all records and options of the platform to their initial state. */
export function resetPlatform() {
  platform.reset()
  Object.assign(platform.options, usual)
}

/**
 * Breaks the connection at the next call of this method: the call is carried out, but its reply and all later calls are lost.
 * Returns a function that restores the connection.
 */
export function loseConnection(method: string) {
  platform.trouble(method, 'lost')
  let isDead = false
  platform.options.isDown = (path) => {
    const isDown = isDead
    isDead ||= path.endsWith(`/${method}`)
    return isDown
  }
  return () => void (platform.options.isDown = () => false)
}

/**
 * Opens a browser context that behaves like one of the oldest supported phones, with empty storage. `options` can change it, for example into
 * a computer.
 */
export async function newPhone(options: BrowserContextOptions = {}) {
  // Real phones have a scale factor of at least 2, but that would only slow the tests down: they compare no screenshots.
  const context = await browser.newContext({ ...phoneContext, deviceScaleFactor: 1, timezoneId: process.env.TZ, baseURL: server.url, ...options })
  context.setDefaultTimeout(20_000)
  await context.addInitScript(beOldPhone)
  return context
}

interface Phone {
  /** The browser page of a phone. The app is not open yet: start with `page.goto('/')` or `signIn`. */
  page: Page
  /** Opens the app on another phone, signed in as this user: `const head = await phoneOf('test3')`. */
  phoneOf: (name: string, route?: string) => Promise<Page>
  /** A console error or an uncaught exception fails the test, unless it matches one of these patterns. */
  allowedErrors: RegExp[]
}

/** Logs what the phones show. After a failed test, this and the last requests usually explain why an expected text is missing. */
async function logScreens(phones: BrowserContext[]) {
  for (const page of phones.flatMap(phone => phone.pages()))
    console.log(`\n${page.url()}\n${await page.locator('#app').ariaSnapshot({ timeout: 5000 }).catch(String)}`)
}

export const it = test.extend<Phone>({
  // eslint-disable-next-line no-empty-pattern
  allowedErrors: async ({}, use) => use([]),

  page: async ({ allowedErrors, task }, use) => {
    resetPlatform()
    await withPhones(allowedErrors, task, async addPhone => use(await addPhone()))
    if (task.result?.state === 'fail')
      console.log(`\nThe last requests:\n${platform.describeRequests()}`)
  },

  // Depends on the fixture `page`, because that resets the platform.
  phoneOf: ({ allowedErrors, page: _, task }, use) => withPhones(allowedErrors, task, addPhone => use(async (name, route) => {
    const page = await addPhone()
    await openAs(page, name, route)
    return page
  })),
})

/**
 * Returns whether a URL contains an identity or phone number, which would stay in the browser history. The parameter `sim` is allowed:
 * tests use it to set the phone's own number.
 */
function hasPersonalNumber(url: string) {
  const values = [...new URLSearchParams(url.split('#')[1]?.split('?')[1])]
  return values.some(([key, value]) => key !== 'sim' && /(?:^|[^\da-f-])(?:1[3-9]\d{9}|[1-9]\d{16}[\dX])(?![\da-f-])/i.test(value))
}

async function withPhones(allowedErrors: RegExp[], task: Readonly<Test>, use: (addPhone: () => Promise<Page>) => Promise<void>) {
  const phones: BrowserContext[] = []
  const errors: string[] = []
  let isClosed = false
  // Check in `onTestFinished`: an error thrown at the end of this function would also fail the retry of the test.
  onTestFinished(() => expect(errors.filter(error => !allowedErrors.some(allowed => allowed.test(error)))).toEqual([]))
  await use(async () => {
    const phone = await newPhone()
    phones.push(phone)
    const page = await phone.newPage()
    await actAfterNavigation(page)
    if (process.env.HANDS)
      useHands(page)
    const route = page.route.bind(page)
    // Ignore errors of route handlers that are still running when the phone is closed.
    page.route = (url, answer, options) => route(url, async (...call) => {
      try {
        await answer(...call)
      }
      catch (error) {
        if (!isClosed)
          throw error
      }
    }, options)
    page.on('console', message => message.type() === 'error' && errors.push(message.text()))
    page.on('pageerror', error => errors.push(`${error.stack || error}`))
    page.on('framenavigated', frame => hasPersonalNumber(frame.url()) && errors.push(`a personal number in the URL: ${frame.url()}`))
    return page
  })
  if (task.result?.state === 'fail')
    await logScreens(phones)
  isClosed = true
  await Promise.all(phones.map(phone => phone.close()))
}
