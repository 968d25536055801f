import type { Kept } from '../../lib/kept'
import type { Reply } from '../../lib/post'
import { readUser, type User } from '../../lib/sign-in'
import { OWNER } from '../../settings'
import type { AccountRecord, Core, MakePanel, PageTag, PanelMembers, Refusal, SentSave, TvApi } from '../api'
import { makeCoins } from './coins'
import { addMail, storedMail } from './mail'
import { makeSaves } from './saves'
import { makeSignIn } from './sign-in'

export type Server = 'acct' | 'kzworld' | 'api'

export type AccountParts = {
  tag: PageTag
  test: boolean
  kept: Kept
  send<Fields extends object>(server: Server, action: string, body: object): Promise<Reply<Fields>>
  now(): number
  /** Starts a one-shot timer and gives what stops it. */
  after(ms: number, act: () => void): () => void
  online(): boolean
  alone<T>(key: string, job: () => Promise<T>): Promise<T>
  /** Raises an event on the page. */
  raise(event: 'tv-save-refused' | 'tv-save-sent', detail: Refusal | SentSave): void
}

const SIGNED_OUT = 'You were signed out on another device. Sign in again to keep your progress.'
const NOBODY = { owner: false, coins: 0, badges: [], blocked: false, money: {}, needReal: false }

/** Who is signed in on this page, and what the server says about them. */
export function makeAccount(parts: AccountParts, makePanel: MakePanel) {
  const { tag, test, kept, send, now, after } = parts
  const signIn = makeSignIn(kept, test)
  /** Tokens that the server no longer knows. Another sign-in of the page may offer them again and again. */
  const dead = new Set<string>()
  /** The server has heard of this sign-in on this page. */
  let checkedIn = false

  const isHere = ({ name }: User) => tv.user?.name.toLowerCase() === name.toLowerCase()
  const sign = (body: object) => ({ name: tv.user?.name ?? '', token: tv.user?.token ?? '', ...body })

  const coins = makeCoins({
    game: tag.game,
    after,
    tv: () => tv,
    isHere,
    draw: () => panel.draw(),
    /** Opens the real-name view by itself, once a page. */
    offerReal() {
      if (core.realOffered || panel.isOpen()) return false
      core.realOffered = true
      tv.open('real')
      return true
    },
  })

  const saves = makeSaves({
    ...parts,
    game: tag.game,
    user: () => tv.user,
    async ask<Fields extends object>(asker: User, action: string, body: object) {
      const reply = await send<Fields>('acct', action, { ...asker, ...body })
      // Signed out elsewhere, it seems: the check-in finds out.
      if (reply.status === 403 && tv.user === asker) checkIn()
      return reply
    },
    onRefused(refusal) {
      tv.lastRefused = refusal
      parts.raise('tv-save-refused', refusal)
    },
    onSent: save => parts.raise('tv-save-sent', save),
  })

  const { flush, ...cloud } = saves
  const tv: TvApi = {
    ...({} as PanelMembers),
    game: tag.game,
    user: null,
    owner: false,
    coins: 0,
    badges: [],
    blocked: false,
    banner: null,
    survey: null,
    online: false,
    ready: false,
    fns: [],

    onChange(fn) {
      tv.fns.push(fn)
      if (tv.ready) tell(fn)
    },
    emit: () => tv.fns.forEach(tell),

    setUser(given) {
      const next = given && readUser(given.name, given.token)
      if (next ? isHere(next) && tv.user?.token === next.token : !tv.user) return
      if (next && dead.has(next.token)) return
      become(next)
      report()
      checkIn()
    },

    async signOut() {
      const leaving = tv.user
      become(null)
      signIn.announceSignOut(now())
      report()
      if (leaving) await send('acct', 'logout', leaving)
    },

    isOwnerName: name => name.toLowerCase() === OWNER,
    call: (action, body = {}) => send('acct', action, sign(body)),
    callSite: (action, body = {}) => send('api', action, sign(body)),
    callKZ: (action, body = {}) => send('kzworld', action, sign(body)),
    earn: coins.earn,
    buy: coins.buy,
    reportMoney: coins.reportMoney,
    ...cloud,
  }

  function tell(fn: TvApi['fns'][number]) {
    try {
      fn(tv)
    } catch (error) {
      console.error(error)
    }
  }

  function report() {
    panel.draw()
    tv.emit()
  }

  function become(user: User | null) {
    Object.assign(tv, NOBODY, { user })
    checkedIn = false
    if (user) signIn.save(user)
    else signIn.forget()
  }

  /** Late answers come too: they change nothing but the mail of the player who asked. */
  async function checkIn() {
    const asker = tv.user
    if (asker) {
      const body = { ...asker, game: tag.game, quiet: checkedIn, readMail: true }
      const reply = await send<AccountRecord>('acct', 'me', body)
      if (reply.ok) apply(asker, reply)
      if (reply.status === 403) dead.add(asker.token)
      if (tv.user === asker) {
        tv.online = reply.ok || reply.status === 403
        if (reply.ok) {
          checkedIn = true
          tv.needReal = reply.needReal === true
          if (tv.needReal && !core.realOffered) {
            core.realOffered = true
            after(300, () => isHere(asker) && tv.open('real'))
          }
        } else if (reply.status === 403) {
          become(null)
          tv.toast(SIGNED_OUT)
        }
      }
    } else {
      const reply = await send<AccountRecord>('acct', 'info', {})
      if (!tv.user) {
        tv.online = reply.ok
        if (reply.ok) {
          tv.banner = reply.banner ?? null
          tv.survey = reply.survey ?? null
        }
      }
    }
    tv.ready = true
    report()
  }

  function apply(asker: User, record: Partial<AccountRecord>) {
    const mail = addMail(kept, asker.name, record.mail)
    if (!isHere(asker)) return
    tv.coins = Number(record.coins) || 0
    tv.badges = Array.isArray(record.badges) ? record.badges : []
    tv.blocked = record.blocked === true
    tv.owner = record.owner === true
    tv.banner = record.banner ?? null
    tv.survey = record.survey ?? null
    tv.money = record.money ?? {}
    mail.forEach(({ msg }, i) => {
      after(400 + 2600 * i, () => isHere(asker) && tv.toast(msg))
    })
  }

  const core: Core = {
    tv,
    tag,
    login: (action, name, pw) => send('kzworld', action, { name, pw }),
    signedIn: become,
    checkIn,
    apply,
    mail: () => (tv.user ? storedMail(kept, tv.user.name) : []),
    realOffered: false,
  }
  const panel = makePanel(core)
  Object.assign(tv, panel.members)

  return {
    tv,

    /** The page has a body by now. */
    start() {
      tv.user = signIn.load()
      panel.start()
      panel.draw()
      checkIn()
    },

    /** Another tab has changed the storage. */
    storageChanged(key: string | null, text: string | null) {
      const isSignIn = key === signIn.userKey
      if (tv.user && (key === signIn.noticeKey || (isSignIn && text === null))) {
        // The storage is left alone: the other tab may have signed someone in by now.
        Object.assign(tv, NOBODY, { user: null })
        report()
      } else if (!tv.user && isSignIn && text !== null) {
        tv.user = signIn.load()
        if (!tv.user) return
        checkedIn = false
        checkIn()
      }
    },

    flushSaves: flush,
    /** The page is being left. */
    leave: coins.leave,
  }
}
