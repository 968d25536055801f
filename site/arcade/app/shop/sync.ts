import type { Refusal, SentSave, ServerCopy, TvApi } from '../../../acct/api'
import { type Kept, readJson } from '../../../lib/kept'
import type { Store } from '../../contract'
import { isWhole, joinChange } from './join'
import {
  CHANGED,
  isSame,
  isSynced,
  joinSaves,
  LONG_AGO,
  layOver,
  makePack,
  OWNED,
  OWNER,
  PREFIX,
  type Progress,
  readItems,
  readPack,
  readProgress,
  replaceProgress,
  type Value,
} from './pack'

/** From the last change to its cloud save, in milliseconds. */
const REST = 15_000
/** From the first change after a long rest to a look at the copy, in milliseconds. */
const SOON = 300
/** Milliseconds after a look at the copy in which another device has hardly saved. */
const FRESH = 60_000
/** Characters; the server takes no save much larger. */
const LARGEST = 250_000

/** When the newest change was made, in milliseconds; it rises with every change. */
const TIME = `${PREFIX}_t`
/** The time from which on the server doesn't have the changes made here; absent when it has them all. */
const UNSENT = `${PREFIX}_unsent`
/**
 * What a player changed that is neither in the progress that lies here nor on the server, one entry a key: "<time> <stored
 * text>". It was left unsent when someone else signed in, or made while their own progress was still on its way.
 */
const freshKey = (name: string) => `${PREFIX}_new/${name}/`
/** What a player bought on this device: theirs, whatever a server's copy says. */
/** What the server had of a value that was changed here since; empty for none. */
const BASE = `${PREFIX}_base/`
const paidKey = (name: string) => `${PREFIX}_paid/${name}`

export type SyncParts = {
  kept: Kept
  /** Its `set` is replaced, so that every write of the arcade is seen. */
  store: Store
  tv(): Pick<TvApi, 'user' | 'cloudSave' | 'cloudLoad' | 'cloudKeep' | 'toast'> | undefined
  /** The signed-in player's name, also while the site account is still loading. */
  user(): string | undefined
  now(): number
  /** Starts a one-shot timer and gives what stops it. */
  after(ms: number, act: () => void): () => void
  /** Shows progress that has come from elsewhere. */
  show(isOther: boolean): void
}

/**
 * Keeps the arcade's progress the same on all devices of a player. A device looks at the cloud copy before it writes,
 * and joins it with what lies here: value by value the later change stays.
 */
