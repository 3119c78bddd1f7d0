import type { User } from '@packages/tavlo-oauth-app/stores/user'
import { useUserStore } from '@packages/tavlo-oauth-app/stores/user'

/** The signed-in user. A page that is still open when the sign-in ends finds nothing in it. */
export const me = (): Partial<User> => useUserStore().user ?? {}

/** The village's pages ask for this area, never for the one that the overviews keep in storage. */
export const ownArea = () => useUserStore().areaCode
