import type { Refusal, SentSave, TvApi } from '../../../acct/api'
import { type Kept, readJson } from '../../../lib/kept'
import type { Store } from '../../contract'
import {
  buildPack,
  isBest,
  isSynced,
  OWNED,
  PREFIX,
  type Progress,
  readBest,
  readItems,
  readPack,
  replaceProgress,
} from './pack'

/** From the last change to its cloud save, in milliseconds. */
const REST = 15_000
/** Characters; the server takes no save much larger. */
const LARGEST = 250_000

/** When the newest change was made, in milliseconds; it rises with every change. */
const TIME = `${PREFIX}_t`
/** The player, in lower case, whose progress lies here. */
const OWNER = `${PREFIX}_owner`
/** The time of the newest change of theirs that the server doesn't have; absent when it has them all. */
const UNSENT = `${PREFIX}_unsent`
/**
 * What a player changed while their own progress was still on its way here, one entry a key: "<time> <stored text>".
 * It goes on top of that progress. Without a name: what a guest played where a signed-out player's progress lies.
 */
const freshKey = (name: string) => `${PREFIX}_new/${name}/`
/** What a player bought on this device: theirs, whatever a server's copy says. */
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
  show(): void
}

/**
 * Keeps the arcade's progress and the player's cloud copy the same. Nothing goes up before the copy has come down once,
 * and changes are marked on the device until the server has them.
 */
