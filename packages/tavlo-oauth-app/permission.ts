import { computed } from 'vue'
import { usePermitStore } from './stores/permit'

/** Each answers for one key, and fails with false when the list cannot be loaded. */
export const hasPermission = (key: string) => usePermitStore().hasPermission(key).catch(no)
export const lacksPermission = (key: string) => hasPermission(key).then(has => !has)
export const hasRole = (role: string) => usePermitStore().hasRole(role).catch(no)
export const lacksRole = (role: string) => hasRole(role).then(has => !has)

function no(): Promise<never> {
  // eslint-disable-next-line prefer-promise-reject-errors
  return Promise.reject(false)
}

/** Whether a control shows, by what the guard has loaded. */
export const usePermission = (key: string) => computed(() => !!usePermitStore().perms?.includes(key))
