import type { Page, Request } from 'playwright-core'
import { existsSync } from 'node:fs'
import { resolve } from 'node:path'
import { pathToFileURL } from 'node:url'
import { readArea, routesOf } from '../scripts/areas'
import { openAs } from '../scripts/open-as'
import { press } from './gestures'

/** How every-page.test.ts and the screenshots open a page. By default they open it by its URL, from the user centre. */
export interface Visit {
  /** The account that opens the page. Default: the account that opens `from`, or without `from` the one in tests/<area>/area.ts. */
  as?: string
  /** The query of the URL. It is a function because the ids of records are known only once the platform has started. */
  query?: () => Record<string, string>
  /** Values that other pages would have saved in `localStorage`, by key. */
  storage?: () => Record<string, unknown>
  /** The route of another page of the area, which is opened first and stays open below this page. Its own `Visit` says how to open it. */
  from?: string
  /** How to open this page from the page `from`, if not by its URL: the name of a button there, or a function. */
  tap?: string | ((page: Page) => Promise<unknown>)
  /** Calls that may fail without a message to the user, such as a counter of views: names of methods, or ends of request paths. */
  mayFailSilently?: string[]
}

/** The default export of tests/<area>/visits.ts, by route. A page without an entry is opened by its URL, with the account in tests/<area>/area.ts. */
export type Visits = Record<string, Visit>

export interface PageVisit extends Visit { route: string, as: string, below?: PageVisit }

/** Returns a visit for each page of an area. */
export async function visitsOf(name: string): Promise<PageVisit[]> {
  const area = await readArea(name)
  const file = resolve(`tests/${name}/visits.ts`)
  const visits: Visits = existsSync(file) ? (await import(/* @vite-ignore */ pathToFileURL(file).href)).default : {}
  const visitOf = (route: string): PageVisit => {
    const visit = visits[route] ?? {}
    const below = visit.from ? visitOf(visit.from) : undefined
    return { route, as: below?.as ?? area.as, below, ...visit }
  }
  // Also include entries whose page does not exist, so that their test fails.
  return Array.from(new Set([...routesOf(area), ...Object.keys(visits)]), visitOf)
}

const homeScreen = '/pages/index'
/** The route of the user centre. The tests open other pages from there, because it loads faster than the home screen. */
export const userCentre = '/pages/user/user'

/** Returns a function that waits until the page has received and drawn all replies. */
export function watchRequests(page: Page) {
  const open = new Set<Request>()
  let started = 0
  page.on('request', (request) => {
    started++
    // Don't wait for videos: they keep loading while they play.
    if (request.resourceType() !== 'media')
      open.add(request)
  })
  page.on('requestfinished', request => open.delete(request))
  page.on('requestfailed', request => open.delete(request))
  return async function settled() {
    for (let before = -1; before !== started || open.size;) {
      before = open.size ? -1 : started
      // The timer runs in the page, so a busy machine delays it as much as the app.
      await page.evaluate(() => new Promise(done => setTimeout(() => requestAnimationFrame(() => setTimeout(done, 30)), 40)))
    }
  }
}

/** Opens the page of a visit from the page that is shown now, and waits until the new page has loaded. */
async function openPage(page: Page, { route, as, query, storage, tap }: PageVisit, settled: () => Promise<void>) {
  for (const [key, value] of Object.entries(storage?.() ?? {}))
    await page.evaluate(([key, text]) => localStorage.setItem(`app:${key}`, text!), [key, JSON.stringify(value)])
  const before = await page.locator('.page-host').last().elementHandle()
  if (tap)
    await (typeof tap === 'string' ? press(page, tap) : tap(page))
  else
    await page.goto(query ? `/#${route}?${new URLSearchParams(query())}` : `/#${route}`)
  await page.waitForFunction(before => [...document.querySelectorAll('.page-host')].pop() !== before, before).catch(() => {
    throw new Error(`${route} does not open for ${as}`)
  })
  await settled()
}

/** Whether the page of a visit is opened from the user centre by its URL. */
export const opensFromUserCentre = ({ route, below }: PageVisit) => route !== homeScreen && !below

/** Goes back from the page of a visit to the user centre, and opens the same page again without restarting the app. */
export async function repeatVisit(page: Page, visit: PageVisit, beforeLastStep: () => unknown) {
  const settled = watchRequests(page)
  await page.goBack()
  await page.waitForFunction(() => document.querySelectorAll('.page-host').length === 1)
  await settled()
  await beforeLastStep()
  await openPage(page, visit, settled)
}

/** Opens a page as its visit says, after opening the pages below it. `beforeLastStep` is called just before the page itself is opened. */
export async function makeVisit(page: Page, visit: PageVisit, beforeLastStep: () => unknown = () => {}) {
  const settled = watchRequests(page)
  const steps = [visit]
  while (steps[0]!.below)
    steps.unshift(steps[0]!.below)

  const start = steps[0]!.route === homeScreen ? homeScreen : userCentre
  if (visit.route === start)
    await beforeLastStep()
  await openAs(page, visit.as, start)
  await page.locator('.page-host').waitFor()
  await settled()

  for (const step of steps.filter(({ route }) => route !== start)) {
    if (step === visit)
      await beforeLastStep()
    await openPage(page, step, settled)
  }
  return settled
}
