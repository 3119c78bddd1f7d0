// No page uses this file yet. It is for packages that are added later.
// The kit has functions with the same names, but their results differ.
import { GetEncryption as encrypt } from '@kit/encryption'

/** Returns the encrypted text in Base64, or false if encryption fails. */
export const GetEncryption = (text: string) => encrypt(text).catch(() => false as const)

/** Formats 12345 with the unit "元" as "1.23万元". A missing value counts as 0, and one that is not a number gives "-". */
export function formatValue(value?: number | string | null, unit = '') {
  const number = Number(value ?? 0)
  if (!Number.isFinite(number))
    return '-'
  const [size, sign] = number >= 1e8 ? [1e8, '亿'] : [1e4, '万']
  return (number < 1e4 ? number.toLocaleString() : (number / size).toFixed(2) + sign) + unit
}
