import type { Page } from 'playwright-core'
import { gzipSync } from 'node:zlib'
import { build } from 'vite'
import { launchBrowser, phoneContext } from './browser'
import '../proto/compile'

await import('../proto/bench')
await build({ logLevel: 'error' })
const { serve } = await import('./server')
const { openAs } = await import('./open-as')

const LIMIT = 130
const { url, platform, close } = await serve({ built: true })
const browser = await launchBrowser()
const page = await (await browser.newContext(phoneContext)).newPage()

/** Compressed bytes of scripts and styles since the last reading. */
function countCode(page: Page) {
  let loads: Promise<number>[] = []
  page.on('response', (response) => {
    if (['script', 'stylesheet'].includes(response.request().resourceType()))
      loads.push(response.body().then(body => gzipSync(body).length, () => 0))
  })
  return async () => {
    await page.waitForLoadState('networkidle')
    const sizes = await Promise.all(loads)
    loads = []
    return { files: sizes.length, kilobytes: sizes.reduce((sum, size) => sum + size, 0) / 1024 }
  }
}

const read = countCode(page)
async function report(what: string) {
  const { files, kilobytes } = await read()
  console.log(`${what.padEnd(28)} ${kilobytes.toFixed(0).padStart(4)} KB in ${files} files (at most ${LIMIT} KB)`)
}

console.log('\nCompressed script and style on the road')
const account = platform.accounts.find(account => account.roles.includes('villager'))!
await page.goto(url)
await page.getByPlaceholder('请输入手机号').waitFor()
await report('to the sign-in page')

await page.getByPlaceholder('请输入手机号').fill(account.phone)
await page.getByText('获取短信验证码').click()
await page.getByText('同意', { exact: true }).click()
await page.getByText('验证码已发送').waitFor()
await page.getByPlaceholder('请输入验证码').fill(platform.inbox.at(-1)!.code)
await page.getByRole('button', { name: '登录', exact: true }).click()
await page.getByText('通知公告').waitFor()
await report('on to the signed-in home')

/** From the tap until the new page is drawn, its data aside. */
async function timeToOpen() {
  return page.evaluate(async () => {
    const tile = [...document.querySelectorAll('button')].find(button => button.textContent?.trim() === '乡村治理')!
    const start = performance.now()
    tile.click()
    while (![...document.querySelectorAll('h1')].some(title => title.textContent?.trim() === '乡村治理'))
      await new Promise(requestAnimationFrame)
    return performance.now() - start
  })
}

const times: number[] = []
for (let opened = 0; opened < 6; opened++) {
  times.push(await timeToOpen())
  await page.waitForTimeout(600)
  await page.goBack()
  await page.waitForTimeout(600)
}
const [first, ...later] = times
console.log(`\nA page opens ${first!.toFixed(0)} ms after the first tap, ${later.sort((a, b) => a - b)[2]!.toFixed(0)} ms after later ones (at most 100 ms)`)

/** On a phone four times as slow: from the tap until the two charts of a page are drawn, the first ones since the app was opened. */
async function timeToCharts() {
  const context = await browser.newContext({ ...phoneContext, baseURL: url })
  const page = await context.newPage()
  await openAs(page, 'test1')
  await page.getByText('县域概况').waitFor()
  await page.waitForLoadState('networkidle')
  const phone = await context.newCDPSession(page)
  await phone.send('Emulation.setCPUThrottlingRate', { rate: 4 })
  const time = await page.evaluate(async () => {
    const start = performance.now()
    location.hash = '#/pages/government/totality/countyProfile/countyProfile'
    while (document.querySelectorAll('.chart:has(path)').length < 2)
      await new Promise(requestAnimationFrame)
    return performance.now() - start
  })
  await context.close()
  return time
}

const chartTimes: number[] = []
for (let opened = 0; opened < 5; opened++)
  chartTimes.push(await timeToCharts())
console.log(`The first page with charts opens within ${chartTimes.sort((a, b) => a - b)[2]!.toFixed(0)} ms on a slow phone (at most 1000 ms)`)

await browser.close()
await close()
