import { createHmac, randomBytes } from 'node:crypto'

/**
 * Masks all digits of an identity number after those of the region. If the last ones stayed visible, anybody who knows
 * the date of birth could complete the number.
 */
const regionOnly = (number: string) => number.slice(0, 6).padEnd(number.length, '*')
const nothing = () => ''

/** The private fields by name, each with the function that masks it. */
const privateFields: Record<string, (text: string) => string> = {
  idCard: regionOnly,
  paperNumber: regionOnly,
  corporateIdCard: regionOnly,
  socialSecurityMunber: regionOnly,
  bankCard: nothing,
  mobilePhone: nothing,
  corporatePhone: nothing,
  leaderTel: nothing,
  health: nothing,
}

const aliasKey = randomBytes(16)

/**
 * Returns a substitute for an identity number: it lets users refer to a person whose number they may not see. It
 * changes when the platform restarts.
 */
export function aliasOf(number: string) {
  const bytes = createHmac('sha256', aliasKey).update(number).digest().subarray(0, 8)
  const letters = Array.from(bytes, byte => String.fromCharCode(65 + byte % 26))
  return `${number.slice(0, 6)}****${letters.join('')}`
}

/** Returns a copy of a record in which identity numbers are masked, and bank card, phone and health are empty. */
export function concealed<Row extends object>(row: Row): Row {
  const fields = Object.entries(row).map(([name, value]) => [
    name,
    value && privateFields[name] ? privateFields[name](value) : value,
  ])
  return Object.fromEntries(fields)
}
