/*
 * Restarts the app with three pages open and checks that the history is back at its first entry,
 * and that later calls change nothing. The storage stays closed afterwards, so a test added below
 * would find it ignoring changes.
 */
import { expect, it, vi } from 'vitest'
import { createMemoryHistory } from 'vue-router'
import { pages, stack } from './pages/pages'
import { startAnew } from './start-anew'
import { storage } from './storage'

it('closes all pages of the previous user, and ignores what unfinished work opens or stores afterwards', async () => {
  const page = async () => ({ default: {} })
  const history = createMemoryHistory()
  stack.configure({ home: '/home', routes: { '/home': page, '/form': page, '/next': page } })
  await stack.start(history)
  await pages.open('/form', { id: 1 })
  await pages.open('/next')
  const reload = vi.spyOn(location, 'reload').mockReturnValue()
  const ended = vi.fn()

  startAnew().finally(ended)
  expect(getComputedStyle(document.body).display).toBe('none')
  storage.set('draft', 'text')
  // `finally` would call `ended` after a failure as well, so these promises must neither resolve
  // nor reject.
  pages.open('/form').finally(ended)
  startAnew().finally(ended)
  await vi.waitFor(() => expect(reload).toHaveBeenCalledOnce())
  // Leaves time for a second reload or a late `ended` to show up.
  await new Promise(resolve => setTimeout(resolve, 20))

  expect([history.location, history.state]).toEqual(['/home', { depth: 0 }])
  expect(storage.get('draft')).toBe('')
  expect(ended).not.toHaveBeenCalled()
})
