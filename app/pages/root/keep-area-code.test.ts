/*
 * Checks the stored area code through `areaCode()`, for one user whose roles change.
 */
import { storage } from '@kit/storage'
import { areaCode } from '@packages/tavlo-oauth-app/area-code'
import { usePermitStore } from '@packages/tavlo-oauth-app/stores/permit'
import { useUserStore } from '@packages/tavlo-oauth-app/stores/user'
import { createPinia, setActivePinia } from 'pinia'
import { expect, it } from 'vitest'
import { keepAreaCode } from './keep-area-code'

it('gives each role its level, also after a switch from a higher one', () => {
  storage.clear()
  setActivePinia(createPinia())
  useUserStore().$patch({ user: { areaCode: '990121100201' } })
  // The order matters: going from 6 digits to 9 works only if each code is cut from the user's
  // full one. The last two have no level, so the stored code is removed.
  const seen = [['mardel', 'leader'], ['towns'], ['villager'], []].map((roles) => {
    usePermitStore().SET_ROLES(roles)
    keepAreaCode()
    return areaCode()
  })
  expect(seen).toEqual(['990121', '990121100', '990121100201', '990121100201'])
})
