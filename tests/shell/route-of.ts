/*
 * Returns the path after the hash: `/#/a?b=1` gives `/a`.
 */
import type { Page } from 'playwright-core'

export const routeOf = (page: Page) => page.url().split(/[#?]/)[1]
