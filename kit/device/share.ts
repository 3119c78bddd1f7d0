import { logError } from '../log'
import { toast } from '../messages/feedback'
import { platform } from './platform'

async function writeToClipboard(text: string) {
  // Don't `await` anything before this call: Safari lets a page write to the clipboard only directly after a tap.
  if (platform() === 'web')
    return navigator.clipboard.writeText(text)
  const { Clipboard } = await import('@capacitor/clipboard')
  await Clipboard.write({ string: text })
}

/**
 * Copies the text out of a field, which is removed before the browser can show it. For web views of Android apps, which
 * refuse `navigator.clipboard`, and for pages without HTTPS, which have none.
 */
function copyFromField(text: string) {
  const focused = document.activeElement as HTMLElement | null
  const field = Object.assign(document.createElement('textarea'), { value: text, readOnly: true })
  // Otherwise the page would scroll to the field.
  field.style.position = 'fixed'
  document.body.append(field)
  field.select()
  // On iPhones, `select` is not enough.
  field.setSelectionRange(0, text.length)
  const isCopied = document.execCommand('copy')
  field.remove()
  focused?.focus({ preventScroll: true })
  return isCopied
}

/** Copies a text to the clipboard and tells the user. */
export async function copy(text: string) {
  const copied = await writeToClipboard(text).then(() => true, (error) => {
    logError(error)
    return copyFromField(text)
  })
  toast(copied ? '已复制' : '复制失败，请长按文字复制', { kind: copied ? 'success' : 'error' })
  return copied
}

/** Opens the phone's share sheet, or copies the URL if there is none. */
export async function share(content: { title?: string, text?: string, url: string }) {
  const sharing = platform() === 'web'
    ? navigator.share?.(content)
    : import('@capacitor/share').then(({ Share }) => Share.share(content))
  // Show no error: the promise also rejects when the user closes the sheet without sharing.
  return sharing?.then(() => true, () => false) ?? copy(content.url)
}
