import { oauthUserClient } from '@packages/tavlo-oauth-app/clients'
import { usePermitStore } from '@packages/tavlo-oauth-app/stores/permit'
import { useUserStore } from '@packages/tavlo-oauth-app/stores/user'
import { StringValue } from '@proto/types'
import { watch } from 'vue'

const ask = async () => (await oauthUserClient.userMenus(StringValue.of('personal'))).toObject().resultsList

let prefetched: ReturnType<typeof ask> | undefined

/**
 * Requests the menu at the start of the app, at the same time as the user's data, so that the home screen shows
 * its tiles earlier.
 */
export function prefetchMenu() {
  const permit = usePermitStore()
  if (!useUserStore().isAuthenticated)
    return
  prefetched = ask()
  prefetched.catch(() => {})
  // Discard the menu if the user's roles change.
  watch(() => permit.roles, (_, former) => former && (prefetched = undefined))
}

/** The keys of the last loaded menu, and the roles for which it was loaded. */
let known = { roles: '', keys: [] as string[] }
const roles = () => String(usePermitStore().roles)

export async function findMenu() {
  const asked = roles()
  const menu = prefetched?.catch(ask) ?? ask()
  prefetched = undefined
  const entries = await menu
  known = { roles: asked, keys: entries.map(({ resourceKey }) => resourceKey) }
  return entries
}

export async function hasMenu(key: string) {
  if (known.roles !== roles())
    await findMenu()
  return known.keys.includes(key)
}
