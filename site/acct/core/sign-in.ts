import { type Kept, readJson } from '../../lib/kept'
import { forgetSiblingUsers, readUser, siblingUser, type User } from '../../lib/sign-in'

/** Where the browser remembers who is signed in. */
export function makeSignIn(kept: Kept, test: boolean) {
  const area = test ? '_test' : ''
  const userKey = `tv_acct${area}`
  const noticeKey = `tv_signout${area}`

  return {
    userKey,
    noticeKey,

    load(): User | null {
      const stored = readJson(kept.read(userKey)) as Partial<User> | null
      return readUser(stored?.name, stored?.token) ?? (test ? null : siblingUser(kept))
    },

    save({ name, token }: User) {
      kept.write(userKey, JSON.stringify({ name, token }))
    },

    forget() {
      kept.remove(userKey)
      if (!test) forgetSiblingUsers(kept)
    },

    /** Tells the other tabs, which end their sign-ins too. */
    announceSignOut: (now: number) => kept.write(noticeKey, String(now)),
  }
}
