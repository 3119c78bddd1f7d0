import type { Tone } from '@kit/look'
import { formatValue } from '@kit/format'

/**
 * Creates an entry for `<Figures>`. The amount 123456 with the unit "元" becomes the value "12.3456" with the unit "万元",
 * so that "万" is shown in small type like the unit.
 */
export function figure(name: string, amount: string | number | undefined, unit: string, tone?: Tone) {
  const [, value, size] = /^(.*?)([万亿]?)$/.exec(formatValue(amount))!
  return { name, value, unit: value === '-' ? '' : size + unit, tone }
}
