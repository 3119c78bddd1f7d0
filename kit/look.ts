import type { InjectionKey, Ref } from 'vue'

/** What a colour says: can be done (the area's colour), went well, warns, needs attention, is over. */
export type Tone = 'brand' | 'good' | 'warn' | 'caution' | 'muted'

export const toneColor = (tone?: Tone) => tone && `var(--${tone})`

/** The variables of the page's colour, for what is drawn outside of the page: sheets and dialogs. */
export const brandKey: InjectionKey<Ref<Record<string, string> | undefined>> = Symbol('brand')

/** The theme's variables for an area's colour ("#rgb" or "#rrggbb"), darkened until text in it meets WCAG AA on its own tint. */
export function brandStyle(color?: string) {
  if (!color)
    return
  const digits = color.length === 4 ? color.replace(/\w/g, '$&$&') : color
  let brand = [1, 3, 5].map(at => Number.parseInt(digits.slice(at, at + 2), 16))
  const light = brand.map(part => Math.round(255 - (255 - part) * 0.1))
  while ((luminance(light) + 0.05) / (luminance(brand) + 0.05) < 4.5)
    brand = brand.map(part => Math.floor(part * 0.98))
  return { '--brand': `rgb(${brand})`, '--brand-light': `rgb(${light})` }
}

export function luminance(rgb: number[]) {
  const [red, green, blue] = rgb.map(part => part <= 10 ? part / 3295 : ((part / 255 + 0.055) / 1.055) ** 2.4)
  return 0.2126 * red! + 0.7152 * green! + 0.0722 * blue!
}

/** A style that gives an element `--tone` and `--tone-light`. */
export const toned = (tone: Tone = 'brand') => ({ '--tone': `var(--${tone})`, '--tone-light': `var(--${tone}-light)` })

/** A state as the user reads it; an area keeps a table of these by code. */
export interface TagText { text: string, tone?: Tone }

/** Open, done, withdrawn and in review have the same codes on all boards. */
const postingTones: Record<string, Tone> = { 0: 'caution', 1: 'good', 2: 'muted', 3: 'brand' }

/** The tag of a posting's state; none for a state that has no text. */
export function postingTag(texts: Record<string, string>, state: string): TagText | undefined {
  return texts[state] ? { text: texts[state], tone: postingTones[state] } : undefined
}
