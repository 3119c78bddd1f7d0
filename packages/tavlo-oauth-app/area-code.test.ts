import { storage } from '@kit/storage'
import { createPinia, setActivePinia } from 'pinia'
import { expect, it } from 'vitest'
import { areaCode, keepAreaCode } from './area-code'
import { usePermitStore } from './stores/permit'
import { useUserStore } from './stores/user'

it('gives an official his level of what he answers for, also after a switch from a higher one, and all others where they live', () => {
  storage.clear()
  setActivePinia(createPinia())
  useUserStore().$patch({ accountArea: '990121100201', user: { areaCode: '990121101203' } })
  const seen = [['mardel', 'leader'], ['towns'], ['villager'], []].map((roles) => {
    usePermitStore().SET_ROLES(roles)
    keepAreaCode()
    return areaCode()
  })
  expect(seen).toEqual(['990121', '990121100', '990121101203', '990121101203'])
})
