import { offer } from '../files/offer'
import { toast } from '../messages/feedback'
import { platform } from './platform'

/** The running app. */
export const runtime = {
  /** Four parts, "1.0.3.2". The app sets it at its start. */
  version: '1.0.0.0',

  async closeSplash() {
    const { SplashScreen } = await import('@capacitor/splash-screen')
    await SplashScreen.hide()
  },

  async quit() {
    const { App } = await import('@capacitor/app')
    await App.exitApp().catch(() => toast('请直接关闭本应用'))
  },

  /** Installs a downloaded package. A browser offers it among its downloads. */
  async install(file: Blob, name: string) {
    if (platform() === 'web')
      return offer(URL.createObjectURL(file), name)
    const { openFile } = await import('../files/in-package')
    // The name comes from the server: it is not let into a path.
    await openFile(file, 'update.apk', 'application/vnd.android.package-archive')
  },
}

const settingsPages = {
  // The location switch of the phone; iOS has one page for all that concerns the app.
  android: 'android.settings.LOCATION_SOURCE_SETTINGS',
  ios: 'app-settings:',
}

/** Opens the phone's settings where access to the position is allowed, and on an iPhone all other access. */
export async function openSettings() {
  const system = platform()
  if (system === 'web')
    return void toast('请在浏览器设置中允许访问位置信息')
  const { AppLauncher } = await import('@capacitor/app-launcher')
  await AppLauncher.openUrl({ url: settingsPages[system] })
}
