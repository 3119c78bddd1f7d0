import { logError } from '../log'
import { toast } from '../messages/feedback'
import { platform } from './platform'

async function writeToClipboard(text: string) {
  // Without a pause before it: Safari lets a page write only right after the tap.
  if (platform() === 'web')
    return navigator.clipboard.writeText(text)
  const { Clipboard } = await import('@capacitor/clipboard')
  await Clipboard.write({ string: text })
}

/** Puts a text on the clipboard and tells the user. */
export async function copy(text: string) {
  const copied = await writeToClipboard(text).then(() => true, (error) => {
    logError(error)
    return false
  })
  toast(copied ? '已复制' : '复制失败，请长按文字复制', { kind: copied ? 'success' : 'error' })
  return copied
}

/** Opens the phone's share sheet. Where there is none, the address is put on the clipboard. */
export async function share(content: { title?: string, text?: string, url: string }) {
  const sharing = platform() === 'web'
    ? navigator.share?.(content)
    : import('@capacitor/share').then(({ Share }) => Share.share(content))
  // Closing the sheet without sharing counts as a failure.
  return sharing?.then(() => true, () => false) ?? copy(content.url)
}
