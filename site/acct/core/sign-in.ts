import { type Kept, readJson } from '../../lib/kept'
import type { User } from '../api'

/** The sibling game's sign-ins by lower-case name, and the name of its last player. */
const SIBLING_USERS = 'kz_cloud'
const SIBLING_LAST = 'kz_user'

type Entry = { n?: unknown; tok?: unknown }

export function readUser(name: unknown, token: unknown): User | null {
  return name && token ? { name: String(name), token: String(token) } : null
}

/** Where the browser remembers who is signed in. */
export function makeSignIn(kept: Kept, test: boolean) {
  const area = test ? '_test' : ''
  const userKey = `tv_acct${area}`
  const noticeKey = `tv_signout${area}`

  const siblingUsers = () => (readJson(kept.read(SIBLING_USERS)) ?? {}) as Record<string, Entry | null>

  function siblingUser(): User | null {
    const users = siblingUsers()
    const last = (kept.read(SIBLING_LAST) ?? '').trim().toLowerCase()
    const entry = Object.hasOwn(users, last) ? users[last] : Object.values(users)[0]
    return readUser(entry?.n, entry?.tok)
  }

  return {
    userKey,
    noticeKey,

    load(): User | null {
      const stored = readJson(kept.read(userKey)) as Partial<User> | null
      return readUser(stored?.name, stored?.token) ?? (test ? null : siblingUser())
    },

    save({ name, token }: User) {
      kept.write(userKey, JSON.stringify({ name, token }))
    },

    /** The sibling game's tokens go too, or the next page would sign the player in again with them. */
    forget() {
      kept.remove(userKey)
      if (test) return
      const users = siblingUsers()
      const signedIn = Object.values(users).filter(entry => entry?.tok !== undefined)
      for (const entry of signedIn) delete entry!.tok
      if (signedIn.length) kept.write(SIBLING_USERS, JSON.stringify(users))
    },

    /** Tells the other tabs, which end their sign-ins too. */
    announceSignOut: (now: number) => kept.write(noticeKey, String(now)),
  }
}
