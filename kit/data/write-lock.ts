import { writeTimeout } from './replies'
import { invalidateReads } from './stale-data'

/** Resolves when the last write has released its lock. */
let lastLock: Promise<unknown> = Promise.resolve()

/**
 * Waits until no other write of the app is under way. The lock expires after `writeTimeout`, so that a call without a reply does
 * not block the app for a minute.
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
        // The service may still receive the write later, so all data on the pages may become stale.
        invalidateReads()
        lock.release()
      }, writeTimeout)
    },
    /** Stops the timeout while the user reads a question. */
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
