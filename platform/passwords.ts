import { createHmac, randomBytes } from 'node:crypto'

const key = randomBytes(32)

/** What is kept of a password. Good for one run of the platform, as all of its records. */
export const hashPassword = (userId: string, password: string) => createHmac('sha256', key).update(`${userId} ${password}`).digest('hex')

/** 6 to 12 letters and digits, neither only letters nor only digits. */
export const isGoodPassword = (password: string) => /^(?!\d+$)(?![a-z]+$)[0-9a-z]{6,12}$/i.test(password)
