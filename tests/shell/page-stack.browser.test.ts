/*
 * Runs the page stack of a small fixture app in a real browser. The app is built once into a
 * temporary folder and served from there; each test then gets a new browser context, and so a new
 * history and storage, opened at the home page. The tests drive the stack by taps, by the
 * browser's history or through `window.pages`. They read the result from the title of the top
 * page, from the address, or from the log of hook calls that the fixture keeps in `window.lines`.
 */
import type { Browser, BrowserContext, Page } from 'playwright-core'
import type { PreviewServer } from 'vite'
import { mkdtemp, rm } from 'node:fs/promises'
import { tmpdir } from 'node:os'
import { join, resolve } from 'node:path'
import { chunks } from '@kit/build/chunks'
import { pageRoutes } from '@kit/build/page-routes'
import vue from '@vitejs/plugin-vue'
import components from 'unplugin-vue-components/vite'
import { build, preview } from 'vite'
import { afterAll, afterEach, beforeAll, beforeEach, expect, it, vi } from 'vitest'
import { launchBrowser } from '../../scripts/browser'
import { elapse } from '../gestures'

let outDir: string
let server: PreviewServer
let browser: Browser
let context: BrowserContext
let page: Page

beforeAll(async () => {
  const root = resolve('kit/pages/fixture')
  outDir = await mkdtemp(join(tmpdir(), 'page-stack-'))
  // Vitest sets NODE_ENV to `test`, and Vite would keep that value instead of building for
  // production.
  vi.stubEnv('NODE_ENV', 'production')
  await build({
    configFile: false,
    logLevel: 'warn',
    root,
    base: './',
    resolve: { alias: { '@kit': resolve('kit') } },
    plugins: [vue(), pageRoutes(), chunks({ start: /main\.ts$/, home: /home\.vue$/ }), components({ dirs: [resolve('kit/components')], dts: false })],
    build: { outDir, emptyOutDir: true },
  })
  server = await preview({ configFile: false, root, build: { outDir } })
  browser = await launchBrowser()
})

beforeEach(async () => {
  context = await browser.newContext({ viewport: { width: 375, height: 667 } })
  context.setDefaultTimeout(5000)
  page = await context.newPage()
  await open('#/')
})

afterEach(() => context.close())

afterAll(async () => {
  // If the build fails, browser and server are still unset; the optional calls let the folder be
  // removed all the same.
  await browser?.close()
  await server?.close()
  await rm(outDir, { recursive: true, force: true })
})

async function open(address: string) {
  await page.goto(new URL(address, server.resolvedUrls!.local[0]).href)
  await page.getByRole('banner').waitFor()
}

/**
 * Pages beneath the top one, and a page that is sliding out, can still be in the document. They
 * are excluded because `textContent()` throws if its locator matches several headings.
 */
const title = () => page.locator('.page-host:not(.page-below):not(.page-leave-active) h1').textContent().then(text => text?.trim())
const shows = (text: string) => expect.poll(title, { timeout: 5000 }).toBe(text)
/**
 * Empties the log while reading it, so a call returns what has happened since the previous one.
 */
const events = () => page.evaluate(() => (window as any).lines.splice(0) as string[])
/** Calls a method of the page stack, which the test app exposes as `window.pages`. */
const call = (method: string, ...values: unknown[]) => page.evaluate(([method, values]) => (window as any).pages[method](...values), [method, values] as const)

it('keeps the input and scroll position of a page when the user returns with the back button or the back key', async () => {
  await page.getByLabel('备注').fill('没写完')
  await page.getByRole('main').evaluate(main => main.scrollTop = 500)
  for (const back of [() => page.getByRole('button', { name: '返回' }).click(), () => page.goBack()]) {
    await call('open', 'pages/detail', { id: 1 })
    await events()
    await back()
    await shows('首页')
    expect(await events()).toEqual(['detail 1 back', 'detail 1 unload', 'home show'])
    expect(await page.getByLabel('备注').inputValue()).toBe('没写完')
    expect(await page.getByRole('main').first().evaluate(main => main.scrollTop)).toBe(500)
  }
  // The detail page that the last round left is still ahead in the history, so going forward opens
  // it again.
  await page.goForward()
  await shows('详情1')
})

it('focuses the title of a new page for screen readers, and the tapped button after going back', async () => {
  const focused = () => page.evaluate(() => document.activeElement?.textContent?.trim())
  await page.getByRole('button', { name: '详情' }).click()
  await expect.poll(focused).toBe('详情1')
  await page.goBack()
  await expect.poll(focused).toBe('详情')
})

it('keeps a page in place if an element in it gets the focus while the page slides in', async () => {
  // Imitates the moment at which a page slides in. A browser scrolls the ancestors of a focused
  // input into position, which would leave the page shifted sideways; a `scrollLeft` of 0 in the
  // parent shows that this has not happened.
  const scrolled = await page.locator('.page-host').evaluate((host: HTMLElement) => {
    host.style.transform = 'translateX(100%)'
    host.querySelector('input')!.focus()
    return host.parentElement!.scrollLeft
  })
  expect(scrolled).toBe(0)
})

it('calls the hooks of the pages in order when a page is opened or replaced', async () => {
  await call('open', 'pages/detail', { id: 1 })
  // The first two lines stem from opening the home page in beforeEach, as nothing has read the log
  // since.
  expect(await events()).toEqual(['home show', 'home ready', 'home hide', 'detail 1 show', 'detail 1 ready'])
  await call('replace', 'pages/detail', { id: 2 })
  // The new page is shown before the old one unloads, and the home page beneath is not notified.
  expect(await events()).toEqual(['detail 2 show', 'detail 1 unload', 'detail 2 ready'])
})

