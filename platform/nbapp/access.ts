import type { User } from '../users'
import type { SubsidyRecord } from './records'
import { subsidyRole } from '@codes/nbapp'
import { allowIf } from '../failure'
import { identities } from '../identities'
import { maskNumber } from '../identity-number'
import { concealed } from '../privacy'

/** The user's role in the farm subsidies. All villagers are farmers there. */
export function roleOf(user: User) {
  return Object.values(subsidyRole).find(role => user.is(role)) ?? (user.role === 'villager' ? subsidyRole.farmer : '')
}

export const owns = (user: User, record: SubsidyRecord) => identities.peek(user.userId)?.idCard === record.idCard

export function audits(user: User, record: SubsidyRecord) {
  return user.is(subsidyRole.auditor) && record.area.startsWith(user.area)
}

/** Returns the area that an auditor may search. Refuses the call for all other users. */
export function auditedArea(user: User, areaCode = '') {
  allowIf(user.is(subsidyRole.auditor))
  return user.within(areaCode)
}

/**
 * Hides a record's private numbers from everybody but its owner. Cadres of the area still see the phone number and
 * parts of the identity number and bank card, to tell people with the same name apart.
 */
export function seenBy(user: User, record: SubsidyRecord): SubsidyRecord {
  if (owns(user, record))
    return record
  if (!user.looksAfter(record.area))
    return concealed(record)
  return {
    ...record,
    idCard: maskNumber(record.idCard),
    bankCard: `${record.bankCard.slice(0, 6)}**********${record.bankCard.slice(-3)}`,
  }
}

/**
 * Whether a record matches the search text. An identity number must match in full: otherwise it could be
 * guessed digit by digit.
 */
export function isFoundBy(keyword: string, record: SubsidyRecord) {
  const wanted = keyword.trim()
  return record.realName.includes(wanted)
    || !!record.farm?.farmName.includes(wanted)
    || record.idCard === wanted.toUpperCase()
}
