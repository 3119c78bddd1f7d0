import type { Page, Route } from 'playwright-core'
import { Buffer } from 'node:buffer'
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

/** An empty message and status 0, as gRPC-Web text. */
const nothing = Buffer.from('\0\0\0\0\0\x80\0\0\0\x0Fgrpc-status:0\r\n', 'latin1').toString('base64')

/** Pages with charts are photographed three times: as they are, with nothing to show, and without the services. */
const states: [suffix: string, answer?: (route: Route) => Promise<void>][] = [
  [''],
  ['-empty', route => route.fulfill({ contentType: 'application/grpc-web-text', body: nothing })],
  ['-failed', route => route.abort()],
]

async function photograph(name: string, open: (page: Page) => Promise<void>) {
  for (const [phone, viewport] of Object.entries(phones)) {
    mkdirSync(`shots/${phone}`, { recursive: true })
    for (const [suffix, answer] of states) {
      const context = await browser.newContext({ ...phoneContext, viewport, baseURL: url })
      const page = await context.newPage()
      // Who the user is must be known all the same.
      if (answer)
        await page.route(/\/tavlo\.(?!oauth)/, answer)
      await open(page)
      await page.waitForLoadState('networkidle')
      await page.waitForTimeout(500)
      const hasCharts = !!answer || await page.locator('.chart').count() > 0
      if (hasCharts) {
        // In full length: most charts stand further down.
        const hidden = await page.locator('.page-body').last().evaluate(body => body.scrollHeight - body.clientHeight)
        await page.setViewportSize({ ...viewport, height: viewport.height + hidden })
        await page.waitForTimeout(500)
      }
      await page.screenshot({ path: `shots/${phone}/${name}${suffix}.png` })
      await context.close()
      if (!hasCharts)
        break
    }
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
    await photograph(...shot)
}))

await browser.close()
await close()