export function makeSync({ kept, store, tv, user, now, after, show }: SyncParts) {
  /** The player whose cloud copy has come down on this page. */
  let settled = ''
  /** The player at the last report. */
  let last = ''
  /** Changes that have not been handed to the site account. */
  let dirty = false
  let stopTimer = () => {}
  let pulling: { name: string; done: Promise<void> } | undefined
  const started = now()

  const player = () => user()?.toLowerCase() ?? ''
  const owner = () => kept.read(OWNER) ?? ''
  const time = () => Number(kept.read(TIME)) || 0
  const unsent = () => Number(kept.read(UNSENT)) || 0
  const paidBy = (name: string) => readItems(readJson(kept.read(paidKey(name))))
  const ownedHere = () => readItems(readJson(kept.read(PREFIX + OWNED)))

  function nextTime(): number {
    const t = Math.max(now(), time() + 1)
    kept.write(TIME, String(t))
    return t
  }

  function pushLater() {
    stopTimer()
    stopTimer = after(REST, push)
  }

  // Changes

  const set = store.set
  store.set = (key, value) => {
    const before = kept.read(PREFIX + key)
    set(key, value)
    const text = kept.read(PREFIX + key)
    if (isSynced(key) && text !== null && text !== before) changed(key, text)
  }

  function changed(key: string, text: string) {
    const t = nextTime()
    const name = player()
    if (!name) {
      if (owner() && key !== OWNED) kept.write(freshKey('') + key, `${t} ${text}`)
      return
    }
    if (settled === name && owner() === name) {
      kept.write(UNSENT, String(t))
      kept.remove(freshKey(name) + key)
    } else if (key !== OWNED) kept.write(freshKey(name) + key, `${t} ${text}`)
    dirty = true
    pushLater()
  }

  /** Hands out what the buyer has paid for, though someone else may be signed in by now. */
  function give(item: string, buyer: string) {
    const name = buyer.toLowerCase()
    kept.write(paidKey(name), JSON.stringify([...new Set([...paidBy(name), item])]))
    if (name === player()) store.set(OWNED, [...new Set([...ownedHere(), item])])
  }

  // Up

  async function push(): Promise<void> {
    stopTimer()
    const site = tv()
    const name = player()
    if (!site?.user) return
    if (settled !== name) return pull()
    // Another tab has signed someone else in, and their progress lies here.
    if (owner() !== name) return
    const text = packed()
    if (text.length > LARGEST) return console.warn('arcade save too big for the cloud')
    dirty = false
    if (!(await site.cloudSave(text).catch(() => false)) && unsent()) dirty = true
  }

  const packed = () => JSON.stringify(buildPack(kept, time() || now()))

  function sent({ name, save }: SentSave) {
    const pack = readPack(save)
    if (pack && name === owner() && pack.t >= unsent()) kept.remove(UNSENT)
  }

  // Down

  function pull(): Promise<void> {
    const site = tv()
    const name = player()
    if (!site?.user) return Promise.resolve()
    if (pulling?.name !== name) {
      const begun = { name, done: load(site, name) }
      pulling = begun
      begun.done.finally(() => {
        if (pulling === begun) pulling = undefined
      })
    }
    return pulling!.done
  }

  async function load(site: NonNullable<ReturnType<typeof tv>>, name: string) {
    const copy = await site.cloudLoad().catch(() => null)
    if (player() !== name) return
    // No answer doesn't mean that there is no copy: ask again.
    if (!copy) return pushLater()
    // Another tab may have played on for them.
    keepForOwner(name)
    const pack = readPack(copy.save)
    const isOwner = owner() === name
    if (isOwner && copy.late) kept.write(UNSENT, String(nextTime()))
    const hasUnsent = isOwner && unsent() > 0
    if (!hasUnsent || !copy.known) {
      if (!pack) claim(name)
      else if (!take(pack, name)) return pushLater()
    }
    settled = name
    const isAllHere = addFresh(name, pack?.t ?? 0)
    if (!isAllHere || (pack && hasUnsent && !copy.known)) site.toast('Newer progress from another device was kept.')
    show()
    if (unsent() || (pack && pack.v !== 2)) await push()
  }

  /** Puts a cloud copy in place of what lies here; false when the storage has no room for it. */
  function take({ t, progress }: { t: number; progress: Progress }, name: string): boolean {
    const owned = readItems(readJson(progress.get(OWNED) ?? null))
    const all = [...new Set([...owned, ...paidBy(name)])]
    if (!replaceProgress(kept, new Map(progress).set(OWNED, JSON.stringify(all)))) return false
    kept.write(TIME, String(t || now()))
    kept.write(OWNER, name)
    if (all.length > owned.length) kept.write(UNSENT, String(nextTime()))
    else kept.remove(UNSENT)
    return true
  }

  /**
   * Without a cloud copy a guest's progress that lies here becomes the player's. What belongs to another player stays
   * theirs: it waits in their own cloud save.
   */
  function claim(name: string) {
    const left = owner()
    if (left && left !== name) {
      replaceProgress(kept, new Map(takeFresh('').map(({ key, text }) => [key, text])))
    }
    if (left !== name) {
      kept.write(PREFIX + OWNED, JSON.stringify(paidBy(name)))
      kept.write(`${PREFIX}theme`, '""')
    }
    kept.write(OWNER, name)
    kept.write(UNSENT, String(nextTime()))
  }

  /** The changes put by under a name; they are gone from there afterwards. */
  function takeFresh(name: string) {
    const start = freshKey(name)
    return kept
      .keys()
      .filter(entry => entry.startsWith(start))
      .map(entry => {
        const [, t, text] = kept.read(entry)?.match(/^(\S+) (.*)$/s) ?? []
        kept.remove(entry)
        return { key: entry.slice(start.length), t: Number(t), text: text ?? '' }
      })
  }

  /** False when something had to give way to newer progress. */
  function addFresh(name: string, copyTime: number) {
    let isLost = false
    takeFresh('')
    for (const { key, t, text } of takeFresh(name)) {
      const here = kept.read(PREFIX + key)
      if (text === here) continue
      if (isBest(key)) {
        if (readBest(readJson(text)) <= readBest(readJson(here))) continue
      } else if (here !== null && t < Math.min(started, copyTime)) {
        // Left by a closed page, and another device has played on since.
        isLost = true
        continue
      }
      kept.write(PREFIX + key, text)
      kept.write(UNSENT, String(nextTime()))
    }
    return !isLost
  }

  function refused({ name, save }: Refusal) {
    if (name !== player()) return
    stopTimer()
    dirty = false
    const pack = readPack(save)
    if (pack && take(pack, name)) show()
    tv()?.toast("That progress didn't count.")
  }

  /** Before the device goes from its owner to someone else, what they have not sent yet is put by for them. */
  function keepForOwner(next: string) {
    const left = owner()
    if (!left || left === next || !unsent()) return
    tv()?.cloudKeep(left, packed())
    kept.remove(UNSENT)
  }

  // What the page tells

  /** The site account has changed. */
  function report() {
    const name = player()
    keepForOwner(name)
    if (name === last) return
    last = name
    settled = ''
    dirty = false
    stopTimer()
    if (name) pull()
  }

  /** The page is hidden or left. */
  function leave() {
    if (dirty && settled === player()) push()
  }

  return { push, pull, give, report, refused, sent, leave }
}
