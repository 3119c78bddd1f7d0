import type { App } from './project'
import { mapApps } from '@kit/device/map-route'
import { change, versionCode } from './project'

/** What the phone tells the user when it asks for his leave. Without its text, iOS ends the app instead of asking. */
const reasons = {
  NSLocationWhenInUseUsageDescription: '用于显示所在位置、选择地点和导航',
  NSLocationAlwaysAndWhenInUseUsageDescription: '用于显示所在位置、选择地点和导航',
  NSCameraUsageDescription: '用于拍摄要上传的照片和视频',
  NSMicrophoneUsageDescription: '用于录制要上传的视频',
  NSPhotoLibraryUsageDescription: '用于选择要上传的照片',
  NSPhotoLibraryAddUsageDescription: '用于把图片保存到相册',
}

const otherApps = [...mapApps.map(app => app.scheme.replace('://', '')), 'weixin', 'weixinULAPI', 'weixinURLParamsAPI', 'alipays']

const string = (text: string) => `<string>${text}</string>`
const array = (items: string[]) => `<array>${items.join('')}</array>`
const entry = (key: string, value: string) => `\t<key>${key}</key>\n\t${value}\n`

export function completeIos(app: App) {
  const entries = [
    ...Object.entries(reasons).map(([key, text]) => entry(key, string(text))),
    entry('LSApplicationQueriesSchemes', array(otherApps.map(string))),
    app.wxAppId && entry('CFBundleURLTypes', array([`<dict><key>CFBundleURLSchemes</key>${array([string(app.wxAppId)])}</dict>`])),
  ]
  change(
    'ios/App/App/Info.plist',
    [/(CFBundleDevelopmentRegion<\/key>\s*)<string>en<\/string>/, `$1${string('zh_CN')}`],
    [/<\/dict>\s*<\/plist>/, `${entries.join('')}$&`],
  )
  change(
    'ios/App/App.xcodeproj/project.pbxproj',
    // Apple takes three parts; the fourth is in the build's number.
    [/MARKETING_VERSION = .*;/g, `MARKETING_VERSION = ${app.version.slice(0, 3).join('.')};`],
    [/CURRENT_PROJECT_VERSION = .*;/g, `CURRENT_PROJECT_VERSION = ${versionCode(app)};`],
  )
}
