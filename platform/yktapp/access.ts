import type { User } from '../users'
import type { Payee } from './payments'
import { identities } from '../identities'
import { aliasOf, concealed } from '../privacy'
import { isSameHousehold, villagerOf } from '../zara/villagers'

/** Whether the user may see the payee's private numbers: only the payee and the cadres of their area. */
function knows(user: User, payee: Payee) {
  return identities.peek(user.userId)?.idCard === payee.idCard || user.looksAfter(payee.area)
}

export const seenBy = (user: User, payee: Payee) => knows(user, payee) ? payee : concealed(payee)

/**
 * The number by which the app refers to the payee: the identity number, or a substitute for users who may not see it.
 * These users can search only by the substitute, so that they cannot find out the identity number by trying.
 */
export const numberFor = (user: User, payee: Payee) => knows(user, payee) ? payee.idCard : aliasOf(payee.idCard)

/**
 * Whether the user may see the payee's payments. After the real-name verification, users see their own and those of
 * their household. Cadres also see those of everybody in their area.
 */
export function mayRead(user: User, payee: Payee) {
  return knows(user, payee) || (!!identities.peek(user.userId) && isSameHousehold(payee, villagerOf(user)))
}
