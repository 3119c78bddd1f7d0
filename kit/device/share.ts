import { toast } from '../feedback'
import { logError } from '../log'

/** Puts a text on the clipboard and tells the user. */
export async function copy(text: string) {
  const { Clipboard } = await import('@capacitor/clipboard')
  const copied = await Clipboard.write({ string: text }).then(() => true, (error) => {
    logError(error)
    return false
  })
  toast(copied ? '已复制' : '复制失败，请长按文字复制', { kind: copied ? 'success' : 'error' })
  return copied
}

/** Opens the phone's share sheet. Where there is none, the address is put on the clipboard. */
export async function share(content: { title?: string, text?: string, url: string }) {
  const { Share } = await import('@capacitor/share')
  if (!(await Share.canShare()).value)
    return copy(content.url)
  // Closing the sheet without sharing counts as a failure.
  return Share.share(content).then(() => true, () => false)
}
