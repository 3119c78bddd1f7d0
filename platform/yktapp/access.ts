import type { User } from '../users'
import type { Payee } from './payments'
import { identities } from '../identities'
import { aliasOf, concealed } from '../privacy'
import { villagerOf } from '../zara/villagers'

/** The payee himself and the cadres of his area know his numbers. */
const knows = (user: User, payee: Payee) => identities.peek(user.userId)?.idCard === payee.idCard || user.looksAfter(payee.area)

export const seenBy = (user: User, payee: Payee) => knows(user, payee) ? payee : concealed(payee)

/** What this user names the payee by. Any other text finds nobody, so that an identity number cannot be tried out. */
export const numberFor = (user: User, payee: Payee) => knows(user, payee) ? payee.idCard : aliasOf(payee.idCard)

/** Whose account this user may read: his own, his household's once he is verified, and that of those whom he looks after. */
export function mayRead(user: User, payee: Payee) {
  return knows(user, payee) || (!!identities.peek(user.userId) && villagerOf(user)?.familyNo === payee.familyNo && !!payee.familyNo)
}
