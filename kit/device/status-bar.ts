// The native app draws its pages behind the phone's status bar, whose text must be readable on them. The web app never
// loads this module.
import { SystemBars, SystemBarsStyle, SystemBarType } from '@capacitor/core'
import { logError } from '../log'
import { luminance } from '../look'
import { systemInfo } from './system-info'

/** The least time in ms between two checks of the page's colour, for example while the page scrolls. */
const checkInterval = 150

/** Keeps the text of the status bar light over dark content (a header, an overlay) and dark over light content. */
export async function keepStatusBarReadable() {
  // The height is 0 on older Android phones. There the status bar has its own background and is always readable.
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

  new MutationObserver(updateSoon).observe(document.body, {
    childList: true,
    attributeFilter: ['class'],
    subtree: true,
  })
  for (const event of ['scroll', 'transitionend'])
    addEventListener(event, updateSoon, { capture: true, passive: true })
  update()
}

function isDarkAtTop() {
  for (const element of document.elementsFromPoint(innerWidth / 2, 1)) {
    const { backgroundColor, backgroundImage } = getComputedStyle(element)
    const [red, green, blue, alpha = 1] = backgroundColor.match(/[\d.]+/g)!.map(Number)
    if (alpha >= 0.5)
      return luminance([red!, green!, blue!]) < 0.3
    // A header that floats over a picture has a dark gradient instead of a colour.
    if (backgroundImage.includes('gradient'))
      return true
  }
  return false
}
