import { offer } from '../files/offer'
import { toast } from '../messages/feedback'
import { platform } from './platform'

/** The running app: its version, and how to close or update it. */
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

  /** Installs a downloaded Android package. A browser saves it as a download. */
  async install(file: Blob, name: string) {
    if (platform() === 'web')
      return offer(URL.createObjectURL(file), name)
    const { openFile } = await import('../files/in-package')
    // Don't use `name` as the path: it comes from the server and could overwrite another file of the app.
    await openFile(file, 'update.apk', 'application/vnd.android.package-archive')
  },
}

const settingsPages = {
  // Android: the location settings of the phone. iOS: the page with all permissions of this app.
  android: 'android.settings.LOCATION_SOURCE_SETTINGS',
  ios: 'app-settings:',
}

/** Opens the phone's settings, where the user can allow the app to read the position. */
export async function openSettings() {
  const system = platform()
  if (system === 'web')
    return void toast('请在浏览器设置中允许访问位置信息')
  const { AppLauncher } = await import('@capacitor/app-launcher')
  await AppLauncher.openUrl({ url: settingsPages[system] })
}
