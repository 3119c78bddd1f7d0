// Each by itself: through the folder's index, the place chooser and its controls would weigh on the start.
import { configureDevice, platform, runtime, systemInfo, wechatInPackage } from '@kit/device'
import { configureHttp } from '@kit/http'
import { log, logError } from '@kit/log'
import { setPublicKey } from '@kit/public-key'
import { settings } from '@packages/tavlo-core-app/settings'
import { oauthClient } from '@packages/tavlo-oauth-app/clients'
import { usePermitStore } from '@packages/tavlo-oauth-app/stores/permit'
import { useUserStore } from '@packages/tavlo-oauth-app/stores/user'
import { UserAccessLog } from '@proto/oauth'
import { watch } from 'vue'
import { buildNumber, version } from '../../package.json'
import { useQeltSaveStore } from '../stores/qelt-save'
import { screenMetrics } from './globals'
import { askMenuAhead } from './menu'

/** What follows once the app is on the screen. */
export function launch() {
  const { baseUrl, mapHost, mapKey, routeSite, imgHost, tencentMapKey, amapSource } = settings
  configureDevice({ fileSite: baseUrl, mapService: mapHost, mapKey, routeSite, mapIcons: imgHost, tencentMapKey, amapSource })
  configureHttp({ baseUrl: settings.httpBaseUrl || baseUrl, loadingDelay: 800 })
  setPublicKey(settings.rsaPublicKey)
  if (platform() !== 'web' && settings.wxAppId)
    window.qeltiaPhone = { wechat: wechatInPackage({ appId: settings.wxAppId, universalLink: settings.wxUniversalLink }) }
  if (platform() !== 'web')
    import('@kit/device/status-bar').then(bar => bar.keepStatusBarReadable()).catch(logError)
  // The update check tells packages apart by four numbers.
  runtime.version = `${version}.${buildNumber}`

  const permit = usePermitStore()
  watch(() => permit.roles, roles => roles && mergePerson().catch(logError))
  // Another tab may have changed who is signed in, also while this one was asleep.
  for (const event of ['storage', 'visibilitychange', 'pageshow'])
    addEventListener(event, () => useUserStore().sameUser())

  askMenuAhead()
  // The first page is drawn before the screen is measured.
  requestAnimationFrame(() => setTimeout(() => recordAccess().catch(e => logError('错误', e))))
  useQeltSaveStore().setChannel(settings.channel)
  log('渠道为：', settings.channel)
  setTimeout(() => runtime.closeSplash().catch(logError), 2400)
}

/** The register's messages are not needed before somebody has signed in. */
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
  const record = new UserAccessLog()
    .setPlatform(system.platform)
    .setBrand(system.brand)
    .setModel(system.model)
    .setImei(system.deviceId)
    .setSystemType('app')
  const { user } = useUserStore()
  if (user)
    record.setUserId(user.userId).setUserName(user.userName)
  await oauthClient.insertUserAccessLog(record)
  log('正确')
}
