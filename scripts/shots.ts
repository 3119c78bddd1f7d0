import type { Browser, Page } from 'playwright-core'
import { mkdirSync } from 'node:fs'
import process from 'node:process'
import { build } from 'vite'
import { findPages } from '../kit/build/page-routes'
import { launchBrowser, phoneContext, phones } from './browser'
import '../proto/compile'

// Photographs every page into shots/, or only those whose route contains a given text: `npm run shots -- villageManage`.
const wanted = process.argv[2] ?? ''
await build({ logLevel: 'error' })
const { serve } = await import('./server')
const { openAs } = await import('./open-as')
const { visits } = await import('../tests/visits')

const { url, platform, close } = await serve({ built: true })
platform.options.log = () => {}
const browser = await launchBrowser()

async function photograph(browser: Browser, name: string, open: (page: Page) => Promise<void>) {
  for (const [phone, viewport] of Object.entries(phones)) {
    const context = await browser.newContext({ ...phoneContext, viewport, baseURL: url })
    const page = await context.newPage()
    await open(page)
    await page.waitForLoadState('networkidle')
    await page.waitForTimeout(500)
    mkdirSync(`shots/${phone}`, { recursive: true })
    await page.screenshot({ path: `shots/${phone}/${name}.png` })
    await context.close()
  }
}

const shots: [name: string, open: (page: Page) => Promise<void>][] = []
for (const [route] of findPages(process.cwd())) {
  const { as = 'test3', query } = visits[route] ?? {}
  const target = query ? `${route}?${new URLSearchParams(query())}` : route
  shots.push([route.slice(1).replaceAll('/', '-'), page => openAs(page, as, target)])
}
for (const { label, userName } of platform.accounts.filter(account => account.userName))
  shots.push([`home-${label}`, page => openAs(page, userName)])

const todo = shots.filter(([name]) => name.includes(wanted.replaceAll('/', '-')))
await Promise.all(Array.from({ length: 4 }, async () => {
  for (let shot = todo.shift(); shot; shot = todo.shift())
    await photograph(browser, ...shot)
}))

await browser.close()
await close()
