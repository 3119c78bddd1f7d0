import type { Page } from 'playwright-core'

/** Opens the area picker by the button whose name starts with `opener`, and taps the areas `names`, from the largest to the smallest. */
export async function pickArea(page: Page, opener: string, ...names: string[]) {
  await page.getByRole('button', { name: new RegExp(`^${opener}`) }).and(page.locator(':not([inert] *, .van-popup *), .form-dialog *, .drop-panel *')).last().click()
  const walk = page.locator('.area-levels').filter({ visible: true })
  for (const name of names)
    await walk.getByRole('option', { name, exact: true }).click()
  await walk.getByRole('button', { name: '确认' }).click()
  await walk.waitFor({ state: 'hidden' })
}
