import { storage } from '@kit/storage'
import { usePermitStore } from '@packages/tavlo-oauth-app/stores/permit'
import { useUserStore } from '@packages/tavlo-oauth-app/stores/user'

/** How much of an area code a role sees: a leader the county, a town head the town. */
const levels: Record<string, number> = { leader: 6, towns: 9 }

/** Keeps the area code at the level of the user's role, for the overviews that start from it. */
export function keepAreaCode() {
  const { user } = useUserStore()
  const length = levels[usePermitStore().effectiveRole]
  // The user's own record stays whole: after a switch of roles the next level is cut from it.
  if (user && length)
    storage.set('areaCode', user.areaCode.slice(0, length))
  else
    storage.remove('areaCode')
}
