import type { User } from '../users'
import type { SubsidyRecord } from './records'
import { subsidyRole } from '@codes/nbapp'
import { allowIf } from '../failure'
import { identities } from '../identities'
import { maskNumber } from '../identity-number'
import { concealed } from '../privacy'

/** Every villager is a farmer to the subsidies. */
export function roleOf(user: User) {
  return Object.values(subsidyRole).find(role => user.is(role)) ?? (user.role === 'villager' ? subsidyRole.farmer : '')
}

export const owns = (user: User, record: SubsidyRecord) => identities.peek(user.userId)?.idCard === record.idCard

export const audits = (user: User, record: SubsidyRecord) => user.is(subsidyRole.auditor) && record.area.startsWith(user.area)

/** The area that an auditor's query covers; everybody else is refused. */
export function auditedArea(user: User, areaCode = '') {
  allowIf(user.is(subsidyRole.auditor))
  return user.within(areaCode)
}

/** A record as this user may see it. Only its owner gets the numbers whole; the cadres of his area get enough to tell him from a namesake. */
export function seenBy(user: User, record: SubsidyRecord): SubsidyRecord {
  if (owns(user, record))
    return record
  if (!user.looksAfter(record.area))
    return concealed(record)
  return { ...record, idCard: maskNumber(record.idCard), bankCard: `${record.bankCard.slice(0, 6)}**********${record.bankCard.slice(-3)}` }
}

/** An identity number counts only whole: else it could be found out digit by digit. */
export function isFoundBy(keyword: string, record: SubsidyRecord) {
  const wanted = keyword.trim()
  return record.realName.includes(wanted) || !!record.farm?.farmName.includes(wanted) || record.idCard === wanted.toUpperCase()
}
