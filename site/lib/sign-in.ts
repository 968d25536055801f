import { type Kept, readJson } from './kept'

export type User = { name: string; token: string }

/** The sibling game's sign-ins by lower-case name, and the name of its last player. */
const SIBLING_USERS = 'kz_cloud'
const SIBLING_LAST = 'kz_user'

type Entry = { n?: unknown; tok?: unknown }

const siblingUsers = (kept: Kept) => (readJson(kept.read(SIBLING_USERS)) ?? {}) as Record<string, Entry | null>

export function readUser(name: unknown, token: unknown): User | null {
  return name && token ? { name: String(name), token: String(token) } : null
}

/** Who is signed in to the sibling game: someone new here comes with that sign-in. */
export function siblingUser(kept: Kept): User | null {
  const users = siblingUsers(kept)
  const last = (kept.read(SIBLING_LAST) ?? '').trim().toLowerCase()
  const entry = Object.hasOwn(users, last) ? users[last] : Object.values(users)[0]
  return readUser(entry?.n, entry?.tok)
}

/** Ends the sibling game's sign-ins, or the next page would sign the player in again with them. */
export function forgetSiblingUsers(kept: Kept) {
  const users = siblingUsers(kept)
  const signedIn = Object.values(users).filter(entry => entry?.tok !== undefined)
  for (const entry of signedIn) delete entry!.tok
  if (signedIn.length) kept.write(SIBLING_USERS, JSON.stringify(users))
}
