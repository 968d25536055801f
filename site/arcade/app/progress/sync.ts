import type { Refusal, SentSave, ServerCopy, TvApi } from '../../../acct/api'
import { type Kept, readJson, writeAll } from '../../../lib/kept'
import type { Store } from '../../contract'
import { GOLF_HOLES, GOLF_TOTAL, isJoined } from './join'
import {
  CHANGED,
  HOLDER,
  isSame,
  isSynced,
  joinProgress,
  joinSaves,
  LONG_AGO,
  makePack,
  OWNED,
  PREFIX,
  type Progress,
  readItems,
  readPack,
  readProgress,
  replaceProgress,
  type Value,
} from './pack'
import { makeUnsent } from './unsent'

/** From the last change to its cloud save, and from a look without an answer to the next one; in milliseconds. */
const REST = 15_000
/** Milliseconds after a look at the copy in which a page may save without another one. */
const FRESH = 60_000
/** From a change to a look, when half of that time is over; in milliseconds. */
const SOON = 300
/** Characters; the server takes no save much larger. */
const LARGEST = 250_000

/** When the newest change was made, in milliseconds; it rises with every change. */
const TIME = `${PREFIX}_t`
/** Becomes another text whenever the progress that lies here gives way to someone else's. */
export const HANDS = `${PREFIX}_hands`
/** What a player bought on this device: theirs, whatever a server's copy says. */
const paidKey = (name: string) => `${PREFIX}_paid/${name}`

export type SyncParts = {
  kept: Kept
  /** Its `set` is replaced, so that every write of the arcade is seen. */
  store: Store
  tv(): Pick<TvApi, 'user' | 'cloudSave' | 'cloudLoad' | 'toast'> | undefined
  /** The signed-in player's name, also while the site account is still loading. */
  user(): string | undefined
  now(): number
  online(): boolean
  /** Starts a one-shot timer and gives what stops it. */
  after(ms: number, act: () => void): () => void
  /** Shows progress that has come from elsewhere; `isOthers` when it took the place of someone else's. */
  show(isOthers: boolean): void
}

/**
 * Keeps the arcade's progress the same on all devices of a player. A device looks at the cloud copy before it writes,
 * and joins it with what lies here.
 */