it('opens or closes only one page on a double tap', async () => {
  await page.getByRole('button', { name: '详情' }).dblclick()
  await shows('详情1')
  await page.getByRole('button', { name: '下一页' }).dblclick()
  await shows('详情11')
  await page.getByRole('button', { name: '返回' }).last().dblclick()
  await shows('详情1')
  // A second tap that takes effect late could still close another page after `shows` has
  // succeeded, so the title is read again after a pause.
  await elapse(page)
  expect(await title()).toBe('详情1')
})

it('goes back several pages when the user keeps tapping the back button', async () => {
  for (const id of [1, 2, 3])
    await call('open', 'pages/detail', { id })
  await page.getByRole('button', { name: '返回' }).last().hover()
  // Eight taps for three pages leave room for some that close nothing, as in the double tap above.
  // `page.mouse` presses at the hovered spot without the checks of `click()`, which would wait for
  // a moving button to hold still.
  for (let taps = 0; taps < 8; taps++) {
    await page.mouse.down()
    await page.mouse.up()
    await elapse(page, 180)
  }
  await shows('首页')
})

it('removes closed pages from the browser history', async () => {
  await call('open', 'pages/detail', { id: 1 })
  await call('open', 'pages/detail', { id: 2 })
  await call('tab', 'pages/mine')
  await call('tab', 'pages/home')
  await call('open', 'pages/detail', { id: 3 })
  await call('relaunch', 'pages/mine')
  expect(await title()).toBe('我的')
  // Once the closed pages are gone from the history, the entry before the remaining page is the
  // blank one with which the tab began.
  await page.goBack()
  expect(page.url()).toBe('about:blank')
})

it('restores the open pages after a reload', async () => {
  await call('open', 'pages/detail', { id: '张三&李四 50%+#' })
  await call('open', 'pages/detail', { id: 2 })
  await page.reload()
  await shows('详情2')
  await page.getByRole('button', { name: '返回' }).click()
  await shows('详情张三&李四 50%+#')
  await page.goBack()
  await shows('首页')
})

it('does not go back while the page prevents it', async () => {
  await call('open', 'pages/detail', { id: 1, lock: 1 })
  const address = page.url()
  await page.goBack()
  await page.getByRole('button', { name: '返回' }).click()
  // A page cannot stop the browser from moving in its history, but can only undo the move, so the
  // address may differ for a moment.
  await expect.poll(() => page.url()).toBe(address)
  expect(await title()).toBe('详情1')
  await page.getByRole('button', { name: '解锁' }).click()
  await page.goBack()
  await shows('首页')
})

it('opens more pages than the browser history can hold, and goes back through all of them', async () => {
  // Chromium keeps at most 50 history entries in a tab. After 52 pages, 49 steps back lead to page
  // 52 − 49 = 3, and three single steps then reach the home page.
  for (let id = 1; id <= 52; id++)
    await call('open', 'pages/detail', { id })
  await call('back', 49)
  expect(await title()).toBe('详情3')
  for (const below of ['详情2', '详情1', '首页']) {
    await call('back')
    expect(await title()).toBe(below)
  }
})

it('accepts a query that an external service has put before the hash, and a URL that the user types', async () => {
  await open('?code=081&state=x#/')
  expect(await title()).toBe('详情081x')
  expect(new URL(page.url()).search).toBe('')
  await page.evaluate(() => location.hash = '/pages/mine')
  await shows('我的')
  await page.evaluate(() => location.hash = '/pages/nowhere')
  // An unknown route is undone: the address returns to the page that was open, so one step back
  // from there leads to the first page.
  await expect.poll(() => page.url()).toMatch(/mine$/)
  await page.goBack()
  await shows('详情081x')
})

it('shows an error when a page cannot be loaded, and loads it on retry when the phone is online again', async () => {
  await page.getByLabel('备注').fill('没写完')
  await context.setOffline(true)
  await page.getByRole('button', { name: '详情' }).click()
  await page.getByText('页面打开失败，请检查网络').waitFor()
  // The phone is still offline, so this attempt must fail and leave a retry button for the next
  // one.
  await page.getByRole('button', { name: '重试' }).click()
  await context.setOffline(false)
  await page.getByRole('button', { name: '重试' }).click()
  await shows('详情1')
  await page.goBack()
  expect(await page.getByLabel('备注').inputValue()).toBe('没写完')
})

it('shows an error when a page crashes and logs its route, while the other pages keep working', async () => {
  // Starts listening before the page opens, as the message could otherwise be missed.
  const logged = page.waitForEvent('console', message => message.text().includes('on page /pages/broken'))
  await call('open', 'pages/broken')
  await page.getByText('页面出错了').waitFor()
  await logged
  await page.getByRole('button', { name: '返回' }).click()
  await shows('首页')
})

it('notifies a page when the user scrolls', async () => {
  await call('open', 'pages/detail', { id: 1 })
  await page.getByRole('button', { name: '加载' }).click()
  await events()
  await page.getByRole('main').last().evaluate(main => main.scrollTop = 400)
  // Each attempt of the poll empties the log, so a second line that arrives along with the
  // expected one would make the test fail.
  await expect.poll(events).toEqual(['detail 1 scrolled'])
})
