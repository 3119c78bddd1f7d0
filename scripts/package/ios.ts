import type { App } from './project'
import { writeFileSync } from 'node:fs'
import { mapApps } from '@kit/device/map-route'
import { change, versionCode } from './project'

/** The texts that iOS shows when the app asks for a permission. If one is missing, iOS stops the app without asking. */
const reasons = {
  NSLocationWhenInUseUsageDescription: '用于显示所在位置、选择地点和导航',
  NSLocationAlwaysAndWhenInUseUsageDescription: '用于显示所在位置、选择地点和导航',
  NSCameraUsageDescription: '用于拍摄要上传的照片和视频',
  NSMicrophoneUsageDescription: '用于录制要上传的视频',
  NSPhotoLibraryUsageDescription: '用于选择要上传的照片',
  NSPhotoLibraryAddUsageDescription: '用于把图片保存到相册',
}

const otherApps = [
  ...mapApps.map(app => app.scheme.replace('://', '')),
  'weixin',
  'weixinULAPI',
  'weixinURLParamsAPI',
  'alipays',
]

const string = (text: string) => `<string>${text}</string>`
const array = (items: string[]) => `<array>${items.join('')}</array>`
function dict(values: Record<string, string>) {
  return `<dict>${Object.entries(values).map(([key, value]) => `<key>${key}</key>${value}`).join('')}</dict>`
}
const entry = (key: string, value: string) => `\t<key>${key}</key>\n\t${value}\n`
function plist(...entries: string[]) {
  return `<?xml version="1.0" encoding="UTF-8"?>
<!DOCTYPE plist PUBLIC "-//Apple//DTD PLIST 1.0//EN" "http://www.apple.com/DTDs/PropertyList-1.0.dtd">
<plist version="1.0">
<dict>
${entries.join('')}</dict>
</plist>
`
}

/**
 * The data that the app collects, as in the privacy policy but with Apple's names. All are linked to the user, used
 * only for the app's functions, and never for tracking.
 */
const collected = `Name PhoneNumber PhysicalAddress PreciseLocation Health SensitiveInfo UserID DeviceID OtherDataTypes
  PaymentInfo CreditInfo OtherFinancialInfo PurchaseHistory PhotosorVideos CustomerSupport OtherUserContent
  ProductInteraction`.split(/\s+/)
/**
 * Apple's codes for why the plugins use two APIs: to read the dates of the app's own files, and to store the
 * app's own settings.
 */
const privacyReasons = { FileTimestamp: 'C617.1', UserDefaults: 'CA92.1' }
const privacy = plist(
  entry('NSPrivacyTracking', '<false/>'),
  entry('NSPrivacyCollectedDataTypes', array(collected.map(kind => dict({
    NSPrivacyCollectedDataType: string(`NSPrivacyCollectedDataType${kind}`),
    NSPrivacyCollectedDataTypeLinked: '<true/>',
    NSPrivacyCollectedDataTypeTracking: '<false/>',
    NSPrivacyCollectedDataTypePurposes: array([string('NSPrivacyCollectedDataTypePurposeAppFunctionality')]),
  })))),
  entry('NSPrivacyAccessedAPITypes', array(Object.entries(privacyReasons).map(([category, reason]) => dict({
    NSPrivacyAccessedAPIType: string(`NSPrivacyAccessedAPICategory${category}`),
    NSPrivacyAccessedAPITypeReasons: array([string(reason)]),
  })))),
)
const privacyFile = 'PrivacyInfo.xcprivacy'
/** The ids of the privacy file in Xcode's project, which lists it as a file and a resource. Any unused ids would do. */
const [fileId, resourceId] = ['51454C544941000000000001', '51454C544941000000000002']

export function completeIos(app: App) {
  const entries = [
    ...Object.entries(reasons).map(([key, text]) => entry(key, string(text))),
    entry('LSApplicationQueriesSchemes', array(otherApps.map(string))),
    app.wxAppId && entry('CFBundleURLTypes', array([dict({ CFBundleURLSchemes: array([string(app.wxAppId)]) })])),
  ]
  change(
    'ios/App/App/Info.plist',
    [/(CFBundleDevelopmentRegion<\/key>\s*)<string>en<\/string>/, `$1${string('zh_CN')}`],
    [/<\/dict>\s*<\/plist>/, `${entries.join('')}$&`],
  )
  writeFileSync(`ios/App/App/${privacyFile}`, privacy)
  // Let links to the domain of `wxUniversalLink` open the app: WeChat uses such a link to return to the app.
  if (app.wxUniversalLink) {
    const domain = string(`applinks:${new URL(app.wxUniversalLink).host}`)
    const domains = entry('com.apple.developer.associated-domains', array([domain]))
    writeFileSync('ios/App/App/App.entitlements', plist(domains))
  }
  // WeChat's plugin waits for this notification, which Capacitor does not send. Without it, WeChat's results are lost.
  change('ios/App/App/SceneDelegate.swift', [
    /^( *)SceneDelegateProxy\.shared\.scene\(scene, continue: userActivity\)\n/m,
    '$&$1NotificationCenter.default.post(name: Notification.Name("capacitorContinueUserActivity"), object: ["userActivity": userActivity])\n',
  ])
  change(
    'ios/App/App.xcodeproj/project.pbxproj',
    [/(?=\/\* End PBXBuildFile section)/, `\t\t${resourceId} = {isa = PBXBuildFile; fileRef = ${fileId}; };\n`],
    [
      /(?=\/\* End PBXFileReference section)/,
      `\t\t${fileId} = {isa = PBXFileReference; lastKnownFileType = text.xml; path = ${privacyFile}; sourceTree = "<group>"; };\n`,
    ],
    [/(?<=children = \(\n)(?=[^)]*Info\.plist)/, `\t\t\t\t${fileId},\n`],
    [/(?<=isa = PBXResourcesBuildPhase;[^(]*\(\n)/, `\t\t\t\t${resourceId},\n`],
    [
      /CODE_SIGN_STYLE = .*;/g,
      app.wxUniversalLink ? '$&\n\t\t\t\tCODE_SIGN_ENTITLEMENTS = App/App.entitlements;' : '$&',
    ],
    // Leave out the build number, because Apple allows only three numbers here. `versionCode` contains it.
    [/MARKETING_VERSION = .*;/g, `MARKETING_VERSION = ${app.version.slice(0, 3).join('.')};`],
    [/CURRENT_PROJECT_VERSION = .*;/g, `CURRENT_PROJECT_VERSION = ${versionCode(app)};`],
  )
}
