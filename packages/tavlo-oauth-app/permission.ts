import { computed } from 'vue'
import { usePermitStore } from './stores/permit'

/**
 * `hasPermission`, `lacksPermission`, `hasRole` and `lacksRole` reject with `false` if the user's permissions or roles
 * cannot be loaded.
 */
export const hasPermission = (key: string) => usePermitStore().hasPermission(key).catch(rejectWithFalse)
export const lacksPermission = (key: string) => hasPermission(key).then(has => !has)
export const hasRole = (role: string) => usePermitStore().hasRole(role).catch(rejectWithFalse)
export const lacksRole = (role: string) => hasRole(role).then(has => !has)

function rejectWithFalse(): Promise<never> {
  // eslint-disable-next-line prefer-promise-reject-errors
  return Promise.reject(false)
}

/**
 * Whether to show a control that needs this permission. Sends no request: the app loads the permissions before
 * it opens a page.
 */
export const usePermission = (key: string) => computed(() => !!usePermitStore().perms?.includes(key))
