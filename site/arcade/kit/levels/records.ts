/** What the player has won in a level pack. Records only ever improve, and a lost level writes nothing. */

import type { Env } from '../../contract'
import { clamp } from '../basics/number'
import { finite, isRecord, list, record, whole } from '../basics/saved'

const NAMES = { stars: 3, best: Number.MAX_SAFE_INTEGER }

/** For each level a number from 0, which means none; a hole, null or nonsense in the stored list is none as well. */
export function readList(value: unknown, count: number, most = NAMES.stars): number[] {
  const read = (entry: unknown) => (Number.isFinite(entry) ? Math.floor(entry as number) : 0)
  return list(value, count, entry => clamp(read(entry), 0, most))
}

/**
 * The progress record "prog": `done` is one more than the last level won, and beside it stands a list, by level, of the
 * most stars or of the fewest moves ("best").
 */
export function makeProg(env: Env, count: number, name: keyof typeof NAMES = 'stars') {
  const stored = record(env.load('prog'), { done: 0 } as Record<string, unknown>)
  let [done] = readList([stored.done], 1, count)
  const values = readList(stored[name], count, NAMES[name])
  return {
    /** The level that comes next on the way through the pack. */
    next: () => Math.min(done, count - 1),
    cleared: (i: number) => i < done,
    open: (i: number) => i <= done || env.perks.unlockAll,
    /** Stars or moves; 0 when the level was never won. */
    of: (i: number) => values[i],
    win(i: number, value: number) {
      const better = name === 'stars' ? value > values[i] : !values[i] || value < values[i]
      if (better) values[i] = value
      done = Math.max(done, i + 1)
      env.save('prog', { ...stored, done, [name]: values })
    },
  }
}

/** The most stars and the fewest moves that a level was ever cleared with, maybe in two attempts. */
export type Best = { stars: number; moves: number }

/** The record "progress": a `Best` under the number of every level that was cleared. */
export function makeBests(env: Env, count: number) {
  const stored = env.load('progress')
  const bests = Array.from({ length: count }, (_, i): Best | undefined => {
    const best = isRecord(stored) && stored[i]
    const moves = isRecord(best) ? whole(best.moves, 0) : 0
    return moves ? { stars: whole((best as Best).stars, 1, 1, 3), moves } : undefined
  })
  return {
    bests,
    win(i: number, stars: number, moves: number) {
      const old = bests[i]
      if (old && stars <= old.stars && moves >= old.moves) return
      bests[i] = { stars: Math.max(stars, old?.stars ?? 0), moves: Math.min(moves, old?.moves ?? moves) }
      env.save('progress', Object.fromEntries(bests.flatMap((best, i) => (best ? [[i, best]] : []))))
    },
  }
}

/** One number that only ever improves: the highest, or the lowest above 0. Kept under `key`; 0 while there is none. */
export function makeBest(env: Env, key: string, better: 'highest' | 'lowest' = 'highest') {
  const read = () => finite(env.load(key), 0, 0)
  const best = {
    value: read(),
    /** Keeps the number if it is a new best, and tells so. */
    beat(n: number): boolean {
      // Another device may have brought a better one.
      best.value = read()
      if (n <= 0 || (best.value > 0 && (better === 'highest' ? n <= best.value : n >= best.value))) return false
      best.value = n
      env.save(key, n)
      return true
    },
  }
  return best
}

/** The highest number for each level or choice, kept as one list under `key`; 0 where there is none. */
export function makeBestList(env: Env, key: string, count: number, most = Number.MAX_SAFE_INTEGER) {
  const values = readList(env.load(key), count, most)
  return {
    values,
    /** Keeps the number if it is a new best. */
    beat(i: number, n: number) {
      if (n <= values[i]) return
      values[i] = n
      env.save(key, values)
    },
  }
}
