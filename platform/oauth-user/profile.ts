/*
 * Answers questions about the signed-in user's account, mostly straight from the `user` that
 * `serve` passes in. Only `changePwd` and `saveUcModelNum` store anything.
 */
import { UcModelNumDto } from '@proto/oauth-user'
import { oauthUserService } from '@proto/oauth-user/service'
import { at } from '../clock'
import { hashPassword, isGoodPassword } from '../passwords'
import { menusOf, permissions } from '../permissions'
import { serve } from '../serve'
import { table } from '../table'
import { accounts } from '../users'

const openings = table('openings', UcModelNumDto)

export default serve(oauthUserService, {
  userInfo: (_, { user }) => ({
    ...user,
    openName: user.nickName,
    phoneApproved: true,
    lastLoginDate: at(user.lastLoginDate),
    createDate: at(user.createDate),
  }),

  changePwd({ oldPwd, newPwd }, { user }) {
    // A wrong old password and an unsuitable new one both give false, and the stored password
    // stays as it was. The user id goes into the hash, so checking and storing must use the same
    // one.
    if (user.password !== hashPassword(user.userId, oldPwd) || !isGoodPassword(newPwd))
      return false
    accounts.get(user.userId).password = hashPassword(user.userId, newPwd)
    return true
  },

  userRoles: (_, { user }) => ({ roleNameList: user.roles }),
  userPerms: (_, { user }) => ({ permNameList: permissions(user.roles) }),
  // Roles apply only within the user's own organisation; another id gives an empty list.
  userOrganRoles: ({ value }, { user }) => ({ roleNameList: value === user.organId ? user.roles : [] }),
  userOrganPerms: ({ value }, { user }) => ({ permNameList: value === user.organId ? permissions(user.roles) : [] }),
  userMenus: ({ value }, { user }) => ({ resultsList: value === 'personal' ? menusOf(user.role) : [] }),
  saveUcModelNum: req => openings.add(req),
})
