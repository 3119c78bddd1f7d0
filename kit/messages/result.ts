import { hideToast } from './feedback'
import { openOverlay } from './overlay'
import ResultPopup from './ResultPopup.vue'

export interface ResultTexts {
  title?: string
  message?: string
  /** The part of the message that stands out. */
  marked?: string
  kind?: 'success' | 'error'
  /** "我知道了" unless given. */
  confirmText?: string
  /** Adds a second button. */
  cancelText?: string
}

/** Tells how something has ended, and waits until the user has read it. False after the second button or the back key. */
export async function showResult(texts: ResultTexts) {
  // That of an earlier try would contradict it.
  hideToast()
  return await openOverlay<boolean>(ResultPopup, texts) ?? false
}
