import { useLoaded } from '@kit/data'
import { onShow } from '@kit/pages'
import { useUserStore } from '@packages/tavlo-oauth-app/stores/user'
import { UserRolesReq } from '@proto/nbapp'
import { defineStore } from 'pinia'
import { computed } from 'vue'
import { appPromiseClient } from './clients'

/** The user's role in the subsidies as it was last told, so that the tab bar stays as it is from page to page. */
export const useRoleStore = defineStore('subsidyRole', {
  state: () => ({ roleName: undefined as string | undefined, isAsking: false }),
  actions: {
    async ask() {
      if (!useUserStore().isAuthenticated)
        return
      this.isAsking = true
      this.roleName = (await appPromiseClient.getUserRoles(new UserRolesReq()).finally(() => this.isAsking = false)).getRoleName()
    },
  },
})

/** Asks for the role each time the page is shown. It is empty until known, and for who has none. */
export function useRole() {
  const store = useRoleStore()
  const roleAsked = useLoaded(() => store.ask(), { beside: true })
  onShow(roleAsked.reload)
  return { role: computed(() => store.roleName ?? ''), roleAsked }
}
