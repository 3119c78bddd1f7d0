/*
 * Tests the user store, the call interceptor and the navigation guard with real stores and
 * storage, while the service, the pages and the restart are mocked. Most tests start with
 * `signIn`, which goes through `login2` and so leaves the token both in the store and in the
 * storage. The tests about another tab then change the storage alone, and the store has to notice
 * that the two differ. A restart shows up as a rejection with `restarted`, so code after it does
 * not run, just as in the app.
 */
import type { TokenRecord } from './stores/token'
import { startAnew } from '@kit/start-anew'
import { storage } from '@kit/storage'
import { OAuthAccessToken, WeiXinLoginRespose } from '@proto/oauth'
import { createPinia, setActivePinia } from 'pinia'
import { beforeEach, describe, expect, it, vi } from 'vitest'
import { oauthClient } from './clients'
import { guard, neededPermissions } from './guard'
import { tokenOpts } from './interceptors'
import { MsgStatus } from './msg-status'
import { ROOT_PAGE, SIGN_IN_PAGE } from './routes'
import { usePermitStore } from './stores/permit'
import { getToken, setToken } from './stores/token'
import { SIGN_OUT_REASON, useUserStore } from './stores/user'

// Without a current page `jumpLogin` does not count the route as open to all, so it calls
// `replace`.
vi.mock('@kit/pages', () => ({ pages: { current: undefined, replace: vi.fn() } }))
// In the app `startAnew` never settles, because the page reloads. Here it rejects, so that the tests notice the restart.
const restarted = new Error('the app starts anew')
// Vitest moves `vi.mock` above the imports, so `restarted` has no value yet when this factory
// runs. It may only be read inside the inner function, which runs later.
vi.mock('@kit/start-anew', () => ({ startAnew: vi.fn(() => Promise.reject(restarted)) }))
vi.mock('@kit/device/phone-services', () => ({ wechat: { services: async () => ['weixin'], authorize: async () => 'code' } }))
vi.mock('./clients', () => ({
  oauthClient: { refreshToken: vi.fn(), authorizePwd: vi.fn(), weiXinLogin: vi.fn() },
  oauthUserClient: {},
}))
const refresh = vi.mocked(oauthClient.refreshToken)

/**
 * The refresh token follows from the text: "held" comes with "held again". The default of 7200
 * seconds is far above the five-minute limit, so such a token is not renewed because of its age.
 */
const token = (text: string, expiresIn = 7200) => new OAuthAccessToken().setAccessToken(text).setRefreshToken(`${text} again`).setExpiresIn(expiresIn)

/**
 * Call it once per test: a second sign-in on the same store takes the branch of `enter` that
 * restarts the app.
 */
async function signIn(text: string, expiresIn?: number) {
  vi.mocked(oauthClient.authorizePwd).mockResolvedValueOnce(token(text, expiresIn))
  await useUserStore().login2({ username: '', password: '' })
}

// The storage must be empty before a test first uses the user store, whose initial state reads the
// token from it. A new Pinia does not reset `renewal` and `lastAttempt`, which are module
// variables: the one is cleared when the renewal settles, the other by a successful sign-in.
beforeEach(() => {
  storage.clear()
  setActivePinia(createPinia())
  // Forgets the recorded calls but keeps the implementations, so `startAnew` still rejects in the
  // next test.
  vi.clearAllMocks()
  vi.spyOn(console, 'error').mockReturnValue()
})

