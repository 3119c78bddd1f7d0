import type { BrowserContext, Page } from 'playwright-core'
import type { RunnerTestCase as Test } from 'vitest'
import process from 'node:process'
import { afterAll, expect, onTestFinished, test } from 'vitest'
import { launchBrowser, phoneContext } from '../scripts/browser'
import { openAs } from '../scripts/open-as'
import { serve } from '../scripts/server'
import { lookFirst } from './gestures'
import { beOldPhone } from './old-phone'

export * from './gestures'
export { expect, openAs as signIn }

/** The built app, with a platform of its own for each test file, at another origin as for a deployment. */
const [server, browser] = await Promise.all([serve({ apart: true, built: true }), launchBrowser()])
export const { platform } = server
const usual = { ...platform.options, log: () => {} }

afterAll(async () => {
  await browser.close()
  await server.close()
})

/** All records and options of the platform as at the start. */
export function resetPlatform() {
  platform.reset()
  Object.assign(platform.options, usual)
}

/** The next call of this method arrives, and then nothing does until the function is called that it gives. */
export function loseLine(method: string) {
  platform.trouble(method, 'lost')
  let isDead = false
  platform.options.isDown = (path) => {
    const isDown = isDead
    isDead ||= path.endsWith(`/${method}`)
    return isDown
  }
  return () => void (platform.options.isDown = () => false)
}

/** One of the oldest phones that the app supports, with nothing in it. */
export async function newPhone() {
  // Nobody looks at its pixels, and drawing four times as many takes a good part of the time.
  const context = await browser.newContext({ ...phoneContext, deviceScaleFactor: 1, timezoneId: process.env.TZ, baseURL: server.url })
  context.setDefaultTimeout(20_000)
  await context.addInitScript(beOldPhone)
  return context
}

interface Phone {
  /** A phone with the app not yet open: `page.goto('/')` or `signIn`. */
  page: Page
  /** A further phone, on which this user has opened the app: `const head = await phoneOf('test3')`. */
  phoneOf: (name: string, route?: string) => Promise<Page>
  /** Errors in the console or in the app's code fail a test, but for those that match one of these. */
  allowedErrors: RegExp[]
}

/** What the phones show when a test fails: a missing text mostly has its reason there. */
async function tellScreens(phones: BrowserContext[]) {
  for (const page of phones.flatMap(phone => phone.pages()))
    console.log(`\n${page.url()}\n${await page.locator('#app').ariaSnapshot({ timeout: 5000 }).catch(String)}`)
}

export const it = test.extend<Phone>({
  // eslint-disable-next-line no-empty-pattern
  allowedErrors: async ({}, use) => use([]),

  page: async ({ allowedErrors, task }, use) => {
    resetPlatform()
    await withPhones(allowedErrors, task, async take => use(await take()))
  },

  // After `page`, which resets the platform.
  phoneOf: ({ allowedErrors, page: _, task }, use) => withPhones(allowedErrors, task, take => use(async (name, route) => {
    const page = await take()
    await openAs(page, name, route)
    return page
  })),
})

/** The browser keeps addresses in its history: no identity or phone number may stand in one ("sim" is a number of ours). */
function namesPerson(url: string) {
  const values = [...new URLSearchParams(url.split('#')[1]?.split('?')[1])]
  return values.some(([key, value]) => key !== 'sim' && /(?:^|[^\da-f-])(?:1[3-9]\d{9}|[1-9]\d{16}[\dX])(?![\da-f-])/i.test(value))
}

async function withPhones(allowedErrors: RegExp[], task: Readonly<Test>, use: (take: () => Promise<Page>) => Promise<void>) {
  const phones: BrowserContext[] = []
  const errors: string[] = []
  let isOver = false
  // Not at this function's end: what fails there fails the second try as well.
  onTestFinished(() => expect(errors.filter(error => !allowedErrors.some(allowed => allowed.test(error)))).toEqual([]))
  await use(async () => {
    const phone = await newPhone()
    phones.push(phone)
    const page = await phone.newPage()
    await lookFirst(page)
    const route = page.route.bind(page)
    // A route ends with its phone: what it was still fetching then is no error.
    page.route = (url, answer, options) => route(url, async (...call) => {
      try {
        await answer(...call)
      }
      catch (error) {
        if (!isOver)
          throw error
      }
    }, options)
    page.on('console', message => message.type() === 'error' && errors.push(message.text()))
    page.on('pageerror', error => errors.push(`${error.stack || error}`))
    page.on('framenavigated', frame => namesPerson(frame.url()) && errors.push(`a personal number in the address: ${frame.url()}`))
    return page
  })
  if (task.result?.state === 'fail')
    await tellScreens(phones)
  isOver = true
  await Promise.all(phones.map(phone => phone.close()))
}
