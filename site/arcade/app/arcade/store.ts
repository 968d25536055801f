import type { Store } from '../../contract'

const PREFIX = 'arcade.'

/**
 * Every arcade value, as JSON text in the browser's storage. What can't be read is the fallback; what can't be written is
 * dropped. The sync puts its own `set` in place of this one to see every change: call `store.set`, never a copy of it.
 */
export const store: Store = {
  get(key, fallback) {
    try {
      const text = localStorage.getItem(PREFIX + key)
      return text === null ? fallback : JSON.parse(text)
    } catch {
      return fallback
    }
  },
  set(key, value) {
    try {
      localStorage.setItem(PREFIX + key, String(JSON.stringify(value)))
    } catch {}
  },
}
