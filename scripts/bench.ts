// Measures how long a user waits for the main screens on a slow mobile connection and with a processor four times
// slower than this one.
import type { Page } from 'playwright-core'
import { buildApp, trialBuild } from './areas'
import { launchBrowser, phoneContext } from './browser'
import { precompress } from './precompress'
import '../proto/compile'

await import('../proto/bench')
await buildApp()
await precompress(trialBuild())
// A village of real size, for the lists at the end.
process.env.PEOPLE = '2000'
const { serve } = await import('./server')
const { putToken } = await import('./open-as')
const { xccsService } = await import('@proto/xccs/service')

const { url, platform, close } = await serve({ built: true })
platform.options.log = () => {}
const browser = await launchBrowser()

const RUNS = 3
const LINE = { offline: false, latency: 150, downloadThroughput: 1.6e6 / 8, uploadThroughput: 750e3 / 8 }

/** The measurement ends when an element with this selector and, if given, this text appears. */
type Sign = [selector: string, text?: string]

interface Step {
  name: string
  goal: string
  as?: string
  /** Whether the app has been opened on this phone before, so that its files are cached. */
  isWarm?: boolean
  /** The page to open from the home screen. Without it, the start of the app is measured. */
  route?: string
  until: Sign
}

const opened = '.page-below ~ .page-host'
const tiles: Sign = ['button', '乡村治理']
const county = '/pages/government/totality/countyProfile/countyProfile'
const market = '/packages/tavlo-xccs-app/pages/index'
/* eslint-disable style/max-len -- one row a line */
const steps: Step[] = [
  { name: 'first visit, the phone field', goal: '1.2 s, 6 requests, 130 KB', until: ['input[placeholder="请输入手机号"]'] },
  { name: 'signed in, empty cache, the tiles', goal: '2.0 s, 12 of code', as: 'test3', until: tiles },
  { name: 'signed in, a later start', goal: '1.0 s, no code', as: 'test3', isWarm: true, until: tiles },
  { name: 'an area\'s first list', goal: '1.0 s, 10 requests', as: 'test3', isWarm: true, route: '/pages/government/villageManage/notice/notice', until: [opened, '停水检修'] },
  { name: 'the first page with charts: figures', goal: 'before the charts', as: 'test1', isWarm: true, route: county, until: [opened, '总人口'] },
  { name: 'the first page with charts: charts', goal: '1.7 s', as: 'test1', isWarm: true, route: county, until: ['.chart path'] },
  { name: 'the heaviest area\'s first page', goal: '', as: 'test4', isWarm: true, route: market, until: [`${opened} .goods`, '元'] },
]
/* eslint-enable style/max-len */

/** Waits until the element is shown. Returns the page's `performance.now()` at that frame. */
async function timeOf(page: Page, sign: Sign) {
  const shown = await page.waitForFunction(([selector, text = '']) => {
    const elements = [...document.querySelectorAll(selector)]
    return elements.some(element => element.textContent.includes(text)) && performance.now()
  }, sign)
  return await shown.jsonValue() as number
}

async function phoneAtHome(as?: string, isWarm = true) {
  const page = await (await browser.newContext({ ...phoneContext, baseURL: url })).newPage()
  if (as)
    await putToken(page, as)
  if (isWarm)
    await page.goto('/', { waitUntil: 'networkidle' })
  return page
}

/** Slows down the page's connection and processor. */
async function slowDown(page: Page) {
  const phone = await page.context().newCDPSession(page)
  await phone.send('Network.enable')
  await phone.send('Network.emulateNetworkConditions', LINE)
  await phone.send('Emulation.setCPUThrottlingRate', { rate: 4 })
}

async function measure({ as, isWarm = false, route, until }: Step) {
  const page = await phoneAtHome(as, isWarm)
  if (!route)
    await page.goto('about:blank')
  await slowDown(page)

  let start = 0
  if (route) {
    start = await page.evaluate((route) => {
      location.hash = route
      return performance.now()
    }, route)
  }
  else {
    await page.goto('/', { waitUntil: 'commit' })
  }
  const end = await timeOf(page, until)
  const sent = await page.evaluate(([start, end]) => (performance.getEntries() as PerformanceResourceTiming[])
    .filter(entry => entry.transferSize && entry.startTime >= start! && entry.responseEnd <= end!)
    .map(({ name, transferSize }) => ({ name, transferSize })), [start, end])
  await page.context().close()

  const code = sent.filter(({ name }) => /\/assets\/.*\.(?:js|css)$/.test(name))
  return {
    'seconds': +((end - start) / 1000).toFixed(2),
    'requests': sent.length,
    'of them code': code.length,
    'KB of code': Math.round(code.reduce((sum, file) => sum + file.transferSize, 0) / 1024),
  }
}

