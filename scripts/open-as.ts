import type { Page } from 'playwright-core'
import { issueToken } from '@platform/tokens'
import { accountOf } from '@platform/users'

/**
 * Opens a page of the app, without the way through the sign-in page, as the user of this account name, phone number,
 * or label or role in the cast.
 */
export async function openAs(page: Page, name: string, route = '/pages/index') {
  const token = JSON.stringify({ ...issueToken(accountOf(name).userId), authTime: Date.now() })
  if (!page.url().endsWith('/settings.js'))
    await page.goto('/settings.js')
  await page.evaluate(text => localStorage.setItem('app:Tavlo-Token', text), JSON.stringify(token))
  await page.goto(`/#${route}`)
}
