import { pages } from '@kit/pages'
import { storage } from '@kit/storage'
import { SIGN_IN_PAGE } from './routes'
import { usePermitStore } from './stores/permit'
import { useUserStore } from './stores/user'

/** So long the pages may take to close, in ms: on a stalled line the sign-in page never comes. */
const PATIENCE = 500

/** Closes every page, then leaves nothing of the user on the phone. */
export async function signOut() {
  const user = useUserStore()
  const permit = usePermitStore()
  await Promise.race([pages.relaunch(SIGN_IN_PAGE), new Promise(resolve => setTimeout(resolve, PATIENCE))])
  user.SET_TOKEN('')
  user.SET_USER(null)
  user.SET_WX_USER_INFO(null)
  permit.SET_ROLES(null)
  permit.SET_PERMS(null)
  storage.clear()
}
