import { createHash, randomBytes, scryptSync, timingSafeEqual } from 'node:crypto'
import { OWNER } from '../site/settings'
import { type Actions, type Call, ok, refuse } from './action'
import type { Store } from './store'

const NAME = /^[A-Za-z0-9]{3,16}$/
/** Within five minutes: wrong passwords for one name, and sign-ins and new accounts in all, from one address. */
const WRONG_PASSWORDS = 8
const SIGN_INS = 100

export type Account = {
  name: string
  /** Empty until the player gave it. */
  real: string
  coins: number
  blocked: number
  frozen: number
  /** JSON texts: game id to best score, and a list of game ids. */
  best: string
  favs: string
  avatar: string
  color: string
  /** Seconds played. */
  time: number
  /** Games finished. */
  games: number
}

const COLUMNS = 'a.name, real, coins, blocked, frozen, best, favs, avatar, color, time, games'

export const isOwner = (account: { name: string } | undefined) => account?.name.toLowerCase() === OWNER

/** Enough for random tokens; passwords go through scrypt. */
export const hashToken = (token: string) => createHash('sha256').update(token).digest('hex')
export const newToken = () => randomBytes(24).toString('base64url')
const hashPassword = (pw: string, salt: string) => new Uint8Array(scryptSync(pw, salt, 32))

export const accountOf = (db: Store, name: unknown, token: unknown): Account | undefined =>
  typeof name === 'string' && typeof token === 'string' && token !== ''
    ? db.one<Account>(
        `select ${COLUMNS} from accounts a join tokens t on t.name = a.name where t.hash = ? and a.name = ?`,
        hashToken(token),
        name,
      )
    : undefined

/** Makes the account, or gives an existing one a new password and ends its sign-ins. */
export function setPassword(db: Store, name: string, pw: string) {
  const salt = randomBytes(16).toString('hex')
  db.run(
    `insert into accounts (name, salt, password) values (?, ?, ?)
     on conflict (name) do update set salt = excluded.salt, password = excluded.password`,
    name,
    salt,
    Buffer.from(hashPassword(pw, salt)).toString('hex'),
  )
  signOutEverywhere(db, name)
}

export const signOutEverywhere = (db: Store, name: string) => db.run('delete from tokens where name = ?', name)

function signIn(db: Store, name: string) {
  const token = newToken()
  db.run('insert into tokens values (?, ?)', hashToken(token), name)
  return ok({ name, token })
}

export const isPassword = (pw: string) => pw.length >= 6 && pw.length <= 100

/** Asked of everyone who signs in, too: a stricter rule for new accounts belongs in `areg`. */
function credentials({ body }: Call) {
  const name = typeof body.name === 'string' ? body.name.trim() : ''
  const pw = typeof body.pw === 'string' ? body.pw : ''
  return NAME.test(name) && isPassword(pw) ? { name, pw } : undefined
}

const malformed = refuse(400, 'bad name or password')
const tooManyTries = refuse(429, 'too many tries')

/** The login server: new accounts and sign-ins, for the arcade and for the site's other games. */
export const login: Actions = {
  anyone: {
    areg(call) {
      const typed = credentials(call)
      if (!typed) return malformed
      if (call.tooMany('sign-in', SIGN_INS)) return tooManyTries
      // The owner's account is made by a command on the server's machine.
      const taken = isOwner(typed) || call.db.one('select 1 from accounts where name = ?', typed.name)
      if (taken) return refuse(409, 'taken')
      setPassword(call.db, typed.name, typed.pw)
      return signIn(call.db, typed.name)
    },

    alogin(call) {
      const typed = credentials(call)
      if (!typed) return malformed
      if (call.tooMany('sign-in', SIGN_INS)) return tooManyTries
      const account = call.db.one<{ name: string; salt: string; password: string }>(
        'select name, salt, password from accounts where name = ?',
        typed.name,
      )
      if (!account) return refuse(404, 'no account')
      const kind = `password ${account.name}`
      if (call.tooMany(kind, WRONG_PASSWORDS)) return tooManyTries
      const right = timingSafeEqual(
        hashPassword(typed.pw, account.salt),
        new Uint8Array(Buffer.from(account.password, 'hex')),
      )
      if (!right) return refuse(403, 'wrong password')
      call.forget(kind)
      return signIn(call.db, account.name)
    },
  },
}
