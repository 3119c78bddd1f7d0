/* eslint-disable prefer-promise-reject-errors -- pages are given texts */
import { pages } from '@kit/pages'
import { Empty } from '@proto/types'
import { defineStore } from 'pinia'
import { oauthUserClient } from '../clients'
import { isOutage } from '../msg-status'
import { ROOT_PAGE } from '../routes'

/** What the server lets the signed-in user see. Null means not loaded yet. */
export const usePermitStore = defineStore('permit', {
  state: () => ({
    roles: null as string[] | null,
    perms: null as string[] | null,
    /** The user may have other roles by now. The root page goes by them: it opens anew once he is back on it. */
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

    /** Opens the root page anew, once it is known what the user may see. */
    async openRootPage() {
      this.$patch({ roles: null, perms: null, isOld: false })
      // Who has gone on first gets it on his return.
      this.isOld = !await pages.relaunch(ROOT_PAGE)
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
