import { pages } from '@kit/pages'
import { storage } from '@kit/storage'
import { OAuthAccessToken } from '@proto/oauth'
import { createPinia, setActivePinia } from 'pinia'
import { beforeEach, describe, expect, it, vi } from 'vitest'
import { oauthClient } from './clients'
import { guard, neededPermissions } from './guard'
import { tokenOpts } from './interceptors'
import { ROOT_PAGE, SIGN_IN_PAGE } from './routes'
import { usePermitStore } from './stores/permit'
import { useUserStore } from './stores/user'

vi.mock('@kit/pages', () => ({ pages: { current: undefined, replace: vi.fn() } }))
vi.mock('./clients', () => ({
  oauthClient: { refreshToken: vi.fn(), authorizePwd: vi.fn() },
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
    await expect(useUserStore().accessToken()).rejects.toBe('请先登录!')
    expect(['Tavlo-Token', 'userInfo', 'draft'].map(storage.get)).toEqual(['""', '', ''])
    expect(pages.replace).toHaveBeenCalledWith(SIGN_IN_PAGE)
  })

  it('stays when there was no connection to renew it', async () => {
    await signIn('held', 0)
    refresh.mockRejectedValueOnce({ code: 14, message: '不可获得' }).mockResolvedValueOnce(token('renewed'))
    await expect(useUserStore().accessToken()).rejects.toMatchObject({ code: 14 })
    expect(pages.replace).not.toHaveBeenCalled()
    expect(await useUserStore().accessToken()).toBe('renewed')
  })
})

describe('what comes late from a former sign-in', () => {
  it.each([
    ['a failed renewal', () => Promise.reject(new Error('late'))],
    ['a renewed token', () => Promise.resolve(token('late'))],
  ])('leaves the new one alone: %s', async (_, end) => {
    await signIn('former', 0)
    let arrive = () => {}
    refresh.mockReturnValue(new Promise<void>(resolve => arrive = resolve).then(end))
    const waiting = useUserStore().accessToken()
    await signIn('new')
    arrive()
    await expect(waiting).rejects.toBe('请先登录!')
    expect(useUserStore().heldToken).toBe('new')
    expect(storage.get('Tavlo-Token')).toContain('"new"')
    expect(pages.replace).not.toHaveBeenCalled()
  })

  it('reaches nobody: a reply', async () => {
    await signIn('former')
    const request = { getMetadata: () => ({}) } as any
    const reply = tokenOpts.unaryInterceptors![0]!.intercept(request, async () => {
      await signIn('new')
      return {} as any
    })
    await expect(reply).rejects.toBe('请先登录!')
  })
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
