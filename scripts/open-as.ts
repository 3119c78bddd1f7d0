import type { Page } from 'playwright-core'
import { issueToken } from '@platform/tokens'
import { accountOf } from '@platform/users'

/**
 * Signs a user in by storing their token in the browser, without starting the app. `name` is the user name, phone
 * number, label or role of an account in platform/cast.ts.
 */
export async function putToken(page: Page, name: string) {
  const token = JSON.stringify({ ...issueToken(accountOf(name).userId), authTime: Date.now() })
  if (!page.url().endsWith('/settings.js'))
    await page.goto('/settings.js')
  await page.evaluate(text => localStorage.setItem('app:Tavlo-Token', text), JSON.stringify(token))
}

/** Signs the user in and opens a page of the app. */
export async function openAs(page: Page, name: string, route = '/pages/index') {
  await putToken(page, name)
  // Don't wait for pictures: a message that the app shows at its start could have disappeared by then.
  await page.goto(`/#${route}`, { waitUntil: 'domcontentloaded' })
}
