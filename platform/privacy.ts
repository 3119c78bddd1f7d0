import { createHmac, randomBytes } from 'node:crypto'

/** Not even the last digits: together with the date of birth they are the whole number. */
const regionOnly = (number: string) => number.slice(0, 6).padEnd(number.length, '*')
const nothing = () => ''

/** What is left of each private field, by the names that the services give it. */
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

/** Stands for an identity number where a user must name somebody whose number he may not know. It holds until the platform ends. */
export function aliasOf(number: string) {
  const letters = Array.from(createHmac('sha256', aliasKey).update(number).digest().subarray(0, 8), byte => String.fromCharCode(65 + byte % 26))
  return `${number.slice(0, 6)}****${letters.join('')}`
}

/** A copy of a record as others may see it: without identity number, card, phone and health. */
export function concealed<Row extends object>(row: Row): Row {
  const fields = Object.entries(row).map(([name, value]) => [name, value && privateFields[name] ? privateFields[name](value) : value])
  return Object.fromEntries(fields)
}