describe('the token', () => {
  it.each([
    ['is sent if it is valid for more than five minutes', 301, 'held'],
    ['is renewed first if it is valid for five minutes or less', 300, 'renewed'],
    ['is renewed first if it expires at once', 0, 'renewed'],
  ])('%s', async (_, expiresIn, sent) => {
    // Stops the clock, so that no time passes between the sign-in and the check. With 301 seconds
    // the limit is one second ahead and the token is sent; with 300 it is exactly now, which
    // already counts as too late.
    vi.useFakeTimers()
    await signIn('held', expiresIn)
    refresh.mockResolvedValue(token('renewed'))
    expect(await useUserStore().accessToken()).toBe(sent)
    vi.useRealTimers()
  })

  it('keeps its refresh token if the reply to a renewal has none', async () => {
    await signIn('held', 0)
    refresh.mockResolvedValue(token('renewed').setRefreshToken(''))
    await useUserStore().accessToken()
    expect(getToken()).toMatchObject({ accessToken: 'renewed', refreshToken: 'held again' })
  })

  it('is renewed only once for several calls at the same time', async () => {
    await signIn('held', 0)
    refresh.mockResolvedValue(token('renewed'))
    const user = useUserStore()
    // The first call sets `renewal`; the others find it and wait for the same promise.
    expect(await Promise.all([user.accessToken(), user.accessToken(), user.accessToken()])).toEqual(['renewed', 'renewed', 'renewed'])
    expect(refresh).toHaveBeenCalledOnce()
  })

  // The five codes are the ones that `refreshToken` takes as a clear refusal. An empty reply
  // becomes status 16 there.
  it.each([
    ['with status 16 and a text for the user', { code: 16, message: '账号已停用' }, '账号已停用'],
    ...[3, 5, 7, 9, 16].map(code => [`with status ${code}`, MsgStatus.get(code), '登录已失效，请重新登录'] as const),
    ['by a reply without a token', undefined, '登录已失效，请重新登录'],
  ] as const)('is deleted with all other stored data if the renewal is refused %s', async (_, refusal, reason) => {
    vi.useFakeTimers()
    await signIn('held', 0)
    storage.set('draft', 'text')
    if (refusal)
      refresh.mockRejectedValueOnce(refusal)
    else
      refresh.mockResolvedValueOnce(new OAuthAccessToken())
    // The expectation is attached before the clock moves. Otherwise the promise would reject with
    // no handler and Vitest would report an unhandled error.
    const signedOut = expect(useUserStore().accessToken()).rejects.toBe(restarted)
    // After a refusal `refreshToken` waits two seconds for a token from another tab. None comes
    // here, so it ends the sign-in.
    await vi.advanceTimersByTimeAsync(2000)
    await signedOut
    vi.useRealTimers()
    expect(['Tavlo-Token', 'draft', SIGN_OUT_REASON].map(storage.get)).toEqual(['', '', reason])
  })

  // None of these codes is a clear refusal, so the failure is passed on at once, without the
  // two-second wait.
  it.each([
    ['for lack of a connection', { code: 14, message: '不可获得' }],
    ['because of an exception in the service', { code: 2, message: 'Exception was thrown by handler.' }],
    ['because of an exception with a text for the user', { code: 13, message: '系统繁忙，请稍后重试' }],
    ['because of too many requests', { code: 8, message: '' }],
  ])('is kept if the renewal fails %s', async (_, failure) => {
    await signIn('held', 0)
    refresh.mockRejectedValueOnce(failure).mockResolvedValueOnce(token('renewed'))
    await expect(useUserStore().accessToken()).rejects.toBe(failure)
    expect(startAnew).not.toHaveBeenCalled()
    // Works only because a failed renewal is cleared too; otherwise this call would get the old
    // rejection again.
    expect(await useUserStore().accessToken()).toBe('renewed')
  })
})

/** Makes a call with the user's token. `invoke` takes the place of the service. */
function call(invoke: (request: any) => Promise<any>) {
  // Both attempts share this object, so `invoke` can read the header that the interceptor has set.
  const metadata = {}
  return tokenOpts.unaryInterceptors![0]!.intercept({ getMetadata: () => metadata } as any, invoke)
}

describe('a call', () => {
  const done = { getMetadata: () => ({}) }

  it.each([
    ['is sent again with a new token if the service refuses the token', 1, done],
    ['fails if the service refuses the new token too', 2, undefined],
  ])('%s', async (_, refusals, reply) => {
    await signIn('held')
    refresh.mockResolvedValue(token('renewed'))
    const sent: string[] = []
    const answered = call(async (request) => {
      // Notes the header at the moment of sending, because a second attempt overwrites it in the
      // same object.
      sent.push(request.getMetadata().Authorization)
      if (sent.length <= refusals)
        throw Object.assign(new Error('unauthenticated'), { code: 16 })
      return done
    })
    await (reply ? expect(answered).resolves.toBe(reply) : expect(answered).rejects.toMatchObject({ code: 16, message: '未认证' }))
    expect(sent).toEqual(['Bearer held', 'Bearer renewed'])
  })

  it.each([
    [14, 'upstream connect error', '暂时无法连接服务，请稍后重试'],
    [7, 'Access is denied', '没有访问权限'],
    [9, '', ''],
    [13, 'Application error processing RPC', ''],
    [5, '没有这个人', '没有这个人'],
  ])('that fails with code %i and the text "%s" has the message "%s" for the user', async (code, text, message) => {
    await signIn('held')
    await expect(call(() => Promise.reject(Object.assign(new Error(text), { code })))).rejects.toMatchObject({ code, message })
  })
})

