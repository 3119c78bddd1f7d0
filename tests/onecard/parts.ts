import type { Page } from 'playwright-core'
import { elapse, top } from '../gestures'

export const ykt = '/packages/tavlo-ykt-app/pages'

/** The figure of this name on the top page, with its unit. */
export const figure = (page: Page, name: string) => top(page).locator('.statistic').filter({ hasText: name }).first().locator('strong').textContent()

/** Keeps the next call of a method on the line. The function that is answered lets it go, and waits for its reply. */
export async function holdNext(page: Page, method: string) {
  let release!: () => void
  const released = new Promise<void>(resolve => release = resolve)
  // Not by `times`: a route that has run out lets its waiting call go.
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
