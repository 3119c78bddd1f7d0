import { writeTimeout } from './replies'
import { invalidateReads } from './stale-data'

/** Resolves when the last write has released its lock. */
let lastLock: Promise<unknown> = Promise.resolve()

/**
 * Waits until no other write of the app is under way, and then makes later ones wait. The lock expires after
 * `writeTimeout`, so that a call without a reply does not block them for long.
 */
export async function acquireLock() {
  const before = lastLock
  let release!: () => void
  lastLock = new Promise<void>(resolve => release = resolve)
  await before
  let timer: ReturnType<typeof setTimeout>
  const lock = {
    isReleased: false,
    /** Starts the timeout anew. */
    extend() {
      clearTimeout(timer)
      timer = setTimeout(() => {
        // The service may still do the write later: mark the data of all pages as stale, so that they are reloaded.
        invalidateReads()
        lock.release()
      }, writeTimeout)
    },
    /** Stops the timeout while the app asks the user to confirm the write. */
    hold: () => clearTimeout(timer),
    release() {
      clearTimeout(timer)
      lock.isReleased = true
      release()
    },
  }
  lock.extend()
  return lock
}
