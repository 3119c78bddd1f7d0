import type { Page } from 'playwright-core'
import { afterAll, expect, test } from 'vitest'
import { launchBrowser, phoneContext } from '../scripts/browser'
import { serve } from '../scripts/server'
import { beOldPhone } from './old-phone'

export { openAs as signIn } from '../scripts/open-as'
export { expect }

/** The built app, with a platform of its own for each test file. */
const [server, browser] = await Promise.all([serve({ built: true }), launchBrowser()])
export const { platform } = server
const usual = { ...platform.options, log: () => {} }

afterAll(async () => {
  await browser.close()
  await server.close()
})

interface Phone {
  /** A phone with the app not yet open: `page.goto('/')` or `signIn`. */
  page: Page
  /** Errors in the console or in the app's code fail a test, but for those that match one of these. */
  allowedErrors: RegExp[]
}

export const it = test.extend<Phone>({
  // eslint-disable-next-line no-empty-pattern
  allowedErrors: async ({}, use) => use([]),

  page: async ({ allowedErrors }, use) => {
    platform.reset()
    Object.assign(platform.options, usual)
    const context = await browser.newContext({ ...phoneContext, baseURL: server.url })
    context.setDefaultTimeout(15_000)
    await context.addInitScript(beOldPhone)
    const page = await context.newPage()
    const errors: string[] = []
    page.on('console', message => message.type() === 'error' && errors.push(message.text()))
    page.on('pageerror', error => errors.push(`${error.stack || error}`))
    await use(page)
    await context.close()
    expect(errors.filter(error => !allowedErrors.some(allowed => allowed.test(error)))).toEqual([])
  },
})

/** Pages below the top one stay in the document, and closed ones for a moment. */
const withinReach = ':not([inert] *, .page-leave-active *)'

/** Taps the button, tab or link of this name; icons beside it do not count. */
export async function press(page: Page, name: string, role: 'button' | 'tab' | 'link' = 'button') {
  const icons = '[\\uE000-\\uF8FF\\s]*'
  const exactly = new RegExp(`^${icons}${name.replace(/\W/g, '\\$&')}${icons}$`)
  await page.getByRole(role, { name: exactly }).and(page.locator(withinReach)).click()
}

/** The text field of this label or placeholder. */
export const field = (page: Page, name: string) => page.getByRole('textbox', { name, exact: true }).and(page.locator(withinReach))
