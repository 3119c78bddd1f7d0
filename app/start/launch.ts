import { configureDevice, deviceId, platform, runtime, systemInfo, wechatInPackage } from '@kit/device'
import { configureHttp } from '@kit/http'
import { log, logError } from '@kit/log'
import { setPublicKey } from '@kit/public-key'
import { cityName } from '@packages/tavlo-core-app/place'
import { settings } from '@packages/tavlo-core-app/settings'
import { oauthClient } from '@packages/tavlo-oauth-app/clients'
import { usePermitStore } from '@packages/tavlo-oauth-app/stores/permit'
import { useUserStore } from '@packages/tavlo-oauth-app/stores/user'
import { UserAccessLog } from '@proto/oauth'
import { watch } from 'vue'
import { buildNumber, version } from '../../package.json'
import { useQeltSaveStore } from '../stores/qelt-save'
import { screenMetrics } from './globals'
import { prefetchMenu } from './menu'

/** The remaining steps of the start, after the app has been mounted. */
export function launch() {
  const { baseUrl, mapHost, mapKey, routeSite, imgHost, tencentMapKey, amapSource } = settings
  configureDevice({
    fileSite: baseUrl,
    mapService: mapHost,
    mapKey,
    mapCity: cityName,
    routeSite,
    mapIcons: imgHost,
    tencentMapKey,
    amapSource,
  })
  configureHttp({ baseUrl: settings.httpBaseUrl || baseUrl })
  setPublicKey(settings.rsaPublicKey)
  if (platform() !== 'web' && settings.wxAppId) {
    window.qeltiaPhone = {
      wechat: wechatInPackage({ appId: settings.wxAppId, universalLink: settings.wxUniversalLink }),
    }
  }
  if (platform() !== 'web')
    import('@kit/device/status-bar').then(bar => bar.keepStatusBarReadable()).catch(logError)
  // Append the build number, because the update check compares versions of four numbers: "1.2.3.45".
  runtime.version = `${version}.${buildNumber}`

  const permit = usePermitStore()
  // The user record may arrive only when the user tries again.
  watch(() => useUserStore().user && permit.roles, roles => roles && mergePerson().catch(logError))
  // Restart the app if the user has signed out in another browser tab, or if another user has signed in there. An
  // inactive tab may notice this only when it is shown again.
  for (const event of ['storage', 'visibilitychange', 'pageshow'])
    addEventListener(event, () => useUserStore().sameUser())

  // After ten minutes in the background, reload the user's data and roles: they may have been changed on another phone.
  let hiddenAt = Date.now()
  document.addEventListener('visibilitychange', () => {
    if (document.hidden)
      hiddenAt = Date.now()
    else if (useUserStore().isAuthenticated && Date.now() - hiddenAt > 10 * 60_000)
      permit.renew().catch(logError)
  })

  prefetchMenu()
  // Measure the screen and report this start to the server only after the first frame is drawn: the first page then
  // appears sooner.
  requestAnimationFrame(() => setTimeout(() => recordAccess().catch(e => logError('错误', e))))
  useQeltSaveStore().setChannel(settings.channel)
  log('渠道为：', settings.channel)
  setTimeout(() => runtime.closeSplash().catch(logError), 2400)
}

/**
 * Loads the real-name record into the user store. The code for this is imported dynamically, as it is needed only
 * after signing in.
 */
async function mergePerson() {
  const { getUserAuth } = await import('@packages/tavlo-oauth-app/get-user-auth')
  await getUserAuth()
}

async function recordAccess() {
  const system = await systemInfo()
  log('系统信息', system)
  Object.assign(screenMetrics, {
    sHeight: system.windowHeight,
    sWidth: system.windowWidth,
    StatusBar: system.statusBarHeight,
    CustomBar: system.statusBarHeight + (system.platform === 'android' ? 48 : 45),
  })
  const store = useUserStore()
  // Signing in includes the consent to the privacy policy. Before that, the app must not send the phone's model, nor
  // even read its id.
  if (!store.isAuthenticated)
    await new Promise(resolve => watch(() => store.isAuthenticated, resolve, { once: true }))
  const record = UserAccessLog.from({
    platform: system.platform,
    brand: system.brand,
    model: system.model,
    imei: await deviceId(),
    systemType: 'app',
  })
  if (store.user)
    record.setUserId(store.user.userId).setUserName(store.user.userName)
  await oauthClient.insertUserAccessLog(record)
  log('正确')
}
