import type { TokenRecord } from './stores/token'
import { startAnew } from '@kit/start-anew'
import { storage } from '@kit/storage'
import { OAuthAccessToken, WeiXinLoginRespose } from '@proto/oauth'
import { createPinia, setActivePinia } from 'pinia'
import { beforeEach, describe, expect, it, vi } from 'vitest'
import { oauthClient } from './clients'
import { guard, neededPermissions } from './guard'
import { tokenOpts } from './interceptors'
import { ROOT_PAGE, SIGN_IN_PAGE } from './routes'
import { usePermitStore } from './stores/permit'
import { getToken, setToken } from './stores/token'
import { useUserStore } from './stores/user'

vi.mock('@kit/pages', () => ({ pages: { current: undefined, replace: vi.fn() } }))
// In the app it never ends.
const left = new Error('the app starts anew')
vi.mock('@kit/start-anew', () => ({ startAnew: vi.fn(() => Promise.reject(left)) }))
vi.mock('@kit/device/phone-services', () => ({ wechat: { services: async () => ['weixin'], authorize: async () => 'code' } }))
vi.mock('./clients', () => ({
  oauthClient: { refreshToken: vi.fn(), authorizePwd: vi.fn(), weiXinLogin: vi.fn() },
  oauthUserClient: {},
}))
const refresh = vi.mocked(oauthClient.refreshToken)

const token = (text: string, expiresIn = 7200) => new OAuthAccessToken().setAccessToken(text).setRefreshToken(`${text} again`).setExpiresIn(expiresIn)

async function signIn(text: string, expiresIn?: number) {
  vi.mocked(oauthClient.authorizePwd).mockResolvedValueOnce(token(text, expiresIn))
  await useUserStore().login2({ username: '', password: '' })
}

beforeEach(() => {
  storage.clear()
  setActivePinia(createPinia())
  vi.clearAllMocks()
  vi.spyOn(console, 'error').mockReturnValue()
})

describe('the token', () => {
  it.each([
    ['is sent while more than five minutes of it remain', 301, 'held'],
    ['is renewed before that', 300, 'renewed'],
    ['is renewed for every call when it has no life at all', 0, 'renewed'],
  ])('%s', async (_, expiresIn, sent) => {
    vi.useFakeTimers()
    await signIn('held', expiresIn)
    refresh.mockResolvedValue(token('renewed'))
    expect(await useUserStore().accessToken()).toBe(sent)
    vi.useRealTimers()
  })

  it('is renewed once for all calls that wait', async () => {
    await signIn('held', 0)
    refresh.mockResolvedValue(token('renewed'))
    const user = useUserStore()
    expect(await Promise.all([user.accessToken(), user.accessToken(), user.accessToken()])).toEqual(['renewed', 'renewed', 'renewed'])
    expect(refresh).toHaveBeenCalledOnce()
  })

  it('goes with everything else on the phone when it cannot be renewed', async () => {
    await signIn('held', 0)
    storage.set('draft', 'text')
    refresh.mockRejectedValue({ code: 16 })
    await expect(useUserStore().accessToken()).rejects.toBe(left)
    expect(['Tavlo-Token', 'draft'].map(storage.get)).toEqual(['', ''])
  })

  it('stays when there was no connection to renew it', async () => {
    await signIn('held', 0)
    refresh.mockRejectedValueOnce({ code: 14, message: '不可获得' }).mockResolvedValueOnce(token('renewed'))
    await expect(useUserStore().accessToken()).rejects.toMatchObject({ code: 14 })
    expect(startAnew).not.toHaveBeenCalled()
    expect(await useUserStore().accessToken()).toBe('renewed')
  })
})

describe('a tab that has slept while another one changed the sign-in', () => {
  const call = (invoke: () => Promise<any>) => tokenOpts.unaryInterceptors![0]!.intercept({ getMetadata: () => ({}) } as any, invoke)
  const anotherTab = { signsOut: () => storage.clear(), signsIn: () => setToken({ ...token('next').toObject(), authTime: 1, since: 1 }) }

  it.each(Object.entries(anotherTab))('sends nothing, hands on no reply and leaves the storage alone: %s', async (_, change) => {
    const invoke = vi.fn(async (): Promise<any> => change())
    await signIn('former')
    await expect(call(invoke)).rejects.toBe(left)
    const kept = storage.get('Tavlo-Token')
    await expect(call(invoke)).rejects.toBe(left)
    await expect(useUserStore().resetToken()).rejects.toBe(left)
    expect(invoke).toHaveBeenCalledOnce()
    expect(storage.get('Tavlo-Token')).toBe(kept)
  })

  it.each(Object.entries(anotherTab))('does not keep the token that it had asked for: %s', async (_, change) => {
    await signIn('former', 0)
    refresh.mockImplementationOnce(async () => {
      change()
      return token('late')
    })
    await expect(useUserStore().accessToken()).rejects.toBe(left)
    expect(storage.get('Tavlo-Token')).not.toContain('late')
  })

  it('goes on with the token that the other has renewed', async () => {
    await signIn('held', 0)
    refresh.mockImplementationOnce(async () => {
      setToken({ ...getToken() as TokenRecord, accessToken: 'renewed', refreshToken: 'renewed again' })
      throw Object.assign(new Error('used up'), { code: 16 })
    })
    expect(await useUserStore().accessToken()).toBe('renewed')
    expect(startAnew).not.toHaveBeenCalled()
  })
})

it('starts anew for who signs in over another, without what that one has left', async () => {
  await signIn('former')
  storage.set('draft', 'text')
  vi.mocked(startAnew).mockReturnValueOnce(new Promise(() => {}))
  await signIn('next')
  expect(startAnew).toHaveBeenCalled()
  expect([storage.get('draft'), storage.get('Tavlo-Token')]).toEqual(['', expect.stringContaining('"next"')])
})

it('leaves alone who has come in another way before WeChat answers', async () => {
  let answer = (_: WeiXinLoginRespose) => {}
  vi.mocked(oauthClient.weiXinLogin).mockReturnValueOnce(new Promise(resolve => answer = resolve))
  const late = useUserStore().wxAppLogin()
  await vi.waitFor(() => expect(oauthClient.weiXinLogin).toHaveBeenCalled())
  await signIn('held')
  answer(new WeiXinLoginRespose().setToken(token('late')))
  await expect(late).rejects.toMatchObject({ code: 500 })
  expect(storage.get('Tavlo-Token')).toContain('"held"')
})

describe('the guard', () => {
  const writeNotice = '/pages/government/villageManage/noticeGid/noticeRelease/noticeRelease'
  neededPermissions[writeNotice] = ['qelt:message:add']

  it.each([
    ['sends who is not signed in to the sign-in page', '/pages/index', undefined, SIGN_IN_PAGE],
    ['lets him open the documents', '/views/policy', undefined, true],
    ['lets him open feature packages', '/packages/tavlo-nb-app/views/index', undefined, true],
    ['lets a cadre write notices', writeNotice, ['qelt:message:add'], true],
    ['sends a villager who starts there to the root page', writeNotice, ['qelt:message:menu'], ROOT_PAGE],
  ])('%s', async (_, path, perms, answer) => {
    if (perms) {
      await signIn('held')
      useUserStore().$patch({ user: { userId: '1' } })
      usePermitStore().$patch({ roles: [], perms })
    }
    expect(await guard({ route: path, path, query: {} })).toBe(answer)
  })
})
