import type { Page } from 'playwright-core'
import { issueToken } from '@platform/tokens'
import { accountOf } from '@platform/users'

/** Signs a phone in without starting the app, as the user of this account name, phone number, or label or role in the cast. */
export async function putToken(page: Page, name: string) {
  const token = JSON.stringify({ ...issueToken(accountOf(name).userId), authTime: Date.now() })
  if (!page.url().endsWith('/settings.js'))
    await page.goto('/settings.js')
  await page.evaluate(text => localStorage.setItem('app:Tavlo-Token', text), JSON.stringify(token))
}

/** Opens a page of the app as that user, without the way through the sign-in page. */
export async function openAs(page: Page, name: string, route = '/pages/index') {
  await putToken(page, name)
  await page.goto(`/#${route}`)
}
