import type { Page, Request } from 'playwright-core'
import { existsSync } from 'node:fs'
import { resolve } from 'node:path'
import { pathToFileURL } from 'node:url'
import { readArea, routesOf } from '../scripts/areas'
import { openAs } from '../scripts/open-as'
import { press } from './gestures'

/** How a page is opened for its picture and for the check of every page: from the home screen, by its address. */
export interface Visit {
  /** Who opens it, in place of the area's account. */
  as?: string
  /** Read when the platform is up, so that it can name real records. */
  query?: () => Record<string, string>
  /** What other pages would have left in storage, by key. */
  storage?: () => Record<string, unknown>
  /** The route of a page of the same area that is opened first, by its own visit, and stays below. */
  from?: string
  /** Opens it from there in place of its address: the name of a button, or what the user does. */
  tap?: string | ((page: Page) => Promise<unknown>)
  /** Methods, or ends of paths, whose failure the page need not say: a counter of views, say. */
  unsaid?: string[]
}

/** What tests/<area>/visits.ts gives, by route; a page that needs nothing needs no entry. */
export type Visits = Record<string, Visit>

export interface PageVisit extends Visit { route: string, as: string, below?: PageVisit }

/** The visit of each page of an area. */
export async function visitsOf(name: string): Promise<PageVisit[]> {
  const area = await readArea(name)
  const file = resolve(`tests/${name}/visits.ts`)
  const visits: Visits = existsSync(file) ? (await import(/* @vite-ignore */ pathToFileURL(file).href)).default : {}
  const visitOf = (route: string): PageVisit => {
    const visit = visits[route] ?? {}
    const below = visit.from ? visitOf(visit.from) : undefined
    return { route, as: below?.as ?? area.as, below, ...visit }
  }
  // A visit without a page is opened too, and fails.
  return Array.from(new Set([...routesOf(area), ...Object.keys(visits)]), visitOf)
}

/** Gives a function that waits until the page has all its answers and has drawn them. */
export function watchRequests(page: Page) {
  const open = new Set<Request>()
  let started = 0
  page.on('request', (request) => {
    started++
    // A video goes on loading as long as it plays.
    if (request.resourceType() !== 'media')
      open.add(request)
  })
  page.on('requestfinished', request => open.delete(request))
  page.on('requestfailed', request => open.delete(request))
  return async function settled() {
    for (let before = -1; before !== started || open.size;) {
      before = open.size ? -1 : started
      // Timed in the page: a busy machine slows the wait down with the app.
      await page.evaluate(() => new Promise(done => setTimeout(() => requestAnimationFrame(() => setTimeout(done, 30)), 40)))
    }
  }
}

/** Takes a phone to a page as its visit says. `beforeLastStep` comes when only the page itself is still to be opened. */
export async function makeVisit(page: Page, visit: PageVisit, beforeLastStep: () => unknown = () => {}) {
  const settled = watchRequests(page)
  const way = [visit]
  while (way[0].below)
    way.unshift(way[0].below)

  if (visit.route === '/pages/index')
    await beforeLastStep()
  await openAs(page, visit.as)
  await page.locator('.page-host').waitFor()
  await settled()

  for (const { route, query, storage, tap } of way.filter(({ route }) => route !== '/pages/index')) {
    for (const [key, value] of Object.entries(storage?.() ?? {}))
      await page.evaluate(([key, text]) => localStorage.setItem(`app:${key}`, text), [key, JSON.stringify(value)])
    if (route === visit.route)
      await beforeLastStep()
    const before = await page.locator('.page-host').last().elementHandle()
    if (tap)
      await (typeof tap === 'string' ? press(page, tap) : tap(page))
    else
      await page.goto(query ? `/#${route}?${new URLSearchParams(query())}` : `/#${route}`)
    await page.waitForFunction(before => [...document.querySelectorAll('.page-host')].pop() !== before, before).catch(() => {
      throw new Error(`${route} does not open for ${visit.as}`)
    })
    await settled()
  }
  return settled
}
