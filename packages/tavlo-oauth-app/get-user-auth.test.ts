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
    isPersonMessage: async () => fromObject(IsPersonMessageRes, await replies.person),
    findCountryFarmerList: async () => fromObject(CountryFarmerDtoList, { resultsList: replies.villagers }),
  },
}))

const account = { userId: 'u1', realName: '账户名', areaCode: '990121', mobilePhone: '13800000000' }
const person = { isNull: true, realName: '王新民', gender: '男', area: '柳湾村', areaCode: '990121100201', bankCard: '6230990000001234' }
const villager = { userId: 'u9', realName: '旧名', gender: '2', area: '990121100201', mobilePhone: '13900000000', nation: '01' }

it.each([
  ['without a real-name record the account alone', { isNull: false }, [villager], { ...account, isNull: false }],
  ['the real-name record over the account', person, [], { userId: 'u1', realName: '王新民', gender: '1', areaName: '柳湾村', areaCode: '990121100201', mobilePhone: '13800000000', bankCard: '623099**********234' }],
  ['the register over both, but for name, gender, phone number and account', person, [villager], { userId: 'u1', realName: '王新民', gender: '1', mobilePhone: '13800000000', nation: '01' }],
  ['any other gender as female, and no card as asterisks', { ...person, gender: '', bankCard: '' }, [], { gender: '2', bankCard: '**********' }],
])('shows %s', async (_, record, villagers, shown) => {
  Object.assign(replies, { account, person: record, villagers })
  setActivePinia(createPinia())
  await getUserAuth()
  expect(useUserStore().user).toMatchObject(shown)
  expect(useUserStore().user).not.toHaveProperty('area')
  expect(storage.get('userInfo')).toMatchObject(shown)
})

it('asks anew whether a user is authenticated who was not, and then for his roles', async () => {
  setActivePinia(createPinia())
  const seen = []
  for (const isNull of [false, true]) {
    Object.assign(replies, { account, person: { ...person, isNull }, villagers: [] })
    seen.push(await hasRealName())
  }
  expect(seen).toEqual([false, true])
  expect(usePermitStore().roles).toEqual(['villager'])
})

it('knows who has been authenticated by the service\'s word, however it writes his number, and stores no older "no"', async () => {
  setActivePinia(createPinia())
  let answer = (_: object) => {}
  Object.assign(replies, { account, person: new Promise(resolve => answer = resolve), villagers: [] })
  const older = getUserAuth()
  await new Promise(resolve => setTimeout(resolve))
  const stored = { ...person, idCard: '99012119500101001x' }
  replies.person = stored
  await authenticated(stored, Promise.reject(Object.assign(new Error('lost'), { mayHaveArrived: true })))
  answer({ isNull: false })
  await older
  expect(useUserStore().user).toMatchObject({ isNull: true, realName: '王新民' })
})

it('lets a list of the user\'s area go on when the rest of his record has arrived', async () => {
  Object.assign(replies, { account, person: { ...person, areaCode: account.areaCode }, villagers: [] })
  setActivePinia(createPinia())
  await useUserStore().userInfo()
  const asked: [number, string][] = []
  const list = usePagedList(async (page) => {
    asked.push([page, areaCode()])
    return { resultsList: [page], recordCount: 3 }
  })
  await list.reload()
  await getUserAuth()
  await list.more()
  expect(asked).toEqual([[1, '990121'], [2, '990121']])
})
