/*
 * Checks that `signOut` empties the stores and the storage even if closing the pages hangs, so
 * that only its timer can end the wait.
 */
import type { TokenRecord } from './stores/token'
import { pages } from '@kit/pages'
import { storage } from '@kit/storage'
import { createPinia, setActivePinia } from 'pinia'
import { expect, it, vi } from 'vitest'
import { signOut } from './sign-out'
import { useUserStore } from './stores/user'

it('leaves nothing of the user after half a second, although the sign-in page never comes', async () => {
  vi.useFakeTimers()
  vi.spyOn(pages, 'relaunch').mockReturnValue(new Promise(() => {}))
  setActivePinia(createPinia())
  useUserStore().SET_TOKEN({ accessToken: 'a' } as TokenRecord)
  storage.set('userInfo', { userId: 'u1' })

  // Not awaited, because its timer fires only when the next line moves the fake clock.
  signOut()
  await vi.advanceTimersByTimeAsync(500)
  expect(useUserStore().isAuthenticated).toBe(false)
  expect([storage.get('Tavlo-Token'), storage.get('userInfo')]).toEqual(['', ''])
})
