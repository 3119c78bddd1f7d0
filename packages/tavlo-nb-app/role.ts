import { useLoaded } from '@kit/data'
import { onShow } from '@kit/pages'
import { useUserStore } from '@packages/tavlo-oauth-app/stores/user'
import { UserRolesReq } from '@proto/nbapp'
import { defineStore } from 'pinia'
import { computed } from 'vue'
import { appPromiseClient } from './clients'

/**
 * The user's last known role in the subsidy service. It is kept here so that the tab bar does not change while a new
 * page loads the role again.
 */
export const useRoleStore = defineStore('subsidyRole', {
  state: () => ({ roleName: undefined as string | undefined, isAsking: false }),
  actions: {
    async ask() {
      if (!useUserStore().isAuthenticated)
        return
      this.isAsking = true
      const reply = await appPromiseClient.getUserRoles(new UserRolesReq()).finally(() => this.isAsking = false)
      this.roleName = reply.getRoleName()
    },
  },
})

/** Loads the role each time the page is shown. `role` is empty until it is known, and for users without a role. */
export function useRole() {
  const store = useRoleStore()
  const roleAsked = useLoaded(() => store.ask(), { beside: true })
  onShow(roleAsked.reload)
  return { role: computed(() => store.roleName ?? ''), roleAsked }
}
