import type { Tone } from '@kit/look'

/**
 * Shows only the first and last four digits of an account number. Any other text stays as it is: the service has
 * already masked it, or it is no account number.
 */
export const maskAccount = (account: string) => account.replace(/^(\d{4})\d+(\d{4})$/, '$1***********$2')

/** Adds the unit to a figure. An empty figure stays empty. */
export const withUnit = (figure: string, unit: string) => figure && figure + unit

const tones: Record<string, Tone> = { 已发放: 'good', 发放中: 'brand', 未发放: 'warn' }

/** The colour for a payment state, which the service returns as text. Unknown states are grey. */
export const toneOf = (state: string) => tones[state] ?? 'muted'
