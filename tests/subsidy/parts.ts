/*
 * Holds the route prefix and the accounts that the subsidy tests share, and finds the record that
 * belongs to an account.
 */
import { allRecords } from '@platform/nbapp/records'
import { people } from '@platform/people'
import { accountOf } from '@platform/users'

export const nb = '/packages/tavlo-nb-app'

export const leader = '农补：负责人'
export const auditor = '农补：审核员'
export const farmer = 'test4'
export const unverified = '农补：农户'

/** Returns the farmland subsidy of 2020 for the user of this account. */
export function ownRecord(name: string) {
  // Records carry no account, so the way leads from the account's `userId` to the person's
  // `paperNumber`, which equals the record's `idCard`.
  const { paperNumber } = people.find(({ userId }) => userId === accountOf(name).userId)!
  return allRecords().find(({ idCard, year }) => idCard === paperNumber && year === '2020')!
}
