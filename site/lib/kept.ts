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

/** Writes all of these texts and removes the keys without one; does nothing where there is no room for all. */
export function writeAll(kept: Kept, texts: Map<string, string | null>): boolean {
  const old = new Map([...texts.keys()].map(key => [key, kept.read(key)]))
  const put = (next: Map<string, string | null>, before: Map<string, string | null>) => {
    // What goes makes room for what comes.
    for (const [key, text] of next) if (text === null && before.get(key) !== null) kept.remove(key)
    return [...next].every(([key, text]) => text === null || text === before.get(key) || kept.write(key, text))
  }
  if (put(texts, old)) return true
  for (const key of texts.keys()) kept.remove(key)
  put(old, new Map())
  return false
}

export function readJson(text: string | null): unknown {
  try {
    return JSON.parse(text ?? 'null')
  } catch {
    return null
  }
}
