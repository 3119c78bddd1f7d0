import type { User } from '@packages/tavlo-oauth-app/stores/user'
import { useUserStore } from '@packages/tavlo-oauth-app/stores/user'

/** The signed-in user. Empty after signing out, when a page may still be open. */
export const me = (): Partial<User> => useUserStore().user ?? {}

/** The user's own area. Use this for the village's pages, not the area in storage, which the county's pages change. */
export const ownArea = () => useUserStore().areaCode
