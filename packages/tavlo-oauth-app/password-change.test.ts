import { OAuthAccessToken } from '@proto/oauth'
import { expect, it, vi } from 'vitest'
import { oauthClient } from './clients'
import { passwordChanged } from './password-change'

vi.mock('./clients', () => ({ oauthClient: { authorizePwd: vi.fn() } }))

const lost = Object.assign(new Error('超时'), { mayHaveArrived: true })
const refused = new Error('旧密码错误')

it('takes a change for made when the new password opens the account, after a lost reply or one that was lost before', async () => {
  vi.useFakeTimers()
  async function isMade(failure: Error, opens: 'new' | 'old' | 'dead line') {
    vi.mocked(oauthClient.authorizePwd).mockImplementation(async () => {
      if (opens !== 'new')
        throw opens === 'old' ? refused : lost
      return new OAuthAccessToken()
    })
    const outcome = passwordChanged('test4', 'new2025', Promise.reject(failure)).then(() => true, () => false)
    await vi.runAllTimersAsync()
    return outcome
  }
  // Who has mistyped his old password does not hear that he has changed it.
  expect(await isMade(refused, 'new')).toBe(false)
  expect(await isMade(lost, 'new')).toBe(true)
  expect(await isMade(lost, 'dead line')).toBe(false)
  expect(await isMade(refused, 'old')).toBe(false)
  // It was made after the app had looked.
  expect(await isMade(lost, 'old')).toBe(false)
  expect(await isMade(refused, 'new')).toBe(true)
  vi.useRealTimers()
})
