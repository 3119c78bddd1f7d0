import { openUrl } from '../device/open-url'
import { platform } from '../device/platform'
import { logError } from '../log'
import { toast } from '../messages/feedback'
import { download } from './transfer'

/** Opens a document that belongs to the app ("static/….pdf"): in the phone's viewer or, in a browser, in a new tab. */
export async function openDocument(path: string) {
  const url = new URL(path, document.baseURI).href
  if (!await (platform() === 'web' ? openUrl(url) : openCopy(url).catch(logError)))
    toast('无法打开文件，请安装可以阅读PDF的应用', { kind: 'error' })
}

/** Other apps cannot read files inside the native app: save a copy and open that. */
async function openCopy(url: string) {
  const [{ openFile }, { blob }] = await Promise.all([import('./in-package'), download(url)])
  await openFile(blob, url.split('/').pop()!, 'application/pdf')
  return true
}
