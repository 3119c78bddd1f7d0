import { logError } from './log'

const prefix = 'app:'

/** Values that the phone refuses to store (storage full or forbidden). They last until the app ends. */
const unsaved = new Map<string, string>()

export const storage = {
  /** The stored value in its original type; '' if there is none. */
  get<T = any>(key: string): T {
    const text = unsaved.get(key) ?? read(key)
    try {
      return text == null ? '' as T : JSON.parse(text)
    }
    catch {
      return '' as T
    }
  },

  /** Returns false if the phone refuses to store the value. */
  set(key: string, value: unknown): boolean {
    const text = JSON.stringify(value ?? '')
    try {
      localStorage.setItem(prefix + key, text)
      unsaved.delete(key)
      return true
    }
    catch (error) {
      unsaved.set(key, text)
      logError('本机存储不可用，仅本次有效', key, error)
      return false
    }
  },

  remove(key: string) {
    unsaved.delete(key)
    attempt(() => localStorage.removeItem(prefix + key))
  },

  /** Removes only the app's own keys. */
  clear() {
    unsaved.clear()
    attempt(() => Object.keys(localStorage)
      .filter(key => key.startsWith(prefix))
      .forEach(key => localStorage.removeItem(key)))
  },

  /** After signing out: ignores changes until the app restarts. They would come from the last user's pending work. */
  close() {
    storage.set = storage.remove = storage.clear = () => false
  },
}

function read(key: string) {
  return attempt(() => localStorage.getItem(prefix + key))
}

/** Returns undefined if `use` throws. In a browser that forbids storage, even reading `localStorage` throws. */
function attempt<T>(use: () => T) {
  try {
    return use()
  }
  catch {}
}
