import type { User } from '../users'
import { DAY, now } from '../clock'
import { denied, Failure } from '../failure'
import { isIdentityNumber } from '../identity-number'

/** The reply of a write that the service refuses. */
export const refused = (message: string, code = '500') => ({ code, message })

/**
 * Returns the requested area, or the cadre's own area if the request has none or a larger one. Refuses areas outside
 * the cadre's own, and all users who are not cadres.
 */
export function cadreArea(user: User, code = '') {
  if (!user.isCadre)
    throw denied()
  return user.within(code)
}

/** Refuses the call if the user is not a cadre who is responsible for this village. */
export function needCadreOf(user: User, village: string) {
  if (!user.looksAfter(village))
    throw denied()
}

/** Returns the record. Refuses the call if the user is neither its author nor a cadre of its village. */
export function readable<Row extends { createUserId: string, areaCode: string }>(row: Row, user: User) {
  if (row.createUserId !== user.userId)
    needCadreOf(user, row.areaCode)
  return row
}

/** Refuses the call of a tourist, because anybody can get a tourist's account. */
export function needResident(user: User) {
  if (user.role === 'normal')
    throw denied()
}

/**
 * Checks name and identity number. Returns them in the form in which records store them: without spaces around the
 * name, and with a capital "X" in the number.
 */
export function identityIn({ realName, idCard }: { realName: string, idCard: string }) {
  if (!realName.trim() || !isIdentityNumber(idCard))
    throw new Failure(3, '姓名或身份证号不正确')
  return { realName: realName.trim(), idCard: idCard.toUpperCase() }
}

export const startOfDay = (daysAgo = 0) => new Date(now() - daysAgo * DAY).setHours(0, 0, 0, 0)

export function isOnDay(date: { seconds: number } | undefined, daysAgo = 0) {
  return !!date && date.seconds >= startOfDay(daysAgo) && date.seconds < startOfDay(daysAgo - 1)
}

/** A time today for seed data: `share` 0 is midnight, 0.5 is halfway to the current time, 1 is now. */
export function earlierToday(share: number) {
  return { seconds: Math.floor(startOfDay() + (now() - startOfDay()) * share), nanos: 0 }
}

/** Returns a function that checks whether a person matches the filters of a request. Empty filters match everybody. */
export function fitting(
  { gender = '', age = '', registerType = 0 }: { gender?: string, age?: string, registerType?: number },
) {
  const [youngest, oldest] = age ? age.split(',').map(Number) as [number, number] : [0, Infinity]
  return (person: { gender: string, age: number, registerType?: number }) =>
    (!Number(gender) || person.gender === gender)
    && person.age >= youngest
    && person.age <= oldest
    && (!registerType || person.registerType === registerType)
}

/**
 * Returns a function that checks whether an id is selected. An empty list selects all ids. Otherwise `flag` 1 selects
 * the ids in the list, and any other `flag` those not in it.
 */
export const inBatch = (flag: number, ids: string[]) => (id: string) => !ids.length || ids.includes(id) === (flag === 1)
