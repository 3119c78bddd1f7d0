import type { Page } from 'playwright-core'
import { existsSync, mkdirSync, mkdtempSync, renameSync, rmSync } from 'node:fs'
import { dirname, join } from 'node:path'
import process from 'node:process'
import sparticuz from '@sparticuz/chromium'
import { chromium } from 'playwright-core'

/** Screen sizes in CSS pixels: a small cheap phone and a large one. */
export const phones = {
  small: { width: 360, height: 640 },
  large: { width: 430, height: 932 },
}

const home = join(import.meta.dirname, '../node_modules/.cache/chromium')

/** Returns the path of the browser from the package `@sparticuz/chromium`, which is unpacked at the first call. */
export async function unpackBrowser(): Promise<string> {
  const path = join(home, 'chromium')
  if (existsSync(path))
    return path
  // Unpack into a temporary folder and rename it at the end, so that a test started at the same time never finds an
  // incomplete browser.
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
    // Another process has unpacked the browser in the meantime: delete this copy.
    rmSync(aside, { recursive: true })
  }
  return path
}

/**
 * Starts the browser at the path in the environment variable CHROMIUM. Without it, starts the browser from the npm
 * package on Linux, and the installed Chrome on other systems.
 */
export async function launchBrowser() {
  const { CHROMIUM } = process.env
  const options = CHROMIUM || process.platform === 'linux'
    ? { executablePath: CHROMIUM || await unpackBrowser() }
    : { channel: 'chrome' }
  // On a busy machine the browser may crash at the start: try a second time.
  return chromium.launch(options).catch(() => chromium.launch(options))
}

/** Playwright's options for a phone in the county. */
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

/**
 * Shows the page as on a phone with large type: its web view enlarges all texts and their line heights, but not the
 * boxes around them.
 */
export async function enlargeType(page: Page, percent: number) {
  await page.addInitScript((percent) => {
    const sheet = new CSSStyleSheet()
    sheet.replaceSync(`body { text-size-adjust: ${percent}% }`)
    document.adoptedStyleSheets = [sheet]
  }, percent)
}

/** Takes a screenshot of the app's current page, including the part below the edge of the screen. */
export async function photograph(page: Page, path: string) {
  const viewport = page.viewportSize()!
  const hidden = await page.evaluate(() => {
    const host = document.querySelector('.page-host:not(.page-below, .page-leave-active)')
    return Math.max(
      0,
      ...Array.from(host?.querySelectorAll('.page-body') ?? [], body => body.scrollHeight - body.clientHeight),
    )
  })
  // Cut off very long lists.
  await page.setViewportSize({ ...viewport, height: Math.min(viewport.height + hidden, 4000) })
  // Wait for transitions, lazy pictures and the animation of charts.
  await page.waitForTimeout(600)
  await page.screenshot({ path })
  await page.setViewportSize(viewport)
}
