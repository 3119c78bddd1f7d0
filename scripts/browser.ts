import type { Page } from 'playwright-core'
import { existsSync, mkdirSync, mkdtempSync, renameSync, rmSync } from 'node:fs'
import { dirname, join } from 'node:path'
import process from 'node:process'
import sparticuz from '@sparticuz/chromium'
import { chromium } from 'playwright-core'

/** A small cheap phone and a large one, in CSS pixels. */
export const phones = {
  small: { width: 360, height: 640 },
  large: { width: 430, height: 932 },
}

const home = join(import.meta.dirname, '../node_modules/.cache/chromium')

/** The browser that comes with the packages, unpacked with its first use. */
export async function unpackBrowser(): Promise<string> {
  const path = join(home, 'chromium')
  if (existsSync(path))
    return path
  // Unpacked aside and moved when it is whole: tests that start beside each other must not find half a browser.
  mkdirSync(dirname(home), { recursive: true })
  const aside = mkdtempSync(`${home}-`)
  const { TMPDIR = '/tmp' } = process.env
  process.env.TMPDIR = aside
  try {
    await sparticuz.executablePath()
  }
  finally {
    process.env.TMPDIR = TMPDIR
  }
  try {
    renameSync(aside, home)
  }
  catch {
    // Another has been faster.
    rmSync(aside, { recursive: true })
  }
  return path
}

/** The browser that CHROMIUM names, else the packages' own; that runs on Linux only, so elsewhere it is the installed Chrome. */
export async function launchBrowser() {
  const { CHROMIUM } = process.env
  const options = CHROMIUM || process.platform === 'linux'
    ? { executablePath: CHROMIUM || await unpackBrowser() }
    : { channel: 'chrome' }
  // On a busy machine a browser may die as it starts.
  return chromium.launch(options).catch(() => chromium.launch(options))
}

/** How the browser of a phone in the county presents itself. */
export const phoneContext = {
  viewport: phones.small,
  deviceScaleFactor: 2,
  isMobile: true,
  hasTouch: true,
  locale: 'zh-CN',
  timezoneId: 'Asia/Shanghai',
  permissions: ['geolocation'],
  geolocation: { longitude: 110.5, latitude: 35.5 },
}

/** A picture of the top page in its full length. */
export async function photograph(page: Page, path: string) {
  const viewport = page.viewportSize()!
  const hidden = await page.evaluate(() => {
    const host = document.querySelector('.page-host:not(.page-below, .page-leave-active)')
    return Math.max(0, ...Array.from(host?.querySelectorAll('.page-body') ?? [], body => body.scrollHeight - body.clientHeight))
  })
  // Of a long list the first screens say enough.
  await page.setViewportSize({ ...viewport, height: Math.min(viewport.height + hidden, 4000) })
  // Pages slide in, pictures come into view, charts grow.
  await page.waitForTimeout(600)
  await page.screenshot({ path })
  await page.setViewportSize(viewport)
}
