import { join } from 'node:path'
import { account } from './account'
import { type Action, type Actions, type Answer, type PlayerCall, refuse } from './action'
import { arcade } from './arcade'
import { accountOf, isOwner, login } from './login'
import { openStore } from './store'

export const AREAS = ['live', 'test'] as const
export type Area = (typeof AREAS)[number]

const SERVERS = { account, login, arcade }
export type ServerName = keyof typeof SERVERS

export type Question = {
  server: ServerName
  action: string
  area?: Area
  body?: Record<string, unknown>
  /** The network address that asks, and the pass that its browser holds. */
  from?: string
  pass?: string
}
export type Site = ReturnType<typeof openSite>

const FIVE_MINUTES = 300_000

/** Counts tries for five minutes each, in memory: a restart forgives. */
function countTries(now: () => number) {
  const tries = new Map<string, number[]>()
  return {
    tooMany(key: string, limit: number) {
      const since = now() - FIVE_MINUTES
      if (tries.size > 10_000) for (const [old, times] of tries) if (times.at(-1)! < since) tries.delete(old)
      const times = (tries.get(key) ?? []).filter(time => time > since)
      if (times.length < limit) times.push(now())
      else return true
      tries.set(key, times)
      return false
    },
    forget: (key: string) => tries.delete(key),
  }
}

function find(actions: Actions, name: string) {
  for (const who of ['anyone', 'players', 'owner'] as const) {
    const group = actions[who]
    if (group && Object.hasOwn(group, name)) return { who, run: group[name] as Action<PlayerCall> }
  }
  return undefined
}

/**
 * The site's servers without a network: `ask` answers one action. Data lies in the folder, one database for each area,
 * or in memory when no folder is given.
 */
export function openSite({ folder, now = Date.now }: { folder?: string; now?: () => number } = {}) {
  const open = (area: Area) => openStore(folder && join(folder, `${area}.db`))
  const areas = { live: open('live'), test: open('test') }
  const tries = countTries(now)

  function ask({ server, action, area = 'live', body = {}, from = '', pass = '' }: Question): Answer {
    const found = find(SERVERS[server], action)
    if (!found) return refuse(404, 'Unknown action.')
    const db = areas[area]
    return db.atomic(() => {
      const me = accountOf(db, body.name, body.token)
      if (found.who !== 'anyone' && !me) return refuse(403, 'Sign in again.')
      if (found.who === 'owner' && !isOwner(me)) return refuse(403, 'Only the owner may do that.')
      const key = (kind: string) => `${area} ${from} ${kind}`
      return found.run({
        db,
        me: me as PlayerCall['me'],
        body,
        now: now(),
        pass,
        tooMany: (kind, limit) => tries.tooMany(key(kind), limit),
        forget: kind => tries.forget(key(kind)),
      })
    })
  }

  function close() {
    for (const area of AREAS) areas[area].close()
  }

  return { areas, ask, close }
}
