import { storage } from '@kit/storage'
import { useUserStore } from './stores/user'

/** The area that the user sees: a leader his county, a town head his town, all others their village. */
export function areaCode(): string {
  return storage.get<string>('areaCode') || useUserStore().areaCode
}
