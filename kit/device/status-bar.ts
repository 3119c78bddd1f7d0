// The native app draws its pages under the phone's status bar, whose text must be readable on them. The web app never loads
// this module.
import { SystemBars, SystemBarsStyle, SystemBarType } from '@capacitor/core'
import { logError } from '../log'
import { luminance } from '../look'
import { systemInfo } from './system-info'

/** In ms: while a page scrolls, its colour is checked at most this often. */
const checkInterval = 150

/** Keeps the text of the status bar light over dark content (a header, an overlay) and dark over light content. */
export async function keepStatusBarReadable() {
  // On older Android phones the status bar has its own background.
  if (!(await systemInfo()).statusBarHeight)
    return

  let shown: SystemBarsStyle | undefined
  let timer = 0
  function update() {
    timer = 0
    const style = isDarkAtTop() ? SystemBarsStyle.Dark : SystemBarsStyle.Light
    if (style !== shown)
      SystemBars.setStyle({ style, bar: SystemBarType.StatusBar }).catch(logError)
    shown = style
  }
  const updateSoon = () => timer ||= window.setTimeout(update, checkInterval)

  new MutationObserver(updateSoon).observe(document.body, { childList: true, attributeFilter: ['class'], subtree: true })
  for (const event of ['scroll', 'transitionend'])
    addEventListener(event, updateSoon, { capture: true, passive: true })
  update()
}

function isDarkAtTop() {
  for (const element of document.elementsFromPoint(innerWidth / 2, 1)) {
    const { backgroundColor, backgroundImage } = getComputedStyle(element)
    const [red, green, blue, alpha = 1] = backgroundColor.match(/[\d.]+/g)!.map(Number)
    if (alpha >= 0.5)
      return luminance([red, green, blue]) < 0.3
    // The dark gradient of a header that floats over a picture.
    if (backgroundImage.includes('gradient'))
      return true
  }
  return false
}
