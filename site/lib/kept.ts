/** The browser's storage without its exceptions: it can be full, forbidden or absent. */
export type Kept = {
  read(key: string): string | null
  /** False when there is no room. */
  write(key: string, text: string): boolean
  remove(key: string): void
  keys(): string[]
}

/** Takes a function, since merely naming `localStorage` throws where it is forbidden. */
export function makeKept(storage: () => Storage): Kept {
  function attempt<T>(act: (storage: Storage) => T, fallback: T): T {
    try {
      return act(storage())
    } catch {
      return fallback
    }
  }
  return {
    read: key => attempt(s => s.getItem(key), null),
    write: (key, text) =>
      attempt(s => {
        s.setItem(key, text)
        return true
      }, false),
    remove: key => attempt(s => s.removeItem(key), undefined),
    keys: () => attempt(s => Array.from({ length: s.length }, (_, i) => s.key(i)!), []),
  }
}

export function readJson(text: string | null): unknown {
  try {
    return JSON.parse(text ?? 'null')
  } catch {
    return null
  }
}
