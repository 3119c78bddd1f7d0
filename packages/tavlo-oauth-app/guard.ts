import type { GuardTarget } from '@kit/pages'
import { logError } from '@kit/log'
import { confirm, messageOf, toast } from '@kit/messages'
import { pages } from '@kit/pages'
import { keepAreaCode } from './area-code'
import {
  DEADLINE_EXCEEDED,
  hasCode,
  MsgStatus,
  NOT_FOUND,
  PERMISSION_DENIED,
  serviceText,
  UNAUTHENTICATED,
  UNAVAILABLE,
} from './msg-status'
import { BIND_PAGE, ROOT_PAGE, SIGN_IN_PAGE } from './routes'
import { usePermitStore } from './stores/permit'
import { useUserStore } from './stores/user'
import { isOwnState, openWeChatPage } from './wechat-code'

/**
 * The permissions for each protected route: the user needs at least one of them. Filled from the files
 * `needed-permissions.ts` when the app starts.
 */
export const neededPermissions: Record<string, string[]> = {}

/**
 * Runs before each page opens. Pages under `/pages` and `/private` need a sign-in. For a signed-in user it first loads
 * the user record, the roles and the permissions. Returns true to open the page, false to stay on the current one, or
 * the route to open instead.
 */
export async function guard({ path, query }: GuardTarget): Promise<boolean | string> {
  // A tab that was frozen may still belong to a former user: restart it before it shows a page with their data.
  await useUserStore().sameUser()
  if (useUserStore().isAuthenticated) {
    // The app starts at the address of the sign-in page, or opens it again after a failure, but the user is signed in.
    // Later they may return to that page to set a password.
    if (path === SIGN_IN_PAGE && (!pages.current || pages.current.route === SIGN_IN_PAGE))
      return ROOT_PAGE
    await loadUser()
    return admit(path)
  }
  if (query.code && query.state)
    return isOwnState(query.state) ? signInByWeChat(query.code) : openWeChatPage() ?? SIGN_IN_PAGE
  return /^\/(?:pages|private)/.test(path) ? SIGN_IN_PAGE : true
}

/**
 * Fails if the services do not send the data. The page then offers to try again. Only a refusal to send the user
 * record ends the sign-in, as for a disabled account: single users may be refused their roles or permissions while a
 * release is installed.
 */
async function loadUser() {
  const user = useUserStore()
  const permit = usePermitStore()
  // In parallel, so that the app starts faster on a slow connection.
  await Promise.all([
    user.user || user.userInfo().catch((failure) => {
      if (hasCode(failure, UNAUTHENTICATED, PERMISSION_DENIED, NOT_FOUND))
        return user.endSignIn(failure)
      throw failure
    }),
    permit.roles || permit.userRoles(),
    permit.perms || permit.userPerms(),
  ])
  keepAreaCode()
  if (permit.isOld)
    permit.renew().catch(logError)
}

/**
 * Called if a page fails to open although the user has tried again. If the user's data are missing although the
 * services have answered, the sign-in may have ended: some services report this like any other exception. So the user
 * decides whether to sign in again. Returns whether they were asked.
 */
export async function offerSignIn(failure: unknown): Promise<boolean> {
  const user = useUserStore()
  const { roles, perms } = usePermitStore()
  if (!user.isAuthenticated || (user.user && roles && perms) || hasCode(failure, DEADLINE_EXCEEDED, UNAVAILABLE))
    return false
  const question = '无法确认您的登录状态，可能是系统正在维护，也可能是登录已失效。请先稍后再试，仍然不行再重新登录。重新登录会删除未提交的内容和草稿。'
  const message = `${serviceText(failure, '')}\n${question}`.trim()
  if (await confirm({ message, cancelText: '稍后再试', confirmText: '重新登录' }))
    await user.resetToken()
  return true
}

function admit(path: string): boolean | string {
  const needed = neededPermissions[path]
  return !needed || usePermitStore().perms?.some(key => needed.includes(key)) || deny()
}

/** Tells the user that they lack permission. They stay on the current page, or get the root page if there is none. */
export function deny(): boolean | string {
  toast(MsgStatus.get(PERMISSION_DENIED)!.message)
  return pages.current ? false : ROOT_PAGE
}

/**
 * Signs in a user whom WeChat has sent back to the app with a code. Returns the page to open next. If their WeChat
 * account does not belong to an account of the app yet, that is the page where they bind the two.
 */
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
