import type { Tone } from '@kit/look'

/** Nine digits or more show their first and last four; anything else has been masked by the service, or is no account. */
export const maskAccount = (account: string) => account.replace(/^(\d{4})\d+(\d{4})$/, '$1***********$2')

/** A figure with its unit; what the service has left empty stays so. */
export const withUnit = (figure: string, unit: string) => figure && figure + unit

const tones: Record<string, Tone> = { 已发放: 'good', 发放中: 'brand', 未发放: 'warn' }

/** A state is the service's own text: one that we do not know has no colour. */
export const toneOf = (state: string) => tones[state] ?? 'muted'
