import type { Response } from 'playwright-core'
import type { PageVisit } from './visits'
import { Buffer } from 'node:buffer'
import process from 'node:process'
import { describe, inject, it } from 'vitest'
import { areaNames } from '../scripts/areas'
import { expect, lookFirst, newPhone, platform, resetPlatform } from './app'
import { makeVisit, visitsOf } from './visits'

declare module 'vitest' {
  interface ProvidedContext { share: number, shares: number }
}

const all = (await Promise.all((process.env.AREA ? [process.env.AREA] : areaNames).map(visitsOf))).flat()
const visits = all.filter((_, index) => index % inject('shares') === inject('share'))

/** Who the user is stays known: without that no page opens at all. */
const ofTheSession = /\/(?:userInfo|userRoles|userPerms|insertUserAccessLog)$/
const UNIMPLEMENTED = '12'

// One phone for all: its browser keeps the app's compiled code.
const page = await (await newPhone()).newPage()
await lookFirst(page)

/** Runs in the page: keeps the messages that come and go. */
function keepMessages() {
  const messages: string[] = []
  Object.assign(window, { messages })
  new MutationObserver(changes => changes.forEach(({ addedNodes }) => addedNodes.forEach((node) => {
    if (node instanceof Element && node.matches('[role=alert], [role=status]'))
      messages.push(`${node.matches('[role=alert]') ? '失败：' : ''}${node.textContent}`)
  }))).observe(document.body, { childList: true, subtree: true })
}

/** Runs in the page: all that the user can read, and whether there is anything below the header. */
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

/** The gRPC status with which a call has failed, or the HTTP status; undefined when it has not. */
async function failureOf(response: Response) {
  if (response.status() >= 400)
    return String(response.status())
  if (!response.url().includes('/tavlo.'))
    return undefined
  const pieces = (await response.text().catch(() => '')).match(/[^=]+=*/g) ?? []
  return /grpc-status:([1-9]\d*)/.exec(pieces.map(piece => Buffer.from(piece, 'base64').toString('latin1')).join(''))?.[1]
}

/** An error without the lines of its stack, which name only bundles; a logged one ends with its place in the source. */
const brief = (error: string) => error.replace(/\n +at .*:\d+:\d+\)?/g, '')

/** Notes from now on what goes wrong on a page, and gives the function that lists its faults. */
function watchFaults({ route, unsaid = [] }: PageVisit, isDown: boolean) {
  const errors: string[] = []
  const calls: Promise<[name: string, failure?: string]>[] = []
  page.on('pageerror', error => errors.push(`not caught: ${error.message}`))
  page.on('console', (message) => {
    // A failed call may be logged; a slip of the code that follows from it may not.
    if (message.type() === 'error' && (!isDown || /(?:Type|Reference|Range|Syntax)Error/.test(message.text())))
      errors.push(`in the console: ${brief(message.text())}`)
  })
  page.on('response', (response) => {
    if (['xhr', 'fetch'].includes(response.request().resourceType()))
      calls.push(failureOf(response).then(failure => [new URL(response.url()).pathname, failure]))
  })

  return async () => {
    const failed = (await Promise.all(calls)).filter(([, failure]) => failure)
    const toSay = [...new Set(failed.map(([path]) => path))].filter(path => !unsaid.some(end => path.endsWith(end)))
    const { isEmpty, words } = await page.evaluate(readScreen)
    return [
      ...errors,
      ...failed.filter(([, failure]) => failure === UNIMPLEMENTED).map(([path]) => `unimplemented: ${path}`),
      ...(words.match(/.{0,12}(?:undefined|NaN|\[object|Invalid Date).{0,12}/g) ?? []).map(place => `on the screen: ${place}`),
      ...(words.match(isDown ? /页面出错了|页面打开失败/g : /页面出错了|页面打开失败|加载失败/g) ?? []).map(place => `on the screen: ${place}`),
      page.url().split(/[#?]/)[1] !== route && `led elsewhere: ${page.url()}`,
      isEmpty && 'an empty screen',
      toSay.length > 0 && !/失败|重试|网络/.test(words) && `failed, and the page does not say so: ${toSay.join(', ')}`,
    ].filter(Boolean)
  }
}

async function check(visit: PageVisit, isDown: boolean) {
  page.removeAllListeners()
  await page.goto('/settings.js')
  await page.evaluate(() => [localStorage, sessionStorage].forEach(kept => kept.clear()))
  resetPlatform()

  let faults!: ReturnType<typeof watchFaults>
  await makeVisit(page, visit, async () => {
    platform.options.isDown = path => isDown && !ofTheSession.test(path)
    faults = watchFaults(visit, isDown)
    await page.evaluate(keepMessages)
  })
  // A page may take a moment to fill, or to say what has failed.
  await expect.poll(faults, { timeout: 5000, interval: 200 }).toEqual([])
}

// An area may have fewer pages than there are workers.
describe.runIf(visits.length)('every page', () => {
  for (const visit of visits) {
    it(`${visit.route} opens`, () => check(visit, false))
    it(`${visit.route} with the services down`, () => check(visit, true))
  }
})
