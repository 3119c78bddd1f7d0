import { hideToast } from './feedback'
import { openOverlay } from './overlay'
import ResultPopup from './ResultPopup.vue'

export interface ResultTexts {
  title?: string
  message?: string
  /** The part of the message that is highlighted. */
  marked?: string
  kind?: 'success' | 'error'
  /** "我知道了" by default. */
  confirmText?: string
  /** The text of a second button. */
  cancelText?: string
}

/** Shows a result popup. Resolves to true if the user confirms it, to false after the second button or the back key. */
export async function showResult(texts: ResultTexts) {
  // Hide the error toast of an earlier attempt: it could contradict the popup.
  hideToast()
  return await openOverlay<boolean>(ResultPopup, texts) ?? false
}
