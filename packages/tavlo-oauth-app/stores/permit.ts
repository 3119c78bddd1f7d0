/* eslint-disable prefer-promise-reject-errors -- this store rejects with plain strings, such as 'hasRole' */
import { Empty } from '@proto/types'
import { defineStore } from 'pinia'
import { oauthUserClient } from '../clients'

/** The roles and permissions of the signed-in user. Null means not loaded yet. */
export const usePermitStore = defineStore('permit', {
  state: () => ({
    roles: null as string[] | null,
    perms: null as string[] | null,
    /**
     * Whether the roles and permissions may be stale, for example because the last reload has failed. If so, they are
     * reloaded when the next page opens.
     */
    isOld: false,
  }),

  getters: {
    isLoadPermit: state => !!state.roles?.length,
    /** The role that decides what pages show: for the super-administrator ("mardel") the one they have switched to. */
    effectiveRole: state => (state.roles?.[0] === 'mardel' ? state.roles[1] : state.roles?.[0]) ?? '',
  },

  actions: {
    SET_ROLES(list: string[] | null) {
      this.roles = list
    },
    SET_PERMS(list: string[] | null) {
      this.perms = list
    },

    /** Reloads the roles and permissions after they may have changed. */
    async renew() {
      this.isOld = false
      try {
        const [roles, perms] = await Promise.all([
          oauthUserClient.userRoles(new Empty()),
          oauthUserClient.userPerms(new Empty()),
        ])
        this.$patch({ roles: roles.getRoleNameList(), perms: perms.getPermNameList() })
      }
      catch (failure) {
        this.isOld = true
        throw failure
      }
    },

    /** Returns the stored list at once, if there is one, and reloads it in the background. */
    async userRoles(): Promise<string[]> {
      const request = oauthUserClient.userRoles(new Empty()).then((reply) => {
        this.SET_ROLES(reply.getRoleNameList())
        return this.roles!
      })
      return storedOrLoaded(this.roles, request)
    },
    async userPerms(): Promise<string[]> {
      const request = oauthUserClient.userPerms(new Empty()).then((reply) => {
        this.SET_PERMS(reply.getPermNameList())
        return this.perms!
      })
      return storedOrLoaded(this.perms, request)
    },

    async hasRole(role: string): Promise<boolean> {
      return (await this.userRoles().catch(() => Promise.reject('hasRole'))).includes(role)
    },
    async hasPermission(key: string): Promise<boolean> {
      return (await this.userPerms().catch(() => Promise.reject('hasPermission'))).includes(key)
    },
  },
})

function storedOrLoaded(stored: string[] | null, request: Promise<string[]>): Promise<string[]> {
  if (!stored)
    return request
  request.catch(() => {})
  return Promise.resolve(stored)
}
