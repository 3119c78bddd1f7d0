/* eslint-disable prefer-promise-reject-errors -- pages are given texts */
import { Empty } from '@proto/types'
import { defineStore } from 'pinia'
import { oauthUserClient } from '../clients'
import { isOutage } from '../msg-status'

/** What the server lets the signed-in user see. Null means not loaded yet. */
export const usePermitStore = defineStore('permit', {
  state: () => ({
    roles: null as string[] | null,
    perms: null as string[] | null,
    /** The user may have other roles by now: they are asked for at the next page change. Those that he had serve until then. */
    isOld: false,
  }),

  getters: {
    isLoadPermit: state => !!state.roles?.length,
    /** The role that pages go by: the super-administrator acts in the role he switched to. */
    effectiveRole: state => (state.roles?.[0] === 'mardel' ? state.roles[1] : state.roles?.[0]) ?? '',
  },

  actions: {
    SET_ROLES(list: string[] | null) {
      this.roles = list
    },
    SET_PERMS(list: string[] | null) {
      this.perms = list
    },

    /** For who may have other roles by now. The root page goes by them. */
    async renew() {
      this.isOld = false
      try {
        const [roles, perms] = await Promise.all([oauthUserClient.userRoles(new Empty()), oauthUserClient.userPerms(new Empty())])
        this.$patch({ roles: roles.getRoleNameList(), perms: perms.getPermNameList() })
      }
      catch (failure) {
        this.isOld = true
        throw failure
      }
    },

    /** Answers the held list at once when there is one, and has the server's list replace it either way. */
    async userRoles(): Promise<string[]> {
      const asked = oauthUserClient.userRoles(new Empty()).then((reply) => {
        this.SET_ROLES(reply.getRoleNameList())
        return this.roles!
      })
      return answer(this.roles, asked, 'userRoles')
    },
    async userPerms(): Promise<string[]> {
      const asked = oauthUserClient.userPerms(new Empty()).then((reply) => {
        this.SET_PERMS(reply.getPermNameList())
        return this.perms!
      })
      return answer(this.perms, asked, 'userPerms')
    },

    async hasRole(role: string): Promise<boolean> {
      return (await this.userRoles().catch(() => Promise.reject('hasRole'))).includes(role)
    },
    async hasPermission(key: string): Promise<boolean> {
      return (await this.userPerms().catch(() => Promise.reject('hasPermission'))).includes(key)
    },
  },
})

function answer(held: string[] | null, asked: Promise<string[]>, failure: string): Promise<string[]> {
  const result = asked.catch(e => Promise.reject(isOutage(e) ? e : failure))
  if (!held)
    return result
  result.catch(() => {})
  return Promise.resolve(held)
}
