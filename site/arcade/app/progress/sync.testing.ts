/** A small world for tests: devices with pages that play, save and die, and the site's real server behind a bad network. */

import { hashToken, newToken } from '../../../../server/login'
import { keepCopy } from '../../../../server/saves'
import { openSite } from '../../../../server/site'
import { makeSaves } from '../../../acct/core/saves'
import { makeClock } from '../../../lib/clock'
import { makeKept, readJson } from '../../../lib/kept'
import type { Reply } from '../../../lib/post'
import type { User } from '../../../lib/sign-in'
import type { Store } from '../../contract'
import { makeSync } from './sync'

/** How a request fares: "lost" never arrives, "unanswered" is stored, "late" is stored long after it was given up, "crash" is
 * stored and answered with an error. */
export type Fate = 'fine' | 'lost' | 'unanswered' | 'late' | 'error' | 'crash' | 'never'

const TIME_LIMIT = 30_000

export type World = ReturnType<typeof makeWorld>
export type Device = ReturnType<World['device']>
export type Page = ReturnType<Device['open']>

export function makeWorld() {
  let now = 1_800_000_000_000
  let timers: { at: number; act: () => void }[] = []
  const server = openSite({ now: () => now })
  const world = {
    /** Decides how a request fares; may change its mind for each one. */
    fate: (_action: string): Fate => 'fine',
    /** Milliseconds from a request to its answer. */
    trip: () => 100,
    /** The actions that reached the server. */
    arrived: [] as string[],
    /** A server that keeps saves as they come, refuses those with a lower best, and counts in seconds. */
    isPlain: false,
  }

  function after(ms: number, act: () => void) {
    const timer = { at: now + ms, act }
    timers.push(timer)
    return () => {
      timers = timers.filter(other => other !== timer)
    }
  }

  const drain = () => new Promise<void>(resolve => setImmediate(resolve))

  /** Lets this many milliseconds pass. */
  async function pass(ms: number) {
    const end = now + ms
    await drain()
    for (;;) {
      const next = timers.reduce<(typeof timers)[0] | undefined>((a, b) => (a && a.at <= b.at ? a : b), undefined)
      if (!next || next.at > end) break
      timers = timers.filter(timer => timer !== next)
      now = Math.max(now, next.at)
      next.act()
      await drain()
    }
    now = Math.floor(end)
  }

  /** Makes an account and signs it in, without the slow hashing of a password. */
  function join(name: string): User {
    const token = newToken()
    db.run("insert into accounts (name, salt, password) values (?, '', '')", name)
    db.run('insert into tokens values (?, ?)', hashToken(token), name)
    return { name, token }
  }

  const db = server.areas.live
  const copyOf = ({ name }: User) => {
    const row = db.one<{ save: string | null }>('select save from saves where name = ? and game = ?', name, 'arcade')
    return readJson(row?.save ?? null) as {
      t: number
      best: Record<string, number>
      owned: string[]
      rest: Record<string, string>
    } | null
  }
  function askPlain(asker: User, action: string, body: { save?: string }) {
    const before = copyOf(asker)
    const next = readJson(body.save ?? null) as typeof before
    const isLower = Object.entries(before?.best ?? {}).some(([id, best]) => best > (next?.best[id] ?? 0))
    const refused = action === 'gsave' && isLower
    const { status, body: fields } = server.ask({
      server: 'account',
      action: refused ? 'gload' : action,
      body: { ...asker, ...body },
    })
    if (action === 'gsave' && !refused && status === 200) {
      db.run('update saves set save = ? where name = ?', body.save ?? null, asker.name)
    }
    if (typeof fields.t === 'number') fields.t = Math.floor(fields.t / 1000)
    return refused ? { ...fields, ok: false, refused, error: 'A best went down.', status: 409 } : { ...fields, status }
  }
  const freeze = ({ name }: User) => db.run('update accounts set frozen = 1 where name = ?', name)
  const dropCopy = ({ name }: User) => keepCopy(db, name, 'arcade', null, now)
  /** Puts a copy on the server, as another device or the owner would. */
  const putCopy = ({ name }: User, pack: object, gift = false) =>
    keepCopy(db, name, 'arcade', JSON.stringify({ v: 2, t: now, best: {}, owned: [], rest: {}, ...pack }), now, gift)

  /** One browser: its pages share the storage, the sign-in, the locks and a clock that may be fast. */
  function device(fast = 0) {
    const texts = new Map<string, string>()
    const pages = new Set<Page>()
    let holders: { key: string; page: object; start(): unknown }[] = []
    const here = {
      online: true,
      /** The connection is back, and every page hears of it. */
      goOnline() {
        here.online = true
        for (const page of pages) {
          page.saves.flush()
          page.sync.meet()
        }
      },
      /** Characters that fit in. */
      room: Infinity,
      user: null as User | null,
      texts,
      open,
    }

    /** As they were when the first one was asked for. */
    let keys: string[] = []
    const storage = {
      get length() {
        return texts.size
      },
      key(i: number) {
        if (!i) keys = [...texts.keys()]
        return keys[i] ?? null
      },
      getItem: (key: string) => texts.get(key) ?? null,
      removeItem: (key: string) => void texts.delete(key),
      setItem(key: string, text: string) {
        const used = () => [...texts].reduce((sum, [k, t]) => sum + (k === key ? 0 : k.length + t.length), 0)
        if (here.room < Infinity && used() + key.length + text.length > here.room) throw new Error('full')
        texts.set(key, text)
      },
    } as Storage

    function open() {
      let alive = true
      let user = here.user
      const toasts: string[] = []
      const shown: boolean[] = []
      const kept = makeKept(() => {
        if (!alive) throw new Error('closed')
        return storage
      })
      const clock = makeClock(kept, () => Math.floor(now + fast))
      const store: Store = {
        get: (key, fallback) => (readJson(kept.read(`arcade.${key}`)) as typeof fallback) ?? fallback,
        set: (key, value) => void kept.write(`arcade.${key}`, JSON.stringify(value)),
      }

      const ask = <Fields extends object>(asker: User, action: string, body: object) =>
        new Promise<Reply<Fields>>(resolve => {
          const answer = (ms: number, reply: () => object) => {
            after(ms, () => {
              if (!alive) return
              const given = reply() as Reply<Fields>
              if (given.status) clock.hear(new Date(now).toUTCString())
              resolve(given)
            })
          }
          const nothing = () => ({ ok: false, status: 0 })
          let reply: object = {}
          const arrive = () => {
            world.arrived.push(action)
            if (world.isPlain) reply = askPlain(asker, action, body)
            else {
              const { status, body: fields } = server.ask({ server: 'account', action, body: { ...asker, ...body } })
              reply = { ...fields, status }
            }
          }
          const trip = world.trip()
          const fate = here.online ? world.fate(action) : 'lost'
          if (['fine', 'unanswered', 'crash'].includes(fate)) after(trip / 2, arrive)
          if (fate === 'error' || fate === 'crash') return answer(trip, () => ({ ok: false, status: 500 }))
          if (fate === 'late') after(TIME_LIMIT + trip, arrive)
          if (fate === 'fine') answer(trip, () => reply)
          else answer(fate === 'lost' ? trip : TIME_LIMIT, nothing)
        })

      const next = (key: string) => holders.find(holder => holder.key === key)?.start()
      const saves = makeSaves({
        game: 'arcade',
        test: false,
        kept,
        now: () => now + fast,
        online: () => here.online,
        user: () => user,
        ask,
        alone: (key, job) =>
          new Promise(resolve => {
            const start = async () => {
              holder.start = () => {}
              resolve(await job())
              holders = holders.filter(other => other !== holder)
              next(key)
            }
            const holder: (typeof holders)[0] = { key, page, start }
            holders.push(holder)
            if (holders.find(other => other.key === key) === holder) start()
          }),
        onRefused: refusal => sync.refused(refusal),
        onSent: save => sync.sent(save),
      })
      const sync = makeSync({
        kept,
        store,
        tv: () => ({ ...saves, user, toast: text => void toasts.push(text) }),
        user: () => user?.name,
        now: clock.now,
        online: () => here.online,
        after: (ms, act) => after(ms, () => alive && act()),
        show: isOthers => void shown.push(isOthers),
      })

      const become = (next: User | null) => {
        user = next
        sync.report()
      }
      const page = {
        store,
        sync,
        saves,
        toasts,
        /** Each time that progress came from elsewhere: whether it took the place of someone else's. */
        shown,
        user: () => user,
        /** Pages where nobody is signed in follow; the others stay. */
        signIn(next: User) {
          here.user = next
          become(next)
          for (const other of pages) if (other !== page && !other.user()) other.become(next)
        },
        signOut() {
          here.user = null
          for (const other of pages) other.become(null)
        },
        become,
        /** Ends the page without a farewell. */
        kill() {
          alive = false
          pages.delete(page)
          const held = holders.filter(holder => holder.page === page).map(({ key }) => key)
          holders = holders.filter(holder => holder.page !== page)
          held.forEach(next)
        },
        /** What the page sends with its last breath still goes out. */
        close() {
          sync.leave()
          after(1, page.kill)
        },
      }
      pages.add(page)
      const flush = () => {
        if (!alive) return
        saves.flush()
        after(30_000, flush)
      }
      after(3000, flush)
      // The site account's first report comes when its check-in is over.
      after(200, () => alive && sync.report())
      return page
    }

    return here
  }

  return Object.assign(world, {
    pass,
    join,
    copyOf,
    putCopy,
    dropCopy,
    freeze,
    device,
    now: () => now,
    close: server.close,
  })
}
