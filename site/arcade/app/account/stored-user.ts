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

function siblingUsers(): Record<string, unknown> {
  try {
    const users: unknown = JSON.parse(localStorage.getItem(SIBLING_USERS) ?? '')
    return isRecord(users) ? users : {}
  } catch {
    return {}
  }
}

function siblingUser(): User | null {
  let last = ''
  try {
    last = localStorage.getItem(SIBLING_LAST)?.trim().toLowerCase() ?? ''
  } catch {}
  const users = siblingUsers()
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

/** Takes the tokens out of the sibling game's sign-ins, or the site account would sign the player in again with them. */
export function forgetSiblingTokens() {
  if (testArea) return
  const users = siblingUsers()
  const entries = Object.values(users).filter(isRecord)
  if (!entries.some(entry => 'tok' in entry)) return
  for (const entry of entries) delete entry.tok
  try {
    localStorage.setItem(SIBLING_USERS, JSON.stringify(users))
  } catch {}
}
