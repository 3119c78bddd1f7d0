import type { User } from '../users'
import { DAY, now } from '../clock'
import { denied, Failure } from '../failure'
import { isIdentityNumber } from '../identity-number'

/** A "no" in the reply of a write. */
export const refused = (message: string, code = '500') => ({ code, message })

/** The area that a cadre's query covers. The code in a request proves nothing: anybody else is refused. */
export function cadreArea(user: User, code = '') {
  if (!user.isCadre)
    throw denied()
  return user.within(code)
}

/** Refuses all but the cadres of this village. */
export function needCadreOf(user: User, village: string) {
  if (!user.looksAfter(village))
    throw denied()
}

/** A record for its author and for the cadres of its village. */
export function readable<Row extends { createUserId: string, areaCode: string }>(row: Row, user: User) {
  if (row.createUserId !== user.userId)
    needCadreOf(user, row.areaCode)
  return row
}

/** Anybody can get a tourist's account: he may register as a visitor, and report nothing else. */
export function needResident(user: User) {
  if (user.role === 'normal')
    throw denied()
}

/** Name and number as they are stored. */
export function identityIn({ realName, idCard }: { realName: string, idCard: string }) {
  if (!realName.trim() || !isIdentityNumber(idCard))
    throw new Failure(3, '姓名或身份证号不正确')
  return { realName: realName.trim(), idCard: idCard.toUpperCase() }
}

export const startOfDay = (daysAgo = 0) => new Date(now() - daysAgo * DAY).setHours(0, 0, 0, 0)

export const isOnDay = (date: { seconds: number } | undefined, daysAgo = 0) => !!date && date.seconds >= startOfDay(daysAgo) && date.seconds < startOfDay(daysAgo - 1)

/** A moment of today that has passed, for seeds: 0 is midnight, 1 now. */
export const earlierToday = (share: number) => ({ seconds: Math.floor(startOfDay() + (now() - startOfDay()) * share), nanos: 0 })

/** The test for the filters that the lists of people share. */
export function fitting({ gender = '', age = '', registerType = 0 }: { gender?: string, age?: string, registerType?: number }) {
  const [youngest, oldest] = age ? age.split(',').map(Number) : [0, Infinity]
  return (person: { gender: string, age: number, registerType?: number }) =>
    (!Number(gender) || person.gender === gender) && person.age >= youngest && person.age <= oldest && (!registerType || person.registerType === registerType)
}

/** The test for a batch: without ids everybody, else by its flag those listed or all but those. */
export const inBatch = (flag: number, ids: string[]) => (id: string) => !ids.length || ids.includes(id) === (flag === 1)