describe('a browser tab, while the app is also open in another tab', () => {
  // Both change only the storage. `since: 1` differs from the time of this tab's sign-in, which
  // marks the token as belonging to another one.
  const anotherTab = { signsOut: () => storage.clear(), signsIn: () => setToken({ ...token('next').toObject(), authTime: 1, since: 1 }) }

  it.each(Object.entries(anotherTab))('if the other tab %s, restarts instead of using a reply, sending a call or changing the storage', async (_, change) => {
    // The change happens while the first call is under way, so that call is stopped at its reply
    // and the second before it is sent.
    const invoke = vi.fn(async (): Promise<any> => change())
    await signIn('former')
    await expect(call(invoke)).rejects.toBe(restarted)
    const kept = storage.get('Tavlo-Token')
    await expect(call(invoke)).rejects.toBe(restarted)
    await expect(useUserStore().resetToken()).rejects.toBe(restarted)
    expect(invoke).toHaveBeenCalledOnce()
    expect(storage.get('Tavlo-Token')).toBe(kept)
  })

  it.each(Object.entries(anotherTab))('if the other tab %s during a token renewal, does not store the renewed token', async (_, change) => {
    await signIn('former', 0)
    refresh.mockImplementationOnce(async () => {
      change()
      return token('late')
    })
    await expect(useUserStore().accessToken()).rejects.toBe(restarted)
    expect(storage.get('Tavlo-Token')).not.toContain('late')
  })

  it('if the other tab is renewing the token at the same moment, uses that token instead of restarting', async () => {
    await signIn('held', 0)
    refresh.mockImplementationOnce(async () => {
      // Arrives after one second, within the two that `refreshToken` waits. The copied record
      // keeps `since`, so it counts as the same sign-in.
      setTimeout(() => setToken({ ...getToken() as TokenRecord, accessToken: 'renewed', refreshToken: 'renewed again' }), 1000)
      throw Object.assign(new Error('used up'), { code: 16 })
    })
    expect(await useUserStore().accessToken()).toBe('renewed')
    expect(startAnew).not.toHaveBeenCalled()
  })
})

it('deletes the previous user\'s data and restarts the app when another user signs in', async () => {
  await signIn('former')
  storage.set('draft', 'text')
  // `enter` does not wait for `startAnew`, so the usual rejection would go unhandled. This promise
  // stays pending, as in the app.
  vi.mocked(startAnew).mockReturnValueOnce(new Promise(() => {}))
  await signIn('next')
  expect(startAnew).toHaveBeenCalled()
  expect([storage.get('draft'), storage.get('Tavlo-Token')]).toEqual(['', expect.stringContaining('"next"')])
})

it('ignores a late reply to the WeChat sign-in if the user has signed in another way meanwhile', async () => {
  let answer = (_: WeiXinLoginRespose) => {}
  vi.mocked(oauthClient.weiXinLogin).mockReturnValueOnce(new Promise(resolve => answer = resolve))
  const late = useUserStore().wxAppLogin()
  // The WeChat attempt must be registered first. If the password sign-in came earlier, the WeChat
  // attempt would be the latest one and its reply would be accepted.
  await vi.waitFor(() => expect(oauthClient.weiXinLogin).toHaveBeenCalled())
  await signIn('held')
  answer(new WeiXinLoginRespose().setToken(token('late')))
  await expect(late).rejects.toMatchObject({ code: 500 })
  expect(storage.get('Tavlo-Token')).toContain('"held"')
})

describe('the navigation guard', () => {
  const writeNotice = '/pages/government/villageManage/noticeGid/noticeRelease/noticeRelease'
  // Sets the rule here, so that the test does not depend on what the table holds for this page.
  neededPermissions[writeNotice] = ['qelt:message:add']

  it.each([
    ['opens the sign-in page if the user is not signed in', '/pages/index', undefined, SIGN_IN_PAGE],
    ['opens the privacy policy without a sign-in', '/views/policy', undefined, true],
    ['opens pages of the feature packages without a sign-in', '/packages/tavlo-nb-app/views/index', undefined, true],
    ['opens a page for which the user has the permission', writeNotice, ['qelt:message:add'], true],
    ['opens the root page if the app starts at a page for which the user lacks the permission', writeNotice, ['qelt:message:menu'], ROOT_PAGE],
  ])('%s', async (_, path, perms, answer) => {
    if (perms) {
      await signIn('held')
      // The mocked `oauthUserClient` has no methods, so the user and the permissions are put into
      // the stores directly.
      useUserStore().$patch({ user: { userId: '1' } })
      usePermitStore().$patch({ roles: [], perms })
    }
    expect(await guard({ route: path, path, query: {} })).toBe(answer)
  })
})
