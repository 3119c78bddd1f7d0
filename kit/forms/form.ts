import type { InjectionKey, Ref } from 'vue'
import { shallowReactive } from 'vue'
import { writeTimeout } from '../data/replies'
import { sayBusy } from '../messages/feedback'

export interface Option<Value = string | number> {
  value: Value
  label: string
  disabled?: boolean
}

export interface Region {
  value: string
  label: string
  children?: Region[]
}

/**
 * Returns a copy of `blank` with the stored values. Stored fields that `blank` lacks are left out, so that the form
 * does not send them back to the server.
 */
export function fill<Values extends object>(blank: Values, stored?: NoInfer<Values>): Values {
  const entries = Object.entries(blank).map(([key, value]) => [key, stored?.[key as keyof Values] ?? value])
  return Object.fromEntries(entries) as Values
}

/** What `<Form>` provides to its fields and buttons. */
export const formKey: InjectionKey<{
  own: Submittable
  readonly: Readonly<Ref<boolean>>
  /**
   * What the user has typed into fields that were hidden afterwards. When such a field is shown again, it finds its
   * value here, and so knows that the value is not a stored one.
   */
  typed: { has: (text: string) => boolean, add: (text: string) => unknown }
}> = Symbol('form')

/** `provide(sentByKey, true)` lets the keyboard's confirm key submit the forms of a page, as on the sign-in page. */
export const sentByKey: InjectionKey<boolean> = Symbol('sent by key')

interface Submittable {
  submit: () => void
  /** Runs another action than the form's `onSubmit`, such as saving a draft, without validating the fields. */
  send: (action: () => unknown) => unknown
  readonly busy: boolean
}

/**
 * All mounted forms with an `onSubmit`, each with the page or popup that contains it. A submit button outside of a form
 * searches this map for the form on the same page or popup.
 */
export const forms = shallowReactive(new Map<Submittable, Element | null>())

export const screenOf = (element: Element) => element.closest('.van-popup, .page')

/** Usable while the form is sent: navigation, and buttons that do not change the form, such as "获取验证码" (get a code). */
const usableElements = '.page-header, .tab-bar, .stays-open'
/**
 * The cancel button of a sheet or dialog. It is blocked for the first ten seconds while the form is sent.
 * Otherwise the user could close the dialog and open it again before the reply arrives, and the reply could then
 * close the new dialog.
 */
const cancelButton = '.cancel'
const gestures = ['touchstart', 'pointerdown', 'mousedown', 'click', 'beforeinput']

/**
 * Blocks input on the form's page or popup while the form is sent, since changes would be lost. Scrolling still works.
 * Returns a function that unblocks it.
 */
export function blockInput(screen: Element) {
  const start = Date.now()
  function blockEvent(event: Event) {
    const mayCancel = Date.now() - start > writeTimeout && (event.target as Element).closest(cancelButton)
    if (mayCancel && event.type === 'click')
      sayBusy()
    if (mayCancel || (event.target as Element).closest(usableElements))
      return
    event.stopPropagation()
    if (event.type !== 'touchstart')
      event.preventDefault()
    if (['click', 'beforeinput'].includes(event.type))
      sayBusy()
  }
  screen.querySelector<HTMLElement>('input:focus, textarea:focus')?.blur()
  // Also block the overlay behind a popup: a tap on it could close the popup.
  const elements = [screen, screen.previousElementSibling]
    .filter(element => element === screen || element?.matches('.van-overlay'))
  elements.forEach(element => gestures.forEach(name => element!.addEventListener(name, blockEvent, true)))
  return () =>
    elements.forEach(element => gestures.forEach(name => element!.removeEventListener(name, blockEvent, true)))
}

/** Joins the selected codes with "," in the order of the options. Keeps selected codes that are no longer offered. */
export function joinCodes(options: readonly Option[], chosen: string[]) {
  const offered = options.map(({ value }) => String(value))
  return [
    ...offered.filter(code => chosen.includes(code)),
    ...chosen.filter(code => code && !offered.includes(code)),
  ].join(',')
}

/** Makes options from labels by code (`{ 1: '男', 2: '女' }`), or from a list of labels that are also the codes. */
export function optionsOf(texts: Record<string, string> | readonly string[]): Option<string>[] {
  return Object.entries(texts).map(([code, label]) => ({ value: Array.isArray(texts) ? label : code, label }))
}
