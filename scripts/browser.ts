import process from 'node:process'
import sparticuz from '@sparticuz/chromium'
import { chromium } from 'playwright-core'

/** A small cheap phone and a large one, in CSS pixels. */
export const phones = {
  small: { width: 360, height: 640 },
  large: { width: 430, height: 932 },
}

/** The browser that CHROMIUM names, else the one that comes with the packages. */
export async function launchBrowser() {
  return chromium.launch({ executablePath: process.env.CHROMIUM || await sparticuz.executablePath() })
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
