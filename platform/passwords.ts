import { createHmac, randomBytes } from 'node:crypto'

const key = randomBytes(32)

/** The hash stored instead of a password. The key may change at each start, because all records are created anew. */
export function hashPassword(userId: string, password: string) {
  return createHmac('sha256', key).update(`${userId} ${password}`).digest('hex')
}

/** Whether a password consists of 6 to 12 letters and digits, with at least one of each. */
export const isGoodPassword = (password: string) => /^(?!\d+$)(?![a-z]+$)[0-9a-z]{6,12}$/i.test(password)
