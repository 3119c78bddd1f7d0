import type { Response } from 'playwright-core'
import type { PageVisit } from './visits'
import { Buffer } from 'node:buffer'
import process from 'node:process'
import { describe, inject, it } from 'vitest'
import { areaNames } from '../scripts/areas'
import { actAfterNavigation, expect, newPhone, platform, resetPlatform } from './app'
import { makeVisit, opensFromUserCentre, repeatVisit, visitsOf } from './visits'

const all = (await Promise.all((process.env.AREA ? [process.env.AREA] : areaNames).map(visitsOf))).flat()
const visits = all.filter((_, index) => index % inject('shares') === inject('share'))

/**
 * These calls succeed even while the other services are down. Without the user and their permissions, no page would open. A failed call of
 * the access log would count as a fault, because the app does not show the user an error for it.
 */
const sessionCalls = /\/(?:userInfo|userRoles|userPerms|insertUserAccessLog)$/
const UNIMPLEMENTED = '12'

// All tests share one phone, so that its browser compiles the app's code only once.
const page = await (await newPhone()).newPage()
await actAfterNavigation(page)

/** Runs in the page. Records the messages (toasts), which may have disappeared when the test reads the screen. */
function recordMessages() {
  const messages: string[] = []
  Object.assign(window, { messages })
  new MutationObserver(changes => changes.forEach(({ addedNodes }) => addedNodes.forEach((node) => {
    if (node instanceof Element && node.matches('[role=alert], [role=status]'))
      messages.push(`${node.matches('[role=alert]') ? '失败：' : ''}${node.textContent}`)
  }))).observe(document.body, { childList: true, subtree: true })
}

/** Runs in the page. Returns all texts that the user can read, and whether the page is empty below its header. */
function readScreen() {
  const host = [...document.querySelectorAll('.page-host')].pop()!
  const body = host.querySelector('main') ?? host
  const places = [host, ...document.querySelectorAll('.van-popup')].filter(place => place.getClientRects().length)
  const inside = (selector: string) => places.flatMap(place => [...place.querySelectorAll<HTMLInputElement>(selector)])
  return {
    isEmpty: !body.textContent!.replace(/加载中/g, '').trim() && !body.querySelector('img, iframe, canvas, video, input, textarea'),
    words: [
      ...places.map(place => place.textContent),
      ...inside('input, textarea').map(input => input.value),
      ...inside('[aria-label]').map(element => element.getAttribute('aria-label')),
      ...Reflect.get(window, 'messages') ?? [],
    ].join(' '),
  }
}

/** Returns the gRPC or HTTP status of a failed call, or undefined if the call has succeeded. */
async function failureOf(response: Response) {
  if (response.status() >= 400)
    return String(response.status())
  if (!response.url().includes('/tavlo.'))
    return undefined
  const pieces = (await response.text().catch(() => '')).match(/[^=]+=*/g) ?? []
  return /grpc-status:([1-9]\d*)/.exec(pieces.map(piece => Buffer.from(piece, 'base64').toString('latin1')).join(''))?.[1]
}

/** Removes the stack trace from an error message. The trace does not help, because it names only bundled files. */
const withoutStack = (error: string) => error.replace(/\n +at .*:\d+:\d+\)?/g, '')

/** Records from now on what goes wrong on a page. Returns a function that lists these faults. */
function watchFaults({ route, mayFailSilently = [] }: PageVisit, isDown: boolean) {
  const errors: string[] = []
  const calls: Promise<[name: string, failure?: string]>[] = []
  page.on('pageerror', error => errors.push(`not caught: ${error.message}`))
  page.on('console', (message) => {
    // While the services are down the app may log failed calls, but no programming errors such as a TypeError.
    if (message.type() === 'error' && (!isDown || /(?:Type|Reference|Range|Syntax)Error/.test(message.text())))
      errors.push(`in the console: ${withoutStack(message.text())}`)
  })
  page.on('response', (response) => {
    if (['xhr', 'fetch'].includes(response.request().resourceType()))
      calls.push(failureOf(response).then(failure => [new URL(response.url()).pathname, failure]))
  })

  return async () => {
    const failed = (await Promise.all(calls)).filter(([, failure]) => failure)
    const toReport = [...new Set(failed.map(([path]) => path))].filter(path => !mayFailSilently.some(end => path.endsWith(end)))
    const { isEmpty, words } = await page.evaluate(readScreen)
    return [
      ...errors,
      ...failed.filter(([, failure]) => failure === UNIMPLEMENTED).map(([path]) => `unimplemented: ${path}`),
      ...(words.match(/.{0,12}(?:undefined|NaN|\[object|Invalid Date).{0,12}/g) ?? []).map(place => `on the screen: ${place}`),
      ...(words.match(isDown ? /页面出错了|页面打开失败/g : /页面出错了|页面打开失败|加载失败/g) ?? []).map(place => `on the screen: ${place}`),
      page.url().split(/[#?]/)[1] !== route && `another page has opened: ${page.url()}`,
      isEmpty && 'an empty screen',
      toReport.length > 0 && !/失败|重试|网络/.test(words) && `failed, and the page does not say so: ${toReport.join(', ')}`,
    ].filter(Boolean)
  }
}

/** Opens a page with `open`, and fails if anything goes wrong on it. */
async function check(visit: PageVisit, isDown: boolean, open: typeof makeVisit | typeof repeatVisit) {
  let faults!: ReturnType<typeof watchFaults>
  await open(page, visit, async () => {
    platform.options.isDown = path => isDown && !sessionCalls.test(path)
    faults = watchFaults(visit, isDown)
    await page.evaluate(recordMessages)
  })
  // Repeat the check for up to 5 s: a page may need a moment to show its content or an error.
  await expect.poll(faults, { timeout: 5000, interval: 200 }).toEqual([])
}

async function startAnew() {
  page.removeAllListeners()
  await page.goto('/settings.js')
  await page.evaluate(() => [localStorage, sessionStorage].forEach(kept => kept.clear()))
  resetPlatform()
}

// Skip the suite in a worker without pages, because Vitest fails an empty suite. An area may have fewer pages than there are workers.
describe.runIf(visits.length)('every page', () => {
  for (const visit of visits) {
    it(`${visit.route} reports failed calls while the services are down, and otherwise opens without errors`, async () => {
      await startAnew()
      await check(visit, true, makeVisit)
      page.removeAllListeners()
      platform.options.isDown = () => false
      // Don't start the app again if the page can be opened without that: the start takes most of the test's time.
      if (opensFromUserCentre(visit))
        return check(visit, false, repeatVisit)
      await startAnew()
      await check(visit, false, makeVisit)
    })
  }
})
