import type { App } from './project'
import { mkdirSync, writeFileSync } from 'node:fs'
import { mapApps } from '@kit/device/map-route'
import { change, versionCode } from './project'

const permissions = ['ACCESS_COARSE_LOCATION', 'ACCESS_FINE_LOCATION', 'REQUEST_INSTALL_PACKAGES']
/** The apps that this app opens: maps, WeChat and Alipay. The manifest must list them, because Android hides others. */
const otherApps = [...mapApps.map(app => app.packageName), 'com.tencent.mm', 'com.eg.android.AlipayGphone']
/** WeChat returns its results to activities with these names. */
const wechatEntries = ['WXEntryActivity', 'WXPayEntryActivity']

/**
 * The app's only screen. On Android 10 with a web view from version 140 on (older Androids cannot have one),
 * Capacitor's `SystemBars` takes the keyboard's height away from the page a second time, and almost nothing of it is
 * left. So its listener is removed, and Android alone keeps the page clear of the keyboard and the system's bars. The
 * bars show the window's background, to which `SystemBars` fits their icons.
 */
const mainActivity = `\
import android.graphics.Color;
import android.os.Build;
import android.os.Bundle;
import androidx.core.view.ViewCompat;
import com.getcapacitor.BridgeActivity;

public class MainActivity extends BridgeActivity {
    @Override
    protected void onCreate(Bundle savedInstanceState) {
        super.onCreate(savedInstanceState);
        if (Build.VERSION.SDK_INT == Build.VERSION_CODES.Q) {
            ViewCompat.setOnApplyWindowInsetsListener(getWindow().getDecorView(), null);
            getWindow().setStatusBarColor(Color.TRANSPARENT);
            getWindow().setNavigationBarColor(Color.TRANSPARENT);
        }
    }
}`

const lines = (items: string[], line: (item: string) => string) => items.map(item => `${line(item)}\n`).join('')

export function completeAndroid(app: App) {
  change(
    'android/app/build.gradle',
    [/versionCode \d+/, `versionCode ${versionCode(app)}`],
    [/versionName ".*"/, `versionName "${app.version.join('.')}"`],
    // Add WeChat's library: the activities in `wechatEntries` need it, and the plugin does not pass it on to the app.
    [/^dependencies \{\n/m, '$&    implementation "com.tencent.mm.opensdk:wechat-sdk-android-without-mta:6.8.0"\n'],
  )

  const activities = lines(
    wechatEntries,
    name => `        <activity android:name=".wxapi.${name}" android:exported="true" android:launchMode="singleTask"
            android:taskAffinity="${app.appId}" android:theme="@android:style/Theme.Translucent.NoTitleBar" />`,
  )
  const uses = lines(permissions, name => `    <uses-permission android:name="android.permission.${name}" />`)
  const queries = `    <queries>
${lines(otherApps, name => `        <package android:name="${name}" />`)}\
        <intent><action android:name="android.media.action.IMAGE_CAPTURE" /></intent>
        <intent><action android:name="android.media.action.VIDEO_CAPTURE" /></intent>
    </queries>\n`
  change(
    'android/app/src/main/AndroidManifest.xml',
    // No backup: the app's storage contains the user's token.
    [/allowBackup="true"/, 'allowBackup="false"'],
    [/ *<\/application>/, `${activities}$&`],
    [/<\/manifest>/, `${uses}\n${queries}$&`],
  )

  const folder = `android/app/src/main/java/${app.appId.replaceAll('.', '/')}`
  change(`${folder}/MainActivity.java`, [
    /import com\.getcapacitor\.BridgeActivity;\s+public class MainActivity extends BridgeActivity \{\}/,
    mainActivity,
  ])
  mkdirSync(`${folder}/wxapi`)
  for (const name of wechatEntries) {
    writeFileSync(
      `${folder}/wxapi/${name}.java`,
      `package ${app.appId}.wxapi;\n\npublic class ${name} extends ee.forgr.plugin.capacitor_wechat.WechatResponseActivity {}\n`,
    )
  }
}
