// A package draws under the phone's status bar, whose text must suit what lies there. The web app never loads this.
import { SystemBars, SystemBarsStyle, SystemBarType } from '@capacitor/core'
import { logError } from '../log'
import { luminance } from '../look'
import { systemInfo } from './system-info'

/** In ms: while a page scrolls, a look now and then is enough. */
const pause = 150

/** From now on the bar's text is light over a header, a shade or a dialog's mask, and dark over what is white. */
export async function keepStatusBarReadable() {
  // Older Android phones keep the bar on a ground of its own.
  if (!(await systemInfo()).statusBarHeight)
    return

  let shown: SystemBarsStyle | undefined
  let timer = 0
  function look() {
    timer = 0
    const style = isDarkAtTop() ? SystemBarsStyle.Dark : SystemBarsStyle.Light
    if (style !== shown)
      SystemBars.setStyle({ style, bar: SystemBarType.StatusBar }).catch(logError)
    shown = style
  }
  const lookSoon = () => timer ||= window.setTimeout(look, pause)

  new MutationObserver(lookSoon).observe(document.body, { childList: true, attributeFilter: ['class'], subtree: true })
  for (const event of ['scroll', 'transitionend'])
    addEventListener(event, lookSoon, { capture: true, passive: true })
  look()
}

function isDarkAtTop() {
  for (const element of document.elementsFromPoint(innerWidth / 2, 1)) {
    const { backgroundColor, backgroundImage } = getComputedStyle(element)
    const [red, green, blue, alpha = 1] = backgroundColor.match(/[\d.]+/g)!.map(Number)
    if (alpha >= 0.5)
      return luminance([red, green, blue]) < 0.3
    // The shade of a header that floats over a picture.
    if (backgroundImage.includes('gradient'))
      return true
  }
  return false
}