export function makeSync({ kept, store, tv, user, now, after, show }: SyncParts) {
  /** The player whose cloud copy has come down on this page. */
  let settled = ''
  /** When this page last asked for the copy. */
  let looked = 0
  /** The player at the last report. */
  let last = ''
  /** Changes of this page that have not been handed to the site account. */
  let dirty = false
  let stopTimer = () => {}
  let meeting: { name: string; done: Promise<void> } | undefined

  const player = () => user()?.toLowerCase() ?? ''
  const owner = () => kept.read(OWNER) ?? ''
  const time = () => Number(kept.read(TIME)) || 0
  const unsent = () => Number(kept.read(UNSENT)) || 0
  const paidBy = (name: string) => readItems(readJson(kept.read(paidKey(name))))
  const ownedHere = () => readItems(readJson(kept.read(PREFIX + OWNED)))
  const items = (list: string[]): Progress => new Map([[OWNED, { text: JSON.stringify(list), t: 0 }]])

  function meetLater(ms = REST) {
    stopTimer()
    stopTimer = after(ms, meet)
  }

  // Changes

  const set = store.set
  store.set = (key, value) => {
    const before = kept.read(PREFIX + key)
    set(key, value)
    const text = kept.read(PREFIX + key)
    if (!isSynced(key) || text === null || text === before) return
    if (kept.read(BASE + key) === null) kept.write(BASE + key, before ?? '')
    changed(key, text)
  }

  function changed(key: string, text: string) {
    // Later than every change that this device has seen, whatever its clock says.
    const t = Math.max(now(), time() + 1, (Number.parseInt(kept.read(CHANGED + key) ?? '', 10) || 0) + 1)
    const name = player()
    // What is played after a sign-out belongs to the player whose progress lies here, if they come back.
    const isOwners = !name || name === owner()
    kept.write(TIME, String(t))
    kept.write(CHANGED + key, isOwners ? String(t) : `${t} ${name}`)
    if (!isOwners) {
      if (key !== OWNED) kept.write(freshKey(name) + key, `${t} ${text}`)
    } else if (!unsent()) kept.write(UNSENT, String(t))
    if (!name) return
    dirty = true
    // A page that is closed sends what it has: by then it must know what another device did in the meantime.
    meetLater(settled === name && now() - looked > FRESH ? SOON : REST)
  }

  /** Hands out what the buyer has paid for, though someone else may be signed in by now. */
  function give(item: string, buyer: string) {
    const name = buyer.toLowerCase()
    kept.write(paidKey(name), JSON.stringify([...new Set([...paidBy(name), item])]))
    if (name === player()) store.set(OWNED, [...new Set([...ownedHere(), item])])
  }

  // Up and down

  /** Brings this device and the cloud copy together, with all that was changed until now. */
  function meet(): Promise<void> {
    const site = tv()
    const name = player()
    if (!site?.user) return Promise.resolve()
    // What is under way may have packed its save before the last change.
    if (meeting?.name === name) return dirty ? meeting.done.then(() => (dirty ? meet() : undefined)) : meeting.done
    stopTimer()
    const begun = { name, done: lookAndSend(site, name) }
    meeting = begun
    begun.done.finally(() => {
      if (meeting === begun) meeting = undefined
    })
    return begun.done
  }

  async function lookAndSend(site: NonNullable<ReturnType<typeof tv>>, name: string) {
    looked = now()
    const copy = await site.cloudLoad().catch(() => null)
    if (player() !== name) return
    if (!copy) {
      // No answer doesn't mean that there is no copy. The site account looks at it before a kept save goes up.
      if (settled !== name) return meetLater()
      const text = packed()
      if (unsent() && owner() === name && text.length <= LARGEST) site.cloudKeep(text)
      return
    }
    // Without room the next change or the next look tries again.
    if (!join(name, copy)) return
    settled = name
    if (unsent()) await send()
  }

  const packed = () => JSON.stringify(makePack(ownersProgress(), time() || now()))

  async function send() {
    const text = packed()
    if (text.length > LARGEST) return console.warn('arcade save too big for the cloud')
    dirty = false
    const isTaken = await tv()!
      .cloudSave(text)
      .catch(() => false)
    if (!isTaken && unsent()) dirty = true
  }

  /** The server has this save: only what was changed after its time is still unsent. */
  function sent({ name, save }: SentSave) {
    const pack = readPack(save)
    if (!pack || name !== owner() || pack.t < unsent()) return
    rebase(pack.progress)
    if (pack.t < time()) kept.write(UNSENT, String(pack.t + 1))
    else kept.remove(UNSENT)
  }

  /**
   * Joins a server's copy with what this device has of the player; false when the storage has no room for it. A guest's
   * progress gives way to a copy. A player without one takes over whatever lies here, but no items and no theme.
   */
  function join(name: string, { save, t, waiting }: ServerCopy & { waiting?: boolean }, mine?: string): boolean {
    // Another tab may have played on for them.
    leaveTo(name)
    const isOwner = owner() === name
    const from = isOwner ? unsent() : 0
    // A copy without times of its own is as new as its arrival, and newer than all that went up from here.
    const copy = readPack(save, Math.max(t, isOwner ? (from || time() + 1) - 1 : 0))
    const fresh = freshOf(name)
    const here: Progress = isOwner ? ownersProgress() : new Map()
    const own = layOver(layOver(here, readPack(mine)?.progress ?? new Map()), fresh)
    const base = copy?.progress ?? (isOwner ? own : newAccount())
    const all = layOver(base, own)
    if (copy && isOwner) for (const [key, value] of joined(own, copy.progress)) all.set(key, value)
    if (!put(name, all, copy)) return false
    // A save that still waits here is no server's.
    if (!waiting) rebase(copy?.progress)

    for (const key of fresh.keys()) kept.remove(freshKey(name) + key)
    const gaveWay = ([key, value]: [string, Value]) =>
      key.startsWith('save.') && !isSame(key, value, all.get(key)) && (fresh.has(key) || (from && value.t >= from))
    if ([...own].some(gaveWay)) tv()?.toast('Newer progress from another device was kept.')
    return true
  }

  /** Records that were changed here and there: both changes stay. */
  function joined(mine: Progress, theirs: Progress): Progress {
    const all: Progress = new Map()
    for (const [key, value] of mine) {
      const base = kept.read(BASE + key)
      const other = theirs.get(key)
      if (
        base === null ||
        !other ||
        !key.startsWith('save.') ||
        isWhole(key) ||
        other.text === value.text ||
        other.text === base
      )
        continue
      const text = JSON.stringify(joinChange(readJson(base || null), readJson(value.text), readJson(other.text)))
      all.set(key, { text, t: Math.max(value.t, other.t) + (text === other.text ? 0 : 1) })
    }
    return all
  }

  /** From now on changes count from what the server has. */
  function rebase(server: Progress | undefined) {
    for (const entry of kept.keys()) {
      if (!entry.startsWith(BASE)) continue
      const key = entry.slice(BASE.length)
      const text = server?.get(key)?.text ?? ''
      if (text === (kept.read(PREFIX + key) ?? '')) kept.remove(entry)
      else kept.write(entry, text)
    }
  }

  /** What a new account takes over. */
  function newAccount(): Progress {
    const t = now()
    return readProgress(kept, LONG_AGO).set(OWNED, { text: '[]', t }).set('theme', { text: '""', t })
  }

  /** Makes this the progress that lies here, the player's paid items with it, and notes what the copy lacks of it. */
  function put(name: string, progress: Progress, copy: ReturnType<typeof readPack>): boolean {
    const isOwner = owner() === name
    const isOther = !isOwner && owner() !== ''
    const here = readProgress(kept)
    const all = layOver(progress, items([...(isOwner ? ownedHere() : []), ...paidBy(name)]))
    if (!replaceProgress(kept, all)) return false
    kept.write(OWNER, name)
    const seen = Math.max(copy?.t || now(), isOwner ? time() : 0)
    const missing = [...all]
      .filter(([key, value]) => !isSame(key, value, copy?.progress.get(key)))
      .map(([, { t }]) => t)
    if (missing.length || copy?.v !== 2) {
      // The next save gets a time of its own, so that its arrival can be told from that of an older one.
      kept.write(UNSENT, String(Math.max(1, Math.min(seen, ...missing))))
      kept.write(TIME, String(Math.max(seen, ...missing) + 1))
    } else {
      kept.remove(UNSENT)
      kept.write(TIME, String(seen))
    }
    if (!isOwner || [...all].some(([key, value]) => !isSame(key, value, here.get(key)))) show(isOther)
    return true
  }

  /** The progress of the player it belongs to, without what someone else has changed in it since. */
  function ownersProgress(): Progress {
    const isOwners = ([key]: [string, Value]) => !kept.read(CHANGED + key)?.includes(' ')
    return new Map([...readProgress(kept, unsent() || LONG_AGO)].filter(isOwners))
  }

  /** What was put by for a player until their own progress is here. */
  function freshOf(name: string): Progress {
    const start = freshKey(name)
    const entries = kept.keys().filter(entry => entry.startsWith(start))
    return new Map(
      entries.map(entry => {
        const [, t, text = ''] = kept.read(entry)?.match(/^(\S+) (.*)$/s) ?? []
        return [entry.slice(start.length), { text, t: Number(t) || 0 }]
      }),
    )
  }

  function refused({ name, save, t, mine, outdated, gift }: Refusal) {
    if (name !== player()) return
    stopTimer()
    dirty = false
    if (outdated || (!gift && joinSaves(mine, now(), { save: save as string, t }) !== mine)) {
      if (join(name, { save, t }, mine) && settled === name && unsent()) send()
      return
    }
    const copy = readPack(save, t)
    if (copy) {
      leaveTo(name)
      put(name, copy.progress, copy)
    }
    tv()?.toast("That progress didn't count.")
  }

  /** Before the device goes from its owner to someone else, what they have not sent yet is put by for them. */
  function leaveTo(next: string) {
    const left = owner()
    const from = unsent()
    if (!left || !next || left === next || !from) return
    for (const [key, { text, t }] of ownersProgress()) {
      if (t >= from && key !== OWNED) kept.write(freshKey(left) + key, `${t} ${text}`)
    }
    kept.remove(UNSENT)
  }

  // What the page tells

  /** The site account has changed. */
  function report() {
    const name = player()
    leaveTo(name)
    if (name === last) return
    last = name
    settled = ''
    dirty = false
    stopTimer()
    if (name) meet()
  }

  /** The page is hidden or left: there may be no time for a look at the copy. */
  function leave() {
    const name = player()
    if (dirty && unsent() && name && settled === name && owner() === name) send()
  }

  return { meet, give, report, refused, sent, leave }
}
