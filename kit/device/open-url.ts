import { noteLeaving } from '../pages/pages'
import { platform } from './platform'

/** These would run or show their text inside the app, next to the user's token. */
const unsafe = ['javascript:', 'data:', 'blob:', 'vbscript:', 'file:']

/** Hands an address to the browser, or to the app that its scheme names. False when nothing can open it. */
export async function openUrl(url: string) {
  const protocol = /^[a-z][\w+.-]*:/i.exec(url)?.[0].toLowerCase()
  if (!protocol || unsafe.includes(protocol))
    return false
  if (platform() !== 'web') {
    const { AppLauncher } = await import('@capacitor/app-launcher')
    return AppLauncher.openUrl({ url }).then(({ completed }) => completed, () => false)
  }
  if (/^https?:$/.test(protocol)) {
    const opened = window.open(url, '_blank')
    if (opened)
      opened.opener = null
    else
      location.assign(url)
    return true
  }
  location.assign(url)
  return otherAppOpens()
}

/** A browser does not tell whether an app took the address; but when one did, the window loses the screen. */
function otherAppOpens() {
  return new Promise<boolean>((resolve) => {
    const timer = setTimeout(answer, 2000, false)
    const opened = () => answer(true)
    function answer(isOpen: boolean) {
      clearTimeout(timer)
      removeEventListener('blur', opened)
      document.removeEventListener('visibilitychange', opened)
      resolve(isOpen)
    }
    addEventListener('blur', opened)
    document.addEventListener('visibilitychange', opened)
  })
}

/** Opens the dialler; where a text holds several numbers ("0999-123 / 13900000000"), for the one that the user picks. */
export async function call(phone: string | number) {
  const numbers = String(phone)
    // An extension follows after a pause. Two whole numbers need no more than a blank between them; the groups of one are shorter.
    .replace(/(?:转|分机)\D*(?=\d)/g, ',')
    .replace(/([\d-]{7,})[^\d+*-]+(?=\+?[\d-]{7})/g, '$1/')
    .split(/[/、;；，]/)
    .map(part => part.replace(/[^\d+*,-]/g, ''))
    .filter(Boolean)
  let number = numbers.at(0)
  if (numbers.length > 1) {
    // The home screen does not wait for a sheet that is seldom needed. Without a connection the first number has to do.
    const hasLeft = noteLeaving()
    const sheet = await import('../messages/choose-one').catch(() => undefined)
    if (hasLeft())
      return false
    if (sheet)
      number = (await sheet.chooseOne(numbers.map(name => ({ name }))))?.name
  }
  return !!number && openUrl(`tel:${number}`)
}

/** Whether the phone has an app, by its Android package and its scheme ("baidumap://"). A browser cannot know and says no. */
export async function isInstalled(packageName: string, scheme: string) {
  if (platform() === 'web')
    return false
  const { AppLauncher } = await import('@capacitor/app-launcher')
  return AppLauncher.canOpenUrl({ url: platform() === 'ios' ? scheme : packageName }).then(({ value }) => value, () => false)
}