const table: Record<string, object> = {}
for (const step of steps) {
  const runs = []
  while (runs.length < RUNS)
    runs.push(await measure(step))
  table[step.name] = { ...runs.sort((a, b) => a.seconds - b.seconds)[RUNS >> 1], goal: step.goal }
}
console.log('\n150 ms there and back, 1.6 Mbit/s, processor slowed four times')
console.table(table)

/** Returns the ms from the tap on a tile until the new page is drawn, without the wait for its data. */
async function timeToOpen(page: Page) {
  const start = await page.getByRole('button', { name: '乡村治理' }).evaluate((tile: HTMLElement) => {
    tile.click()
    return performance.now()
  })
  const time = await timeOf(page, ['h1', '乡村治理']) - start
  await page.waitForTimeout(600)
  await page.goBack()
  await page.waitForTimeout(600)
  return Math.round(time)
}

const page = await phoneAtHome('test4')
console.log(
  `Without those brakes a page opens ${await timeToOpen(page)} ms after the first tap, ${await timeToOpen(page)} ms after the second (at most 100 ms)`,
)

/**
 * Scrolls down a long list until `count` further pages of rows are loaded. Returns the processor time in ms per page of
 * rows, which should not grow with the list.
 */
async function costOfPages(page: Page, count: number) {
  const phone = await page.context().newCDPSession(page)
  await phone.send('Performance.enable')
  const work = async () =>
    (await phone.send('Performance.getMetrics')).metrics.find(({ name }) => name === 'TaskDuration')!.value * 1000
  const rows = page.locator(`${opened} .paged-rows > *`)
  const before = await work()
  for (let n = 0; n < count; n++) {
    const shown = await rows.count()
    await page.locator(`${opened} .page-body`).evaluate(body => body.scrollTo(0, body.scrollHeight))
    await rows.nth(shown).waitFor({ state: 'attached' })
  }
  return Math.round((await work() - before) / count)
}

const register = await phoneAtHome('test1')
await register.evaluate(
  route => location.hash = route,
  '/pages/government/villageManage/personManage/personQuery/personQuery',
)
await register.locator('.paged-rows').first().waitFor()
const early = await costOfPages(register, 4)
await costOfPages(register, 16)
console.log(
  `A further page of a long list costs ${early} ms of work at the start, ${await costOfPages(register, 4)} ms after 20 pages (about the same)`,
)

/** Returns for how many ms at most the slowed down phone answers no tap until `act` has ended. */
async function longestPause(page: Page, act: () => Promise<unknown>) {
  await slowDown(page)
  const pauses = await page.evaluateHandle(() => {
    const pauses: number[] = []
    const observer = new PerformanceObserver(list => pauses.push(...list.getEntries().map(({ duration }) => duration)))
    observer.observe({ type: 'longtask' })
    return pauses
  })
  await act()
  return Math.round(await pauses.evaluate(pauses => Math.max(0, ...pauses)))
}

const goods = Array.from({ length: 1000 }, (_, index) => ({
  productId: `${index}`,
  productName: `商品${index}`,
  salePrice: '5',
  unit: '斤',
}))
platform.answer(xccsService, { getProductInfoByCategory: () => ({ productInfoResList: goods }) })
const shopper = await phoneAtHome('test4')
const whole = await longestPause(shopper, async () => {
  await shopper.evaluate(route => location.hash = route, market)
  await timeOf(shopper, [`${opened} .goods .list-row`, '商品'])
  await shopper.waitForTimeout(1000)
})
await costOfPages(register, 26)
await register.locator(`${opened} .paged-rows > *`).last().click()
await register.locator('h1', { hasText: '人员详情' }).waitFor()
await register.waitForTimeout(600)
const back = await longestPause(register, async () => {
  await register.goBack()
  for (const isBusy of [true, false])
    await register.locator(`${opened} .paged-list[aria-busy=${isBusy}]`).waitFor()
})
console.log(
  `The app answers no tap for ${whole} ms while a list of 1,000 rows opens that comes whole, and for ${back} ms after a return to a list of 1,000 rows (less than 1000 ms)`,
)

await browser.close()
await close()
