import { type Kept, readJson, writeAll } from '../../../lib/kept'
import { isRecord } from '../../kit/basics/saved'
import { dropOutdated, isJoined, join } from './join'

export const PREFIX = 'arcade.'
/** Under each key, when its value was last changed: `<time>`, or `<time> <player>` where that wasn't the holder. */
export const CHANGED = `${PREFIX}_at/`
/** Among a pack's texts: the times of their last changes by key. */
const TIMES = 'times'
/** Keys that never leave the device as they are: sign-ins, the owner's perks and tools, the sync's own notes. */
const SKIP = /^(acct|testServer|tesmarTab|giftTo|perks|_|times$)/
const BEST = 'best.'
export const OWNED = 'shop.owned'
/** Where it stands whose progress this device holds: the player's name in lower case. */
export const HOLDER = `${PREFIX}_owner`

/** The player's progress as one cloud save. `rest` holds the stored texts as they are. */
export type SavePack = {
  v: 2
  /** When the newest change was made, in milliseconds. */
  t: number
  best: Record<string, number>
  owned: string[]
  rest: Record<string, string>
}

/** A stored text and when it was last changed; 0 where nobody noted it. */
export type Value = { text: string; t: number }
/** The time of a change that was made before times were noted: older than any other, but a change. */
export const LONG_AGO = 1
/** Stored values by key, without the prefix. */
export type Progress = Map<string, Value>

export const isSynced = (key: string) => !SKIP.test(key)
const isBest = (key: string) => key.startsWith(BEST)
export const readItems = (value: unknown): string[] =>
  Array.isArray(value) ? value.filter(item => typeof item === 'string') : []
const itemsIn = (value: Value | undefined) => readItems(readJson(value?.text ?? null))

/** A score as it travels: whole, and 0 for anything that is none. */
const readBest = (value: unknown) => {
  const score = Math.floor(Number(value))
  return score > 0 && score < Infinity ? score : 0
}
const bestIn = (value: Value | undefined) => readBest(readJson(value?.text ?? null))

/** Whether two devices would take these for the same. */
export const isSame = (key: string, a: Value | undefined, b: Value | undefined) =>
  isBest(key) ? bestIn(a) === bestIn(b) : a?.text === b?.text

/** What lies on this device; values without a time count as changed at `unknown`. */
export function readProgress(kept: Kept, unknown = 0): Progress {
  const keys = kept.keys().filter(key => key.startsWith(PREFIX) && isSynced(key.slice(PREFIX.length)))
  const values = keys.map(stored => {
    const key = stored.slice(PREFIX.length)
    const t = Number.parseInt(kept.read(CHANGED + key) ?? '', 10) || unknown
    return [key, { text: kept.read(stored) ?? '', t }] as const
  })
  return dropOutdated(new Map(values))
}

export function makePack(progress: Progress, t: number): SavePack {
  const pack: SavePack = { v: 2, t, best: {}, owned: itemsIn(progress.get(OWNED)), rest: {} }
  const times: Record<string, number> = {}
  for (const [key, value] of progress) {
    if (isBest(key)) {
      const score = bestIn(value)
      if (score) pack.best[key.slice(BEST.length)] = score
    } else if (key !== OWNED) {
      pack.rest[key] = value.text
      if (value.t) times[key] = value.t
    }
  }
  if (Object.keys(times).length) pack.rest[TIMES] = JSON.stringify(times)
  return pack
}

export type ReadPack = {
  v: unknown
  t: number
  progress: Progress
  /** Keys of the texts without a time: no device of this version has changed them. */
  undated: string[]
}

/**
 * A server's copy, checked whole: null when it is no save pack. Keys that are not synced are left out, so a pack can't
 * reach the sign-in or the owner's perks. Values without a time count as changed at `unknown`.
 */
export function readPack(save: unknown, unknown = 0): ReadPack | null {
  const pack = typeof save === 'string' ? readJson(save) : save
  if (!isRecord(pack)) return null
  const { v, best, data, owned, rest } = pack
  const progress: Progress = new Map()
  const undated: string[] = []
  const take = (texts: unknown) => {
    if (!isRecord(texts)) return
    const noted = typeof texts[TIMES] === 'string' && readJson(texts[TIMES])
    const times = isRecord(noted) ? noted : {}
    for (const [key, text] of Object.entries(texts)) {
      if (typeof text !== 'string' || !isSynced(key)) continue
      const t = Number(times[key]) || 0
      if (!t) undated.push(key)
      progress.set(key, { text, t: t || unknown })
    }
  }
  if (v === 1 && isRecord(data)) take(data)
  else if (isRecord(best)) {
    take(rest)
    for (const [id, score] of Object.entries(best)) progress.set(BEST + id, { text: String(readBest(score)), t: 0 })
    progress.set(OWNED, { text: JSON.stringify(readItems(owned)), t: 0 })
  } else return null
  return { v, t: Number(pack.t) || 0, progress: dropOutdated(progress), undated }
}

/** One of two changed values, or both in one: whole values go by the later change, records are joined. */
function joinValue(key: string, theirs: Value, mine: Value, adds: boolean): Value {
  const isLater = mine.t > theirs.t
  if (!isJoined(key)) return isLater ? mine : theirs
  const t = Math.max(mine.t, theirs.t)
  if (!adds && mine.text === theirs.text) return { ...theirs, t }
  const all = join(key, readJson(theirs.text), readJson(mine.text), { adds, isLater })
  return { text: JSON.stringify(all), t }
}

/** Joins two states of one player's progress. With `adds`, the changes in `mine` are added to what is there. */
export function joinProgress(theirs: Progress, mine: Map<string, Value & { isChange?: boolean }>, adds = false) {
  const all: Progress = new Map(theirs)
  for (const [key, { text, t, isChange }] of mine) {
    const other = all.get(key)
    all.set(key, other ? joinValue(key, other, { text, t }, adds && !!isChange) : { text, t })
  }
  return all
}

/** Whether a save tells when its values were changed; a tab of an older version sends them without. */
export function hasTimes(save: string | null): boolean {
  const pack = readJson(save)
  return isRecord(pack) && isRecord(pack.rest) && TIMES in pack.rest
}

/** A save that goes in the place of an older copy takes along what its device didn't know yet. */
export function joinSaves(save: string, now: number, old?: { save: string | null; t: number }): string {
  const next = readPack(save, now)
  const before = readPack(old?.save, old?.t)
  if (!next || !before) return save
  const all = joinProgress(next.progress, before.progress)
  const isWhole = [...all].every(([key, value]) => isSame(key, value, next.progress.get(key)))
  return isWhole ? save : JSON.stringify(makePack(all, Math.max(next.t, before.t)))
}

/** A pack whose values all count as changed when it arrives, also where it was saved long ago. */
export function renewSave(save: string): string {
  const pack = readPack(save)
  if (!pack) return save
  const progress = [...pack.progress].map(([key, { text }]) => [key, { text, t: 0 }] as const)
  return JSON.stringify(makePack(new Map(progress), pack.t))
}

/**
 * Puts the progress in place of the one that lies here, and these notes with it: all, or nothing where the storage has
 * no room.
 */
export function replaceProgress(kept: Kept, progress: Progress, notes: Record<string, string> = {}): boolean {
  const changes = new Map<string, string | null>()
  for (const key of readProgress(kept).keys()) changes.set(PREFIX + key, null).set(CHANGED + key, null)
  for (const [key, { text, t }] of progress) changes.set(PREFIX + key, text).set(CHANGED + key, t ? String(t) : null)
  for (const [key, text] of Object.entries(notes)) changes.set(key, text)
  return writeAll(kept, changes)
}
