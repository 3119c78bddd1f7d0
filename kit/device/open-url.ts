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

/** Opens the dialler. */
export function call(phone: string | number) {
  return openUrl(`tel:${String(phone).replace(/[^\d+*,-]/g, '')}`)
}

/** Whether the phone has an app, by its Android package and its scheme ("baidumap://"). A browser cannot know and says no. */
export async function isInstalled(packageName: string, scheme: string) {
  if (platform() === 'web')
    return false
  const { AppLauncher } = await import('@capacitor/app-launcher')
  return AppLauncher.canOpenUrl({ url: platform() === 'ios' ? scheme : packageName }).then(({ value }) => value, () => false)
}
