/*
 * Checks how the account, the real-name record and the villager register are merged into one user
 * record, and when that record is loaded again. The service clients are replaced by mocks that
 * answer from the shared `replies`, which each test fills before it calls the code. The stores are
 * real, so the tests also cover the path from a reply to the store and to storage.
 */
import { usePagedList } from '@kit/data'
import { storage } from '@kit/storage'
import { UserInfo } from '@proto/oauth-user'
import { fromObject } from '@proto/runtime'
import { CountryFarmerDtoList, IsPersonMessageRes } from '@proto/zara'
import { createPinia, setActivePinia } from 'pinia'
import { expect, it, vi } from 'vitest'
import { areaCode } from './area-code'
import { authenticated, getUserAuth, hasRealName } from './get-user-auth'
import { usePermitStore } from './stores/permit'
import { useUserStore } from './stores/user'

/**
 * Hoisted because vitest moves the vi.mock calls above the imports, where an ordinary constant
 * would not be initialised yet.
 */
const replies = vi.hoisted(() => ({ account: {}, person: {}, villagers: [] as object[] }))

vi.mock('./clients', () => ({
  oauthUserClient: {
    userInfo: async () => fromObject(UserInfo, replies.account),
    userRoles: async () => ({ getRoleNameList: () => ['villager'] }),
    userPerms: async () => ({ getPermNameList: () => [] }),
  },
}))
vi.mock('@packages/tavlo-core-app/clients', () => ({
  zaraPromiseClient: {
    // The await lets a test pass a promise as the person, to hold back this reply. A plain object
    // passes straight through.
    isPersonMessage: async () => fromObject(IsPersonMessageRes, await replies.person),
    findCountryFarmerList: async () => fromObject(CountryFarmerDtoList, { resultsList: replies.villagers }),
  },
}))

/**
 * The three records disagree on name, phone number and area, so the merged result shows which
 * source each field came from.
 */
const account = { userId: 'u1', realName: '账户名', areaCode: '990121', mobilePhone: '13800000000' }
const person = { isNull: true, realName: '王新民', idCard: '990121195001010018', gender: '男', area: '柳湾村', areaCode: '990121100201', bankCard: '6230990000001234' }
const villager = { userId: 'u9', realName: '旧名', gender: '2', area: '990121100201', mobilePhone: '13900000000', nation: '01' }

// The card number 6230990000001234 keeps its first 6 and last 3 digits around ten asterisks. With
// an empty number both slices are empty, so only the asterisks remain.
it.each([
  ['only the account if there is no real-name record', { isNull: false }, [villager], { ...account, isNull: false }],
  ['the real-name record instead of the account\'s data', person, [], { userId: 'u1', realName: '王新民', gender: '1', areaName: '柳湾村', areaCode: '990121100201', mobilePhone: '13800000000', bankCard: '623099**********234' }],
  ['the data of the villager register, but not its name, gender, phone number and user id', person, [villager], { userId: 'u1', realName: '王新民', gender: '1', mobilePhone: '13800000000', nation: '01' }],
  ['the data of the villager with the user\'s name, if two have the same identity number', person, [{ nation: '02' }, { ...villager, realName: '王 新民' }], { nation: '01' }],
  ['the account\'s area if the real-name record has none', { ...person, areaCode: '' }, [], { areaCode: '990121' }],
  ['no gender if the real-name record has none, and a missing card number as asterisks', { ...person, gender: '', bankCard: '' }, [], { gender: '', bankCard: '**********' }],
])('shows %s', async (_, record, villagers, shown) => {
  Object.assign(replies, { account, person: record, villagers })
  setActivePinia(createPinia())
  await getUserAuth()
  expect(useUserStore().user).toMatchObject(shown)
  // The real-name record's `area` becomes `areaName`, and the register's `area`, which is a code,
  // is dropped.
  expect(useUserStore().user).not.toHaveProperty('area')
  expect(storage.get('userInfo')).toMatchObject(shown)
})

it('adds no data of the villager register if the real-name record has no identity number', async () => {
  Object.assign(replies, { account, person: { ...person, idCard: '' }, villagers: [villager] })
  setActivePinia(createPinia())
  await getUserAuth()
  expect(useUserStore().user).toMatchObject({ isNull: true })
  expect(useUserStore().user).not.toHaveProperty('nation')
})

it('asks the service again whether an unverified user is now verified, and reloads the roles if so', async () => {
  setActivePinia(createPinia())
  const seen = []
  // Both rounds share one store. The first stores "not verified"; the second finds that stored
  // answer, asks again, and must discard it before merging the new record.
  for (const isNull of [false, true]) {
    Object.assign(replies, { account, person: { ...person, isNull }, villagers: [] })
    seen.push(await hasRealName())
  }
  expect(seen).toEqual([false, true])
  expect(usePermitStore().roles).toEqual(['villager'])
})

it('shows the user as verified after an authentication whose reply was lost, even if an older request then returns "not verified"', async () => {
  setActivePinia(createPinia())
  let answer = (_: object) => {}
  Object.assign(replies, { account, person: new Promise(resolve => answer = resolve), villagers: [] })
  const older = getUserAuth()
  // Lets the older request get as far as waiting for the person. Otherwise it would read the
  // replacement set below and the race would not occur.
  await new Promise(resolve => setTimeout(resolve))
  const stored = { ...person, idCard: '99012119500101001x' }
  replies.person = stored
  await authenticated(stored, Promise.reject(Object.assign(new Error('lost'), { mayHaveArrived: true })))
  // The older request now gets its outdated answer. Since `changes` differs from the value it
  // noted at the start, mergePerson() drops the result and loads again, this time getting
  // `stored`.
  answer({ isNull: false })
  await older
  expect(useUserStore().user).toMatchObject({ isNull: true, realName: '王新民' })
})

it('does not restart a paged list at page 1 if the user record changes but the area stays the same', async () => {
  // Gives both records the area 990121, so the merge changes the user record but not the result of
  // areaCode().
  Object.assign(replies, { account, person: { ...person, areaCode: account.areaCode }, villagers: [] })
  setActivePinia(createPinia())
  usePermitStore().SET_ROLES(['villager'])
  await useUserStore().userInfo()
  const asked: [number, string][] = []
  const list = usePagedList(async (page) => {
    asked.push([page, areaCode()])
    // One result out of 3 leaves more to load, so that more() has a page to ask for.
    return { resultsList: [page], recordCount: 3 }
  })
  await list.reload()
  await getUserAuth()
  await list.more()
  // A restart caused by the merge would show up here as a second request for page 1.
  expect(asked).toEqual([[1, '990121'], [2, '990121']])
})
