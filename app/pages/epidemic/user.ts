import type { User } from '@packages/tavlo-oauth-app/stores/user'
import { useUserStore } from '@packages/tavlo-oauth-app/stores/user'

/** The signed-in user, or {} if they have signed out while a page is still open. */
export const me = (): Partial<User> => useUserStore().user ?? {}
