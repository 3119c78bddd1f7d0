import { oauthUserClient } from '@packages/tavlo-oauth-app/clients'
import { usePermitStore } from '@packages/tavlo-oauth-app/stores/permit'
import { useUserStore } from '@packages/tavlo-oauth-app/stores/user'
import { StringValue } from '@proto/types'
import { watch } from 'vue'

const ask = async () => (await oauthUserClient.userMenus(StringValue.of('personal'))).toObject().resultsList

let ahead: ReturnType<typeof ask> | undefined

/** At the start, beside the calls that find out who the user is: the tiles then wait for no further answer. */
export function askMenuAhead() {
  const permit = usePermitStore()
  if (!useUserStore().isAuthenticated)
    return
  ahead = ask()
  ahead.catch(() => {})
  // It holds only for the roles that the app has started with.
  watch(() => permit.roles, (_, former) => former && (ahead = undefined))
}

/** The keys of the last menu, and for which roles it was. */
let known = { roles: '', keys: [] as string[] }
const roles = () => String(usePermitStore().roles)

/** The modules that the platform offers this user. */
export async function findMenu() {
  const asked = roles()
  const menu = ahead?.catch(ask) ?? ask()
  ahead = undefined
  const entries = await menu
  known = { roles: asked, keys: entries.map(({ resourceKey }) => resourceKey) }
  return entries
}

export async function hasMenu(key: string) {
  if (known.roles !== roles())
    await findMenu()
  return known.keys.includes(key)
}
