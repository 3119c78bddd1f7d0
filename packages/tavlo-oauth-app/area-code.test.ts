import { storage } from '@kit/storage'
import { createPinia, setActivePinia } from 'pinia'
import { expect, it } from 'vitest'
import { areaCode, keepAreaCode } from './area-code'
import { usePermitStore } from './stores/permit'
import { useUserStore } from './stores/user'

it('returns the county of a leader, the town of a town head, and for others the place where they live', () => {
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
