import { alert } from '../messages/feedback'
import { noteLeaving } from '../pages/pages'
import { platform } from './platform'

/** `openUrl` does not open URLs with these schemes: their code could run inside the app and read the user's token. */
const unsafe = ['javascript:', 'data:', 'blob:', 'vbscript:', 'file:']

/** Opens a URL in the browser, or in the app that handles its scheme. Resolves to false if nothing can open it. */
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

/** Whether another app has opened the URL. Browsers do not report this, but the window then loses the focus. */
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

/**
 * Matches a phone number and its extension: "(0999)1234567", "139 0000 0000", "0999-1234567转8001". Only the last
 * group of digits may have more than six, so "1234567 7654321" are two numbers. After "+86", an area code may
 * have two digits.
 */
const phoneNumbers = /((?:(?:\+|00)86[\s()（）.—–－-]*(?:\d\d[\s()（）.—–－-]+)?)?(?:\d{3,6}[\s()（）.*—–－-]+){0,2}\d{3,})(?:(?:[\s(（]*(?:转|分机)\D*|[,-])(\d{1,5})(?!\d))?/g

/**
 * Opens the phone's dialler. If the text contains several numbers ("0999-123 / 13900000000"), the user picks one. On a
 * computer, which often cannot dial, also shows the number.
 */
export async function call(phone: string | number) {
  // The phone dials an extension after a pause: ",8001".
  const numbers = Array.from(
    String(phone).matchAll(phoneNumbers),
    ([, number, extension]) => number!.replace(/[^\d+*-]/g, '') + (extension ? `,${extension}` : ''),
  )
  let number = numbers.at(0)
  if (numbers.length > 1) {
    // Only now load the sheet that lists the numbers, so that the home screen starts faster. If this fails offline,
    // call the first number.
    const hasLeft = noteLeaving()
    const sheet = await import('../messages/choose-one').catch(() => undefined)
    if (hasLeft())
      return false
    if (sheet)
      number = (await sheet.chooseOne(numbers.map(name => ({ name }))))?.name
  }
  // The main pointer is a mouse: this is a computer, also if it has a touch screen.
  if (number && platform() === 'web' && matchMedia('(pointer: fine)').matches)
    void alert(`电话：${number.replace(',', '转')}`)
  return !!number && openUrl(`tel:${number}`)
}

/**
 * Whether an app is installed. Android finds it by its package name, iOS by its URL scheme ("baidumap://"). Always
 * false in a browser, which cannot know.
 */
export async function isInstalled(packageName: string, scheme: string) {
  if (platform() === 'web')
    return false
  const { AppLauncher } = await import('@capacitor/app-launcher')
  const answer = AppLauncher.canOpenUrl({ url: platform() === 'ios' ? scheme : packageName })
  return answer.then(({ value }) => value, () => false)
}
