import { type Kept, readJson } from '../../../lib/kept'
import { isRecord } from '../../kit/basics/saved'

export const PREFIX = 'arcade.'
/** When a value was last changed, in milliseconds, under its key; then who did, where it wasn't for the owner of the rest. */
export const CHANGED = `${PREFIX}_at/`
/** Among a pack's texts: the times of their last changes by key. */
const TIMES = 'times'
/** Keys that never leave the device as they are: sign-ins, the owner's perks and tools, the sync's own notes. */
const SKIP = /^(acct|testServer|tesmarTab|giftTo|perks|_|times$)/
const BEST = 'best.'
export const OWNED = 'shop.owned'
/** Where it stands whose progress this device holds: the player's name in lower case. */
export const OWNER = `${PREFIX}_owner`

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
  return new Map(
    keys.map(stored => {
      const key = stored.slice(PREFIX.length)
      return [key, { text: kept.read(stored) ?? '', t: Number.parseInt(kept.read(CHANGED + key) ?? '', 10) || unknown }]
    }),
  )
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

/**
 * A server's copy, checked whole: null when it is no save pack. Keys that are not synced are left out, so a pack can't
 * reach the sign-in or the owner's perks. Values without a time count as changed at `unknown`.
 */
export function readPack(save: unknown, unknown = 0): { v: unknown; t: number; progress: Progress } | null {
  const pack = typeof save === 'string' ? readJson(save) : save
  if (!isRecord(pack)) return null
  const { v, best, data, owned, rest } = pack
  const progress: Progress = new Map()
  const take = (texts: unknown) => {
    if (!isRecord(texts)) return
    const noted = typeof texts[TIMES] === 'string' && readJson(texts[TIMES])
    const times = isRecord(noted) ? noted : {}
    for (const [key, text] of Object.entries(texts)) {
      if (typeof text === 'string' && isSynced(key)) progress.set(key, { text, t: Number(times[key]) || unknown })
    }
  }
  if (v === 1 && isRecord(data)) take(data)
  else if (isRecord(best)) {
    take(rest)
    for (const [id, score] of Object.entries(best)) progress.set(BEST + id, { text: String(readBest(score)), t: 0 })
    progress.set(OWNED, { text: JSON.stringify(readItems(owned)), t: 0 })
  } else return null
  return { v, t: Number(pack.t) || 0, progress }
}

/**
 * Lays progress over other progress of the same player: the later change of every value stays, the higher one of two
 * bests, and all items.
 */
export function layOver(under: Progress, over: Progress): Progress {
  const all: Progress = new Map(under)
  for (const [key, value] of over) {
    const other = under.get(key)
    if (key === OWNED) {
      const items = [...new Set([...itemsIn(other), ...itemsIn(value)])]
      all.set(key, { ...value, text: JSON.stringify(items) })
    } else if (isBest(key) ? bestIn(value) > bestIn(other) : value.t > (other?.t ?? 0)) all.set(key, value)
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
  const all = layOver(next.progress, before.progress)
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

/** Puts the progress in place of the one that lies here: all of it, or nothing where the storage has no room. */
export function replaceProgress(kept: Kept, progress: Progress): boolean {
  const old = readProgress(kept)
  const write = (key: string, text: string) => kept.read(key) === text || kept.write(key, text)
  const put = (next: Progress, before: Progress) => {
    for (const key of before.keys()) {
      if (next.has(key)) continue
      kept.remove(PREFIX + key)
      kept.remove(CHANGED + key)
    }
    return [...next].every(([key, { text, t }]) => {
      if (!t) kept.remove(CHANGED + key)
      return write(PREFIX + key, text) && (!t || write(CHANGED + key, String(t)))
    })
  }
  if (put(progress, old)) return true
  put(old, progress)
  return false
}
