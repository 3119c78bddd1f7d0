import { stack } from './pages/pages'
import { storage } from './storage'

let start: Promise<never> | undefined

/**
 * Restarts the app at its home page after the user has been signed out or another user has signed in. So nothing of the
 * previous user remains on the screen, in the history or in memory, and none of their pending work continues in the
 * name of the next user.
 *
 * Remove the user's data from the storage before you call this function: afterwards the storage ignores changes. The
 * promise never resolves, so that the caller does not continue.
 */
export function startAnew(): Promise<never> {
  return start ??= (async () => {
    storage.close()
    // Hide the page, as the reload may take long on a slow connection.
    document.body.style.display = 'none'
    await stack.end()
    location.reload()
    return new Promise<never>(() => {})
  })()
}
