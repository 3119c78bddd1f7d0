import { logError } from './log'

const prefix = 'app:'

/** Holds what the phone refuses to keep (storage full or forbidden) until the app ends. */
const unsaved = new Map<string, string>()

export const storage = {
  /** The stored value, texts as texts and records as records; '' when there is none. */
  get<T = any>(key: string): T {
    const text = unsaved.get(key) ?? read(key)
    try {
      return text == null ? '' as T : JSON.parse(text)
    }
    catch {
      return '' as T
    }
  },

  set(key: string, value: unknown) {
    const text = JSON.stringify(value ?? '')
    try {
      localStorage.setItem(prefix + key, text)
      unsaved.delete(key)
    }
    catch (error) {
      unsaved.set(key, text)
      logError('本机存储不可用，仅本次有效', key, error)
    }
  },

  remove(key: string) {
    unsaved.delete(key)
    attempt(() => localStorage.removeItem(prefix + key))
  },

  /** Removes the app's own keys and nobody else's. */
  clear() {
    unsaved.clear()
    attempt(() => Object.keys(localStorage)
      .filter(key => key.startsWith(prefix))
      .forEach(key => localStorage.removeItem(key)))
  },

  /** Until the app starts anew nothing can be changed any more: what still runs was set going by the former user. */
  close() {
    storage.set = storage.remove = storage.clear = () => {}
  },
}

function read(key: string) {
  return attempt(() => localStorage.getItem(prefix + key))
}

/** A browser may forbid storage altogether: then even touching it throws. */
function attempt<T>(use: () => T) {
  try {
    return use()
  }
  catch {}
}
