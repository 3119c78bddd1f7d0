import type { Tone } from '@kit/look'
import { formatValue } from '@kit/format'

/** Creates an entry for `<Figures>`, which shows units in small type: "3.5万" becomes the value "3.5" with the unit "万元". */
export function figure(name: string, amount: string | number | undefined, unit: string, tone?: Tone) {
  const [, value, size] = /^(.*?)([万亿]?)$/.exec(formatValue(amount))!
  return { name, value, unit: value === '-' ? '' : size + unit, tone }
}
