import { platform } from './device/platform'
import { runtime } from './device/runtime'
import { download } from './files/transfer'
import { http } from './http'
import { log, logError } from './log'
import { alert, confirm, loading, toast } from './messages/feedback'

interface Latest {
  /** The version without its dots: "1032" for 1.0.3.2. */
  version: string | number
  filePath: string
  appText?: string
}

interface Check {
  baseUrl: string
  appName: string
  showLatest?: boolean
  /**
   * Called before the user is asked about the update. If this function returns a promise, the user is asked only after
   * the promise has resolved.
   */
  mayAsk?: () => unknown
}

/**
 * Offers to install the Android package that the server names as current, if it is not the running version. With
 * `showLatest`, the user is also told if there is no update or the check has failed.
 */
export async function checkForUpdate({ baseUrl, appName, showLatest, mayAsk }: Check) {
  // Without `showLatest`, check on Android only: the package updates neither the web app nor the iPhone app.
  if (!showLatest && platform() !== 'android')
    return
  const latest = await http
    .get<Latest>(`${baseUrl}/m/app/download.jhtml`, { query: { appName }, quiet: !showLatest })
    .catch(logError)
  // The request has failed, or the server has returned an error page instead of a version.
  if (!latest?.version || !latest.filePath) {
    if (showLatest)
      toast('检查更新失败，请稍后重试', { kind: 'error' })
    return log('版本检查失败', latest)
  }

  if (isRunning(latest.version)) {
    if (showLatest)
      return alert('当前版本已经是最新版本了！', { title: '更新提示' })
    return log('当前最新版本')
  }
  if (platform() !== 'android' && !navigator.userAgent.includes('Android'))
    return alert(platform() === 'ios' ? '请到 App Store 更新' : '网页版无需安装，重新打开即为最新版本', { title: '更新提示' })
  await mayAsk?.()
  const isWanted = await confirm({
    title: '更新提示',
    message: latest.appText || '发现新版本，现在更新吗？',
    cancelText: '以后再说',
    confirmText: '立即更新',
  })
  if (isWanted) {
    await toast('正在准备环境，请稍后!', { duration: 1000 })
    await update(`${baseUrl}/download/${latest.filePath}`)
  }
}

function isRunning(version: string | number) {
  const own = runtime.version.split('.').slice(0, 4).join('')
  return typeof version === 'number' ? Number(own) === version : own === version
}

async function update(address: string) {
  const cancel = new AbortController()
  const waiting = loading('正在下载', () => cancel.abort())
  try {
    const { status, blob, url } = await download(
      address,
      (received, total) => waiting.text(progressText(received, total)),
      cancel.signal,
    ).finally(waiting)
    URL.revokeObjectURL(url)
    if (status !== 200)
      return await alert(`版本更新失败:${status}`)
    // The sign-in page of a wireless network also has the status 200. A package is a ZIP file.
    if (await blob.slice(0, 2).text() !== 'PK')
      throw new Error('下载的文件不是安装包，请检查网络')
    await runtime.install(blob, address.split('/').pop()!)
  }
  catch (error) {
    if (cancel.signal.aborted)
      return void toast('已取消更新')
    logError(error)
    await toast('更新失败', { kind: 'error', duration: 1500 })
  }
}

function progressText(received: number, total: number) {
  if (!received)
    return '已连接到服务器'
  return total ? `  正在下载${Math.floor(received / total * 100)}%  ` : '正在下载'
}
