import type { Tone } from '@kit/look'
import { formatValue } from '@kit/format'

/** For <Figures>: "万" and "亿" are written small, with the unit. */
export function figure(name: string, amount: string | number | undefined, unit: string, tone?: Tone) {
  const [, value, size] = /^(.*?)([万亿]?)$/.exec(formatValue(amount))!
  return { name, value, unit: value === '-' ? '' : size + unit, tone }
}
