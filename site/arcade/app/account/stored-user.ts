import { makeKept } from '../../../lib/kept'
import { readUser, siblingUser, type User } from '../../../lib/sign-in'
import { testArea } from './server'

const KEY = testArea ? 'acctTest' : 'acct'

/** Who was signed in last; someone new to the arcade comes with the sibling game's sign-in. */
export function loadUser(): User | null {
  const stored = Arcade.store.get(KEY) as Partial<User> | null | undefined
  const user = readUser(stored?.name, stored?.token)
  // A stored null is a sign-out, and that lasts.
  return user || stored === null || testArea ? user : siblingUser(makeKept(() => localStorage))
}

export function storeUser(user: User | null) {
  Arcade.store.set(KEY, user)
}
