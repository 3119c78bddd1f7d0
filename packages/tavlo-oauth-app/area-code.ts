import { storage } from '@kit/storage'
import { usePermitStore } from './stores/permit'
import { useUserStore } from './stores/user'

/** The area that the user sees: a leader his county, a town head his town, all others their village. */
export function areaCode(): string {
  const { user } = useUserStore()
  return storage.get<string>('areaCode') || (user && user.areaCode) || ''
}

/** Whether the user may see a village's people: a town head sees the figures of all villages, but only his own town's people. */
export function maySeePeopleOf(village = '') {
  return usePermitStore().effectiveRole !== 'towns' || village.startsWith(areaCode())
}
