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

/** A blank form filled from a stored record: only the form's own fields, so that no more is sent back than it shows. */
export function fill<Values extends object>(blank: Values, stored?: NoInfer<Values>): Values {
  return Object.fromEntries(Object.entries(blank).map(([key, value]) => [key, stored?.[key as keyof Values] ?? value])) as Values
}

/** What the fields and buttons inside a form know of it. */
export const formKey: InjectionKey<{
  own: Submittable
  readonly: Readonly<Ref<boolean>>
  /** Whether a field begins with what the user has typed before, and not with what was stored. */
  typed: { has: (text: string) => boolean, add: (text: string) => unknown }
}> = Symbol('form')

/** `provide(sentByKey, true)` in a page whose forms are also sent by the keyboard's confirm key: for signing in. */
export const sentByKey: InjectionKey<boolean> = Symbol('sent by key')

export interface Submittable {
  submit: () => void
  /** Sends the form in another way, a draft for one: without a check of its fields. */
  send: (action: () => unknown) => unknown
  readonly busy: boolean
}

/** The forms on the screen, each with the page or sheet in which it stands: a button in the footer finds its own by that. */
export const forms = shallowReactive(new Map<Submittable, Element | null>())

export const screenOf = (element: Element) => element.closest('.van-popup, .page')

/** What leads away from a form, and what sends no part of it: a code that is asked for, a password that is shown. */
const staysOpen = '.page-header, .tab-bar, .stays-open'
/** Of a sheet or dialog: the way out where there is no back key. Not at once, or the end of the write would close what he has opened again. */
const givesUp = '.cancel'
const gestures = ['touchstart', 'pointerdown', 'mousedown', 'click', 'beforeinput']

/** While a form is being sent its screen takes nothing, for what he changed then would be lost. It looks as before, and can be scrolled. */
export function restScreen(screen: Element) {
  const start = Date.now()
  function rest(event: Event) {
    const mayGiveUp = Date.now() - start > writeTimeout && (event.target as Element).closest(givesUp)
    if (mayGiveUp && event.type === 'click')
      sayBusy()
    if (mayGiveUp || (event.target as Element).closest(staysOpen))
      return
    event.stopPropagation()
    if (event.type !== 'touchstart')
      event.preventDefault()
    if (['click', 'beforeinput'].includes(event.type))
      sayBusy()
  }
  screen.querySelector<HTMLElement>('input:focus, textarea:focus')?.blur()
  // Of a sheet also the shade around it.
  const parts = [screen, screen.previousElementSibling].filter(part => part === screen || part?.matches('.van-overlay'))
  parts.forEach(part => gestures.forEach(name => part!.addEventListener(name, rest, true)))
  return () => parts.forEach(part => gestures.forEach(name => part!.removeEventListener(name, rest, true)))
}

/** Chosen codes as a record keeps them: joined by ",", in the order of the options. One that is no longer offered stays. */
export function joinCodes(options: readonly Option[], chosen: string[]) {
  const offered = options.map(({ value }) => String(value))
  return [...offered.filter(code => chosen.includes(code)), ...chosen.filter(code => code && !offered.includes(code))].join(',')
}

/** The choices of a table of texts by code, or of a list of texts that are their own codes. */
export function optionsOf(texts: Record<string, string> | readonly string[]): Option<string>[] {
  return Object.entries(texts).map(([code, label]) => ({ value: Array.isArray(texts) ? label : code, label }))
}
