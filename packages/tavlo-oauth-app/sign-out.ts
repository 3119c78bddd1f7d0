import { pages } from '@kit/pages'
import { storage } from '@kit/storage'
import { SIGN_IN_PAGE } from './routes'
import { usePermitStore } from './stores/permit'
import { useUserStore } from './stores/user'

/** Closes every page, then leaves nothing of the user on the phone. */
export async function signOut() {
  const user = useUserStore()
  const permit = usePermitStore()
  await pages.relaunch(SIGN_IN_PAGE)
  user.SET_TOKEN('')
  user.SET_USER(null)
  user.SET_WX_USER_INFO(null)
  permit.SET_ROLES(null)
  permit.SET_PERMS(null)
  storage.clear()
}
