import type { Page } from 'playwright-core'
import { elapse, top } from '../gestures'

export const ykt = '/packages/tavlo-ykt-app/pages'

/** The value with this name on the top page, with its unit: "300.00元". */
export const figure = (page: Page, name: string) => top(page).locator('.statistic').filter({ hasText: name }).first().locator('strong').textContent()

/** Holds back the next call of a method. `sent` resolves when the app sends the call, `arrive()` lets it through and waits for the reply. */
export async function holdNext(page: Page, method: string) {
  let release!: () => void
  const released = new Promise<void>(resolve => release = resolve)
  // Hold only the first call. The option `times: 1` is no use here: Playwright would remove the route, and might let the held call through.
  let isTaken = false
  await page.route(`**/${method}`, (route) => {
    if (isTaken)
      return route.fallback()
    isTaken = true
    return released.then(() => route.continue())
  })
  const request = page.waitForRequest(`**/${method}`)
  return {
    sent: request,
    async arrive() {
      release()
      await (await (await request).response())!.finished()
      await elapse(page, 50)
    },
  }
}
