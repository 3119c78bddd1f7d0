import type { User } from '../users'
import { zaraService } from '@proto/zara/service'
import { identities, identityOf, verify } from '../identities'
import { serve } from '../serve'
import { accounts } from '../users'

/** Links a user to a person in the register. Ignores the request's bank card: the county pays to the registered one. */
function authenticate({ realName, idCard }: { realName: string, idCard: string }, { user }: { user: User }) {
  const refusal = verify(user, realName, idCard)
  if (refusal)
    return { isSuccess: false, addMessage: refusal }
  const account = accounts.get(user.userId)
  account.realName = realName
  // A tourist who is in the county's register becomes a villager.
  if (user.roles.join() === 'normal') {
    account.roles = ['villager']
    account.areaCode = identities.get(user.userId).areaCode
  }
  return { isSuccess: true, addMessage: '认证成功' }
}

export default serve(zaraService, {
  isPersonMessage: (_, { user }) => identityOf(user),
  addPersonMessage: authenticate,
  updatePersonMessage: authenticate,

  updateUserInfo({ nickName, picUrl }, { user }) {
    const account = accounts.save({ userId: user.userId, nickName, picUrl })
    return { userId: account.userId, userName: account.userName, nickName: account.nickName, picUrl: account.picUrl }
  },

  findUserHasGift: (_, { user }) => accounts.get(user.userId).hasGift ? '1' : '0',
  updateUserHasGift(_, { user }) {
    accounts.get(user.userId).hasGift = false
    return 'SUCCEED'
  },

  updateUserRole({ value }, { user }) {
    if (!user.is('mardel') || !['leader', 'towns', 'villagehead', 'villager', 'normal'].includes(value))
      return 'FAILED'
    accounts.get(user.userId).roles = ['mardel', value]
    return 'SUCCEED'
  },
})