export function makeSync({ kept, store, tv, user, now, online, after, show }: SyncParts) {
  const unsent = makeUnsent(kept)
  /** When this page last asked for the player's copy, and when it asked for the one that it has seen. */
  let asked = 0
  let seen = 0
  /** The player at the last report. */
  let last = ''
  /** Something has been changed on this page since its last save. */
  let dirty = false
  /** What a guest has changed in the open round, with the text from before. */
  const guests = new Map<string, Value & { before: string | null }>()
  let stopTimer = () => {}
  let meeting: { name: string; done: Promise<void> } | undefined

  const player = () => user()?.toLowerCase() ?? ''
  const holder = () => kept.read(HOLDER) ?? ''
  const time = () => Number(kept.read(TIME)) || 0
  const paidBy = (name: string) => readItems(readJson(kept.read(paidKey(name))))
  const ownedHere = () => readItems(readJson(kept.read(PREFIX + OWNED)))

  function meetLater() {
    stopTimer()
    stopTimer = after(REST, meet)
  }

  // Changes

  const set = store.set
  store.set = (key, value) => {
    if (!isSynced(key)) return set(key, value)
    const before = kept.read(PREFIX + key)
    const text = String(JSON.stringify(value))
    if (text === before) return
    // Later than every change that this device has seen, whatever its clock says.
    const t = Math.max(now(), time() + 1)
    const name = player()
    // What is played after a sign-out belongs to the player whose progress lies here, if they come back.
    const isHolders = !name || name === holder()
    const notes = new Map<string, string | null>([
      [TIME, String(t)],
      [CHANGED + key, isHolders ? String(t) : `${t} ${name}`],
    ])
    const note = (key: string, before: string | null, text: string) => {
      if (name || holder()) notes.set(...unsent.noteOf(name || holder(), key, t, before, text))
      else if (/^(best|save)\./.test(key)) {
        guests.set(key, { text, t, before: guests.has(key) ? guests.get(key)!.before : before })
      }
    }
    note(key, before, text)
    // The holes were stored with an earlier total, maybe another player's, but this one is worth nothing without them.
    const holes = key === GOLF_TOTAL && kept.read(PREFIX + GOLF_HOLES)
    if (holes) note(GOLF_HOLES, null, holes)
    // A value without its notes would be lost where it meets another one.
    if (!writeAll(kept, notes.set(PREFIX + key, text)) || !name) return
    dirty = true
    meetLater()
    if (now() - asked < FRESH / 2) return
    // A page that is closed may have no time for a look.
    asked = now()
    after(SOON, meet)
  }

  /**
   * What a guest has earned in the open round is the player's. A board or a setting counts as older than the player's own:
   * a guest's first moves must not take away a game of weeks.
   */
  function takeRound(name: string) {
    const own = unsent.of(name)
    for (const [key, { text, t, before }] of guests) {
      if (isJoined(key)) kept.write(...unsent.noteOf(name, key, t, before, text))
      else if (!own.has(key)) kept.write(...unsent.noteOf(name, key, LONG_AGO, before, text))
    }
    guests.clear()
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
    const begun = now()
    asked = begun
    const copy = await site.cloudLoad().catch(() => null)
    if (player() !== name) return
    // Without room the next change or the next look tries again.
    const joined = copy && takeCopy(name, copy)
    // No answer doesn't mean that there is no copy: nothing goes up unseen.
    if (!copy || copy.waiting) {
      if (unsent.of(name).size || holder() !== name) meetLater()
      return
    }
    if (!joined) return
    seen = begun
    if (joined.lacks) await send()
  }

  async function send() {
    const name = player()
    const text = JSON.stringify(makePack(holdersProgress(), time() || now()))
    if (text.length > LARGEST) return console.warn('arcade save too big for the cloud')
    dirty = false
    const answer = tv()!.cloudSave(text)
    unsent.settle(name, (_, { isChange }) => isChange)
    if (!(await answer.catch(() => false)) && unsent.of(name).size) dirty = true
  }

  function sent({ name, save }: SentSave) {
    const pack = readPack(save)
    if (pack) unsent.settle(name, (_, { t }) => t <= pack.t)
  }

  /**
   * Joins a server's copy with what this device has of the player, and with a save of theirs; nothing when the storage
   * has no room for it. A guest's progress gives way to a copy. A player without one takes over whatever lies here, but
   * no items and no theme.
   */
  function takeCopy(name: string, { save, t }: ServerCopy, mine?: string): { lacks: boolean } | undefined {
    const copy = readPack(save, asMilliseconds(t))
    const isHolder = holder() === name
    const fresh = unsent.of(name)
    const own = joinProgress(isHolder ? holdersProgress() : new Map(), readPack(mine)?.progress ?? new Map())
    // The owner's hand, a backup or an older version: all of it counts, but for what the player has done since.
    for (const key of copy?.undated ?? []) own.delete(key)
    const theirs = copy?.progress ?? (isHolder ? own : newAccount())
    // A guest's board stands where the player's last one is finished.
    for (const [key, change] of fresh) {
      const other = theirs.get(key)
      if (change.t === LONG_AGO && other?.text === 'null') change.t = other.t + 1
    }
    const all = joinProgress(joinProgress(theirs, fresh, !!copy), own)
    if (!put(name, all, copy)) return
    const gaveWay = unsent.settle(name, (key, { text }) => !isJoined(key) && text !== all.get(key)?.text)
    // Whoever came as a guest expects their own board.
    const isNews = (key: string) => key.startsWith('save.') && fresh.get(key)?.t !== LONG_AGO
    if (gaveWay.some(isNews)) tv()?.toast('Newer progress from another device was kept.')
    const lacks =
      copy?.v !== 2 || [...readProgress(kept)].some(([key, value]) => !isSame(key, value, copy.progress.get(key)))
    if (!lacks) unsent.settle(name)
    return { lacks }
  }

  /** What a new account takes over. */
  function newAccount(): Progress {
    const t = now()
    return readProgress(kept, LONG_AGO).set(OWNED, { text: '[]', t }).set('theme', { text: '""', t })
  }

  /** Makes this the progress that lies here, and the player's paid items with it; false without room. */
  function put(name: string, progress: Progress, copy: ReturnType<typeof readPack>): boolean {
    const isHolder = holder() === name
    const before = readProgress(kept)
    const items = [...new Set([...(isHolder ? ownedHere() : []), ...paidBy(name)])]
    const all = joinProgress(progress, new Map([[OWNED, { text: JSON.stringify(items), t: 0 }]]))
    const t = Math.max(time(), copy?.t ?? 0, ...[...all.values()].map(value => value.t))
    // A guest's progress gives way, but the open round goes on.
    const isOthers = !isHolder && !!copy && !!holder()
    const notes: Record<string, string> = { [HOLDER]: name, [TIME]: String(t) }
    if (isOthers) notes[HANDS] = `${now()} ${name}`
    if (!replaceProgress(kept, all, notes)) return false
    if (!isHolder || [...all].some(([key, value]) => !isSame(key, value, before.get(key)))) show(isOthers)
    return true
  }

  /** The progress of the player it belongs to, without what someone else has changed in it since. */
  function holdersProgress(): Progress {
    const isHolders = ([key]: [string, unknown]) => !kept.read(CHANGED + key)?.includes(' ')
    return new Map([...readProgress(kept, LONG_AGO)].filter(isHolders))
  }

  function refused({ name = player(), save, t, mine, outdated, gift }: Refusal) {
    if (name !== player()) return
    stopTimer()
    dirty = false
    // It was built on an older copy, or the server has something that is missing in it.
    if (outdated || (mine && !gift && joinSaves(mine, now(), { save: save as string, t }) !== mine)) {
      if (takeCopy(name, { save, t }, mine)?.lacks) send()
      return
    }
    const copy = readPack(save, t)
    if (copy) {
      unsent.settle(name)
      put(name, copy.progress, copy)
    }
    tv()?.toast("That progress didn't count.")
  }

  // What the page tells

  /** The site account has changed. */
  function report() {
    const name = player()
    if (name === last) return
    last = name
    asked = 0
    seen = 0
    dirty = false
    stopTimer()
    if (!name) return
    takeRound(name)
    meet()
  }

  /** The page is hidden or left. What isn't sent by then stays here for the next one. */
  function leave() {
    const name = player()
    if (!name || !unsent.of(name).size) return
    if (online() && holder() === name && now() - seen < FRESH) send()
    else meet()
  }

  return { meet, give, beginRound: () => guests.clear(), report, refused, sent, leave }
}

/** Some servers count in seconds. */
const asMilliseconds = (t: number) => (t < 1e11 ? 1000 * t : t)
