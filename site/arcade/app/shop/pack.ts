import { type Kept, readJson } from '../../../lib/kept'
import { isRecord } from '../../kit/basics/saved'

export const PREFIX = 'arcade.'
/** Keys that never leave the device: sign-ins, the owner's perks and tools, the sync's own notes. */
const SKIP = /^(acct|testServer|tesmarTab|giftTo|perks|_)/
const BEST = 'best.'
export const OWNED = 'shop.owned'

/** The player's progress as one cloud save. `rest` holds the stored texts as they are. */
export type SavePack = {
  v: 2
  /** When the newest change was made, in milliseconds. */
  t: number
  best: Record<string, number>
  owned: string[]
  rest: Record<string, string>
}

/** Stored texts by key, without the prefix. */
export type Progress = Map<string, string>

export const isSynced = (key: string) => !SKIP.test(key)
export const isBest = (key: string) => key.startsWith(BEST)
export const readItems = (value: unknown): string[] =>
  Array.isArray(value) ? value.filter(item => typeof item === 'string') : []

/** A score as it travels: whole, and 0 for anything that is none. */
export const readBest = (value: unknown) => {
  const score = Math.floor(Number(value))
  return score > 0 && score < Infinity ? score : 0
}

export const syncedKeys = (kept: Kept): string[] =>
  kept
    .keys()
    .filter(key => key.startsWith(PREFIX))
    .map(key => key.slice(PREFIX.length))
    .filter(isSynced)

export function buildPack(kept: Kept, t: number): SavePack {
  const pack: SavePack = { v: 2, t, best: {}, owned: readItems(readJson(kept.read(PREFIX + OWNED))), rest: {} }
  for (const key of syncedKeys(kept)) {
    const text = kept.read(PREFIX + key) ?? ''
    if (isBest(key)) {
      const score = readBest(readJson(text))
      if (score) pack.best[key.slice(BEST.length)] = score
    } else if (key !== OWNED) pack.rest[key] = text
  }
  return pack
}

/**
 * A server's copy, checked whole: null when it is no save pack. Keys that are not synced are left out, so a pack can't
 * reach the sign-in or the owner's perks.
 */
export function readPack(save: unknown): { v: unknown; t: number; progress: Progress } | null {
  const pack = typeof save === 'string' ? readJson(save) : save
  if (!isRecord(pack)) return null
  const { v, best, data, owned, rest } = pack
  const progress: Progress = new Map()
  const take = (texts: unknown) => {
    for (const [key, text] of Object.entries(isRecord(texts) ? texts : {})) {
      if (typeof text === 'string' && isSynced(key)) progress.set(key, text)
    }
  }
  if (v === 1 && isRecord(data)) take(data)
  else if (isRecord(best)) {
    take(rest)
    for (const [id, score] of Object.entries(best)) progress.set(BEST + id, String(readBest(score)))
    progress.set(OWNED, JSON.stringify(readItems(owned)))
  } else return null
  return { v, t: Number(pack.t) || 0, progress }
}

/** Puts the progress in place of the one that lies here: all of it, or nothing where the storage has no room. */
export function replaceProgress(kept: Kept, progress: Progress): boolean {
  const old: Progress = new Map(syncedKeys(kept).map(key => [key, kept.read(PREFIX + key) ?? '']))
  const put = (texts: Progress) => {
    for (const key of syncedKeys(kept)) kept.remove(PREFIX + key)
    return [...texts].every(([key, text]) => kept.write(PREFIX + key, text))
  }
  if (put(progress)) return true
  put(old)
  return false
}
