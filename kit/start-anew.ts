import { stack } from './pages/pages'
import { storage } from './storage'

let start: Promise<never> | undefined

/**
 * For the end of a sign-in, however it comes about: starts the app anew at its home page. So nothing of the former user
 * stays on the screen, in the history or in memory, and nothing that he has set going is done in the name of the next.
 * What is to go from storage is removed before. It never ends, nor does what waits for it.
 */
export function startAnew(): Promise<never> {
  return start ??= (async () => {
    storage.close()
    // On a stalled line the new start takes long.
    document.body.style.display = 'none'
    await stack.end()
    location.reload()
    return new Promise<never>(() => {})
  })()
}
