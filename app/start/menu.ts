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

/** The keys of the last menu, and for whom it was. */
let known = { whose: '', keys: [] as string[] }
const whose = () => `${useUserStore().session} ${usePermitStore().roles}`

/** The modules that the platform offers this user. */
export async function findMenu() {
  const asked = whose()
  const menu = ahead?.catch(ask) ?? ask()
  ahead = undefined
  const entries = await menu
  known = { whose: asked, keys: entries.map(({ resourceKey }) => resourceKey) }
  return entries
}

export async function hasMenu(key: string) {
  if (known.whose !== whose())
    await findMenu()
  return known.keys.includes(key)
}
