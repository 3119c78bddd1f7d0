import type { GuardTarget } from '@kit/pages'
import { logError } from '@kit/log'
import { messageOf, toast } from '@kit/messages'
import { pages } from '@kit/pages'
import { keepAreaCode } from './area-code'
import { isOutage, MsgStatus, PERMISSION_DENIED } from './msg-status'
import { BIND_PAGE, ROOT_PAGE, SIGN_IN_PAGE } from './routes'
import { usePermitStore } from './stores/permit'
import { useUserStore } from './stores/user'

/** By route, the permissions of which one opens the page. The areas bring them at the start. */
export const neededPermissions: Record<string, string[]> = {}

/** Pages of the app's own package open for signed-in users only, and not before the user and his rights are known. */
export async function guard({ path, query }: GuardTarget): Promise<boolean | string> {
  if (useUserStore().isAuthenticated)
    return await loadUser() ? admit(path) : SIGN_IN_PAGE
  if (query.code && query.state)
    return signInByWeChat(query.code)
  return /^\/(?:pages|private)/.test(path) ? SIGN_IN_PAGE : true
}

async function loadUser(isSecondTry = false): Promise<boolean> {
  const user = useUserStore()
  const { heldToken } = user
  const permit = usePermitStore()
  try {
    // Side by side: on a slow network the start takes one answer's time instead of three.
    await Promise.all([
      user.user || user.userInfo(),
      permit.roles || permit.userRoles(),
      permit.perms || permit.userPerms(),
    ])
    keepAreaCode()
    if (permit.isOld)
      permit.renew().catch(logError)
    return true
  }
  catch (e) {
    // The page stack then says that the network is missing, and tries again when asked.
    if (isOutage(e))
      throw e
    logError(e)
    // The service may have refused only the token, which is renewed then.
    if (!isSecondTry && await user.accessToken() !== heldToken)
      return loadUser(true)
    return user.resetToken()
  }
}

function admit(path: string): boolean | string {
  const needed = neededPermissions[path]
  return !needed || usePermitStore().perms?.some(key => needed.includes(key)) || deny()
}

/** Who may not open a page stays where he is; when he starts with it, he gets the root page. */
export function deny(): boolean | string {
  toast(MsgStatus.get(PERMISSION_DENIED)!.message)
  return pages.current ? false : ROOT_PAGE
}

/** WeChat has sent the user back with a code: he is signed in, or binds his WeChat account first. */
async function signInByWeChat(code: string): Promise<string> {
  const user = useUserStore()
  try {
    const result = await user.wxH5Login({ code })
    if (result === 'success')
      return ROOT_PAGE
    user.SET_WX_USER_INFO(result.data)
    return `${BIND_PAGE}?id=${result.data.userId}`
  }
  catch (failure) {
    toast(messageOf(failure, '登录失败'))
    return SIGN_IN_PAGE
  }
}
