import { Dialog } from 'vant/es/dialog'
import { logError } from '../log'
import { stack } from '../pages/pages'
import { openOverlay } from './overlay'
import './feedback.css'

export interface ToastOptions {
  kind?: 'plain' | 'success' | 'error'
  /** In ms; by default as long as the text takes to read. */
  duration?: number
  position?: 'middle' | 'top'
}

export interface DialogTexts {
  title?: string
  message: string
  confirmText?: string
  cancelText?: string
}

let endToast = () => {}
let endLoading = () => {}

/** Shows a text for a moment. Resolves when it disappears, also if a newer toast replaces it. */
export function toast(
  text: string,
  { kind = 'plain', position, duration = Math.max(2000, text.length * 150) }: ToastOptions = {},
) {
  endToast()
  return new Promise<void>((resolve) => {
    // After a success the text may be the service's own, such as "SUCCEED".
    const element = show(
      `app-toast app-toast-${kind}`,
      kind === 'error' ? 'alert' : 'status',
      kind === 'success' ? messageOf(text, '操作成功') : text,
    )
    element.classList.toggle('app-toast-top', position === 'top')
    const timer = setTimeout(end, duration)
    endToast = end
    function end() {
      endToast = () => {}
      clearTimeout(timer)
      element.remove()
      resolve()
    }
  })
}

/** Makes screen readers read a text that is already on the screen, where the user may not notice it. */
export function announce(text: string) {
  const element = show('announcement', 'alert', text)
  setTimeout(() => element.remove(), 1000)
}

/** Tells the user that a form is being sent, unless another toast is visible. */
export function sayBusy() {
  if (!document.querySelector('.app-toast'))
    toast('正在提交，请稍候')
}

export function hideToast() {
  endToast()
}

function textOf(error: unknown) {
  return typeof error === 'string' ? error : (error as { message?: unknown } | null | undefined)?.message
}

/** Shows the error's message, or `fallback` if it has none for users. */
export function toastError(error: unknown, fallback?: string) {
  if (textOf(error) && !messageOf(error, ''))
    logError(error)
  return toast(messageOf(error, fallback), { kind: 'error' })
}

/** The browser's own errors, which may quote Chinese text: "Unexpected token 系 in JSON". */
function isEngineError(error: unknown) {
  return [TypeError, ReferenceError, RangeError, SyntaxError].some(kind => error instanceof kind)
}

/**
 * The message of an error, or an error or reply text itself, if it is meant for users, otherwise `fallback`. A text
 * without a Chinese character comes from a proxy, a framework or the browser: "upstream connect error", "SUCCEED",
 * "x is not a function".
 */
export function messageOf(error: unknown, fallback = '操作失败，请重试'): string {
  const text = textOf(error)
  return typeof text === 'string' && /\p{Script=Han}/u.test(text) && !isEngineError(error) ? text : fallback
}

/**
 * Covers the screen with a text. `const done = loading()`: call `done()` to remove this mask, or `done.text('…')` to
 * change the text. A new mask replaces the old one.
 * The back key removes the mask too, but the work continues in the background. Use `onLeave` to cancel the work.
 */
export function loading(text = '加载中', onLeave?: () => void) {
  endLoading()
  const element = show('loading-mask', 'status', text)
  function done() {
    element.remove()
    stack.overlays.delete(leave)
  }
  function leave() {
    done()
    onLeave?.()
    return true
  }
  stack.overlays.add(leave)
  endLoading = done
  return Object.assign(done, {
    text: (text: string) => {
      element.firstChild!.textContent = text
    },
  })
}

/** Asks a question. Resolves to true if the user confirms. */
export function confirm(texts: DialogTexts) {
  return ask(texts, true)
}

export async function alert(message: string, texts: Pick<DialogTexts, 'title' | 'confirmText'> = {}) {
  await ask({ ...texts, message }, false)
}

/** The back key counts as "cancel". */
async function ask({ title, message, confirmText = '确定', cancelText = '取消' }: DialogTexts, showCancelButton: boolean) {
  let isConfirmed = false
  await openOverlay(Dialog, {
    title,
    message,
    'aria-label': `${title ?? ''} ${message}`,
    showCancelButton,
    'confirmButtonText': confirmText,
    'cancelButtonText': cancelText,
    'onConfirm': () => isConfirmed = true,
  }, { staysOnLeave: !showCancelButton })
  return isConfirmed
}

function show(className: string, role: string, text: string) {
  const element = document.createElement('div')
  element.className = className
  element.setAttribute('role', role)
  element.append(document.createElement('span'))
  element.firstChild!.textContent = text
  const container = document.querySelector('#app') ?? document.body
  container.append(element)
  return element
}
