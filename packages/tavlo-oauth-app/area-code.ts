import { storage } from '@kit/storage'
import { usePermitStore } from './stores/permit'
import { useUserStore } from './stores/user'

/** How many digits the code of an official's area has: 6 for the county of a leader, 9 for the town of a town head. */
const digitsByRole: Record<string, number> = { leader: 6, towns: 9 }

/**
 * Stores the area that a leader or town head is responsible for, taken from `accountArea`. The `areaCode` of the user
 * record is only the place where they live.
 */
export function keepAreaCode() {
  const length = digitsByRole[usePermitStore().effectiveRole]
  if (length)
    storage.set('areaCode', useUserStore().accountArea.slice(0, length))
  else
    storage.remove('areaCode')
}

/**
 * The area whose data the user sees: the county for a leader, the town for a town head, the village for a village head,
 * and for others the village where they live.
 */
export function areaCode(): string {
  const user = useUserStore()
  // If a super-administrator has switched to village head, their account may have the code of the county, "990121" or
  // "990121000000". They then see the village where they live.
  const headsVillage = usePermitStore().effectiveRole === 'villagehead' && /^\d{9}(?!000)\d{3}$/.test(user.accountArea)
  return storage.get<string>('areaCode') || (headsVillage ? user.accountArea : user.areaCode)
}
