import { now } from './clock'

const weights = [7, 9, 10, 5, 8, 4, 2, 1, 6, 3, 7, 9, 10, 5, 8, 4, 2]

/** An identity number: region (6 digits), birth date (YYYYMMDD), serial number (odd for men) and check digit. */
export function identityNumber(region: string, birth: string, serial: number) {
  const digits = region + birth + String(serial).padStart(3, '0')
  const sum = weights.reduce((sum, weight, index) => sum + weight * Number(digits[index]), 0)
  return digits + '10X98765432'[sum % 11]
}

/** Whether this is an identity number: 18 characters, or 15 if it was issued before 2000. */
export function isIdentityNumber(number: string) {
  return /^\d{6}(?:19|20)?\d\d(?:0[1-9]|1[0-2])(?:0[1-9]|[12]\d|3[01])\d{3}[\dX]?$/i.test(number)
    && [15, 18].includes(number.length)
}

/** Derives gender ("1" male, "2" female), age and birth date from an identity number. */
export function holderOf(number: string) {
  const complete = number.length === 15 ? `${number.slice(0, 6)}19${number.slice(6)}` : number
  const parts = [complete.slice(6, 10), complete.slice(10, 12), complete.slice(12, 14)]
  const [year, month, day] = parts.map(Number) as [number, number, number]
  const today = new Date(now())
  const hadBirthday = today.getMonth() + 1 > month || (today.getMonth() + 1 === month && today.getDate() >= day)
  return {
    gender: Number(complete[16]) % 2 ? '1' : '2',
    age: today.getFullYear() - year - (hadBirthday ? 0 : 1),
    birthDate: { seconds: new Date(year, month - 1, day).getTime(), nanos: 0 },
  }
}

/** Masks an identity number for display: "990121********0012". */
export const maskNumber = (number: string) => number.replace(/^(.{6}).*(.{4})$/, '$1********$2')
