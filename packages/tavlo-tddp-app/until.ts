// Used by no page: offered to feature packages.
// The two utilities that answer otherwise here than in the kit, where all the others are.
import { GetEncryption as encrypt } from '@kit/encryption'

/** The cipher text in Base64, or false. */
export const GetEncryption = (text: string) => encrypt(text).catch(() => false as const)

/** 12345 becomes "1.23万", with the unit behind it. A missing value is 0, one that is no number "-". */
export function formatValue(value?: number | string | null, unit = '') {
  const number = Number(value ?? 0)
  if (!Number.isFinite(number))
    return '-'
  const [size, sign] = number >= 1e8 ? [1e8, '亿'] : [1e4, '万']
  return (number < 1e4 ? number.toLocaleString() : (number / size).toFixed(2) + sign) + unit
}
