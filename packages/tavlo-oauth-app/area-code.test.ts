/*
 * Checks which area code a user's data is looked up under, by role, account area and home. Each
 * case fills fresh stores, lets keepAreaCode() store or remove the code of a leader or town head,
 * and then reads areaCode().
 */
import { createPinia, setActivePinia } from 'pinia'
import { expect, it } from 'vitest'
import { areaCode, keepAreaCode } from './area-code'
import { usePermitStore } from './stores/permit'
import { useUserStore } from './stores/user'

const account = '990121100201'
const home = '990121101203'

it.each([
  ['the county of a leader', ['mardel', 'leader'], account, '990121'],
  ['the town of a town head', ['towns'], account, '990121100'],
  ['the village of a village head', ['villagehead'], account, account],
  ['the village where a super-administrator lives, if they have switched to village head and their account has no village', ['mardel', 'villagehead'], '990121', home],
  ['the same if their account has the county\'s code with 12 digits', ['mardel', 'villagehead'], '990121000000', home],
  ['the village where a villager lives', ['villager'], account, home],
  ['the village where a user without a role lives', [], account, home],
])('returns %s', (_, roles, accountArea, area) => {
  setActivePinia(createPinia())
  useUserStore().$patch({ accountArea, user: { areaCode: home } })
  usePermitStore().SET_ROLES(roles)
  // Needs the roles set above. For other roles it removes the code that an earlier case stored,
  // which areaCode() would otherwise prefer.
  keepAreaCode()
  expect(areaCode()).toBe(area)
})
