import type { User } from '@packages/tavlo-oauth-app/stores/user'
import { useUserStore } from '@packages/tavlo-oauth-app/stores/user'

/** The signed-in user, or {} if they have signed out while a page is still open. */
export const me = (): Partial<User> => useUserStore().user ?? {}

/** The village where the user lives. Don't use `areaCode()` for pages about the village: for officials it returns a town or the county. */
export const ownArea = () => useUserStore().areaCode
