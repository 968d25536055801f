import { makeKept, readJson } from '../../../lib/kept'
import { isRecord } from '../../kit/basics/saved'
import type { User } from './api'
import { testArea } from './server'

const KEY = testArea ? 'acctTest' : 'acct'
/** The sibling game's sign-ins and the name of its last player. */
const SIBLING_USERS = 'kz_cloud'
const SIBLING_LAST = 'kz_user'

function readUser(name: unknown, token: unknown): User | null {
  return typeof name === 'string' && typeof token === 'string' && name && token ? { name, token } : null
}

function siblingUser(): User | null {
  const kept = makeKept(() => localStorage)
  const users = readJson(kept.read(SIBLING_USERS))
  if (!isRecord(users)) return null
  const last = (kept.read(SIBLING_LAST) ?? '').trim().toLowerCase()
  const entry = Object.hasOwn(users, last) ? users[last] : Object.values(users)[0]
  return isRecord(entry) ? readUser(entry.n, entry.tok) : null
}

/** Who was signed in last; someone new to the arcade comes with the sibling game's sign-in. */
export function loadUser(): User | null {
  const stored = Arcade.store.get(KEY)
  if (isRecord(stored)) {
    const user = readUser(stored.name, stored.token)
    if (user) return user
  }
  // A stored null is a sign-out, and that lasts.
  return stored === null || testArea ? null : siblingUser()
}

export function storeUser(user: User | null) {
  Arcade.store.set(KEY, user)
}
