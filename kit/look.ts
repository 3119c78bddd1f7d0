import type { InjectionKey, Ref } from 'vue'

/**
 * What a colour tells the user. `brand` (the page's own colour): can be tapped, or has no special meaning.
 * `good`: success. `warn`: a warning. `caution`: needs attention. `muted`: is over, or less important.
 */
export type Tone = 'brand' | 'good' | 'warn' | 'caution' | 'muted'

export const toneColor = (tone?: Tone) => tone && `var(--${tone})`

/** The CSS variables of the page's colour, for sheets and dialogs, which are rendered outside of the page's element. */
export const brandKey: InjectionKey<Ref<Record<string, string> | undefined>> = Symbol('brand')

/**
 * The CSS variables for a page's own colour ("#rgb" or "#rrggbb"). The colour is darkened until text in it has enough
 * contrast (4.5, as in WCAG AA) on a light tint of the same colour.
 */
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

/** A style that sets `--tone` and `--tone-light` for an element. */
export const toned = (tone: Tone = 'brand') => ({ '--tone': `var(--${tone})`, '--tone-light': `var(--${tone}-light)` })

/** The text and colour of a tag, for example for the state of a record: `{ text: '审核中', tone: 'brand' }`. */
export interface TagText { text: string, tone?: Tone }

/** The tone for each state of a posting, such as a job offer: 0 is published, 1 done, 2 withdrawn, 3 in review. */
const postingTones: Record<string, Tone> = { 0: 'caution', 1: 'good', 2: 'muted', 3: 'brand' }

export function postingTag(texts: Record<string, string>, state: string): TagText | undefined {
  return texts[state] ? { text: texts[state], tone: postingTones[state] } : undefined
}
