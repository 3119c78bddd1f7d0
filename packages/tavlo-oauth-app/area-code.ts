import { storage } from '@kit/storage'
import { usePermitStore } from './stores/permit'
import { useUserStore } from './stores/user'

/** How much of an area code an official answers for: a leader the county, a town head the town. */
const levels: Record<string, number> = { leader: 6, towns: 9 }

/** Keeps what an official answers for in storage. It is his account that names it: his user record says where he lives. */
export function keepAreaCode() {
  const length = levels[usePermitStore().effectiveRole]
  if (length)
    storage.set('areaCode', useUserStore().accountArea.slice(0, length))
  else
    storage.remove('areaCode')
}

/** The area that the user sees: a leader his county, a town head his town, all others their village. */
export function areaCode(): string {
  return storage.get<string>('areaCode') || useUserStore().areaCode
}
