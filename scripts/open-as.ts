import type { Page } from 'playwright-core'
import { issueToken } from '@platform/tokens'
import { accounts } from '@platform/users'

/** Opens a page of the app as the user of this account name or phone number, without the way through the sign-in page. */
export async function openAs(page: Page, name: string, route = '/pages/index') {
  const account = accounts.all.find(({ userName, mobilePhone }) => userName === name || mobilePhone === name)!
  const token = JSON.stringify({ ...issueToken(account.userId), authTime: Date.now() })
  await page.goto('/settings.js')
  await page.evaluate(text => localStorage.setItem('app:Tavlo-Token', text), JSON.stringify(token))
  await page.goto(`/#${route}`)
}
