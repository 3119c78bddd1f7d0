import { readdirSync, readFileSync } from 'node:fs'
import { join } from 'node:path'
import { launchBrowser } from '../browser'

const BLUE = '#0077EB'

/**
 * For each kind of icon or splash screen: its file name, the size of the logo (1 = as wide as the picture's shorter
 * side) and the CSS of the background.
 */
const kinds: [name: RegExp, share: number, around: string][] = [
  [/splash[^/\\]*\.png$/, 0.28, 'background: #fff'],
  // Android crops this picture to its middle two thirds, so draw the logo no larger than that.
  [/ic_launcher_foreground\.png$/, 0.66, `background: ${BLUE}`],
  [/ic_launcher_round\.png$/, 1, `background: ${BLUE}; border-radius: 50%; overflow: hidden`],
  [/ic_launcher\.png$/, 1, ''],
  // Fill the logo's rounded corners with blue, because iOS rounds the icon itself.
  [/AppIcon[^/\\]*\.png$/, 1, `background: ${BLUE}`],
]

/** Replaces the icons and splash screens of Capacitor's template by our logo, each in its original size. */
export async function drawPictures(folders: string[]) {
  const logo = readFileSync('public/static/logo.svg', 'utf8')
  const browser = await launchBrowser()
  const page = await browser.newPage()
  const paths = folders.flatMap(folder =>
    readdirSync(folder, { recursive: true, encoding: 'utf8' }).map(file => join(folder, file)),
  )
  for (const path of paths) {
    const [, share, around] = kinds.find(([name]) => name.test(path)) ?? []
    if (!share)
      continue
    const png = readFileSync(path)
    await page.setViewportSize({ width: png.readUInt32BE(16), height: png.readUInt32BE(20) })
    await page.setContent(
      `<style>svg { width: ${share * 100}vmin }</style><div style="position: fixed; inset: 0; display: grid; place-items: center; ${around}">${logo}</div>`,
    )
    await page.screenshot({ path, omitBackground: true })
  }
  await browser.close()
}
