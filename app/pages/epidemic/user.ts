import type { User } from '@packages/tavlo-oauth-app/stores/user'
import { useUserStore } from '@packages/tavlo-oauth-app/stores/user'

/** The signed-in user, or {} if they have signed out while a page is still open. */
export const me = (): Partial<User> => useUserStore().user ?? {}

/** The area code of the village where the user lives. For a town head or a county leader, `areaCode()` would return the town or the county instead. */
export const ownArea = () => useUserStore().areaCode
