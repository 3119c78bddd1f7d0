import { OAuthAccessToken } from '@proto/oauth'
import { expect, it, vi } from 'vitest'
import { oauthClient } from './clients'
import { passwordChanged } from './password-change'

vi.mock('./clients', () => ({ oauthClient: { authorizePwd: vi.fn() } }))

const lost = Object.assign(new Error('超时'), { mayHaveArrived: true })
const refused = new Error('旧密码错误')

it('after a lost reply, accepts the password change if the new password works, even if the service refuses the retry', async () => {
  vi.useFakeTimers()
  async function isChanged(failure: Error, working: 'new' | 'old' | 'offline') {
    vi.mocked(oauthClient.authorizePwd).mockImplementation(async () => {
      if (working !== 'new')
        throw working === 'old' ? refused : lost
      return new OAuthAccessToken()
    })
    const outcome = passwordChanged('test4', 'new2025', Promise.reject(failure)).then(() => true, () => false)
    await vi.runAllTimersAsync()
    return outcome
  }
  // No reply was lost, and the old password is wrong: this stays an error, even if the new password works.
  expect(await isChanged(refused, 'new')).toBe(false)
  expect(await isChanged(lost, 'new')).toBe(true)
  expect(await isChanged(lost, 'offline')).toBe(false)
  expect(await isChanged(refused, 'old')).toBe(false)
  // The first try: its reply is lost, and the new password does not work yet, because the service has not stored the change.
  expect(await isChanged(lost, 'old')).toBe(false)
  // The retry: the service refuses it, because the first try is stored by now. The new password works, so the change has succeeded.
  expect(await isChanged(refused, 'new')).toBe(true)
  vi.useRealTimers()
})
