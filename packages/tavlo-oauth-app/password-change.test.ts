import { alert } from '@kit/feedback'
import { createPinia, setActivePinia } from 'pinia'
import { expect, it, vi } from 'vitest'
import { passwordChanged } from './password-change'
import { useUserStore } from './stores/user'

vi.mock('@kit/feedback', async original => ({ ...await original<object>(), alert: vi.fn() }))

const lost = () => Promise.reject(Object.assign(new Error('超时'), { mayHaveArrived: true }))
const refused = () => Promise.reject(new Error('旧密码错误'))

it('takes a refusal for the work of a lost try only while the same password is wanted, in the same sign-in', async () => {
  setActivePinia(createPinia())
  const isInDoubt = async (sent: Promise<object>, password: string) => {
    vi.mocked(alert).mockClear()
    await expect(passwordChanged(sent, undefined, password)).rejects.toThrow()
    return vi.mocked(alert).mock.calls.length > 0
  }
  expect(await isInDoubt(lost(), 'new2025')).toBe(true)
  expect(await isInDoubt(refused(), 'other2025')).toBe(false)
  expect(await isInDoubt(refused(), 'new2025')).toBe(true)
  useUserStore().$patch({ token: { accessToken: 'a', since: 1 } })
  expect(await isInDoubt(refused(), 'new2025')).toBe(false)
})
