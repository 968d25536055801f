/** What the player has won in a level pack. Records only ever improve, and a lost level writes nothing. */

import type { Env } from '../../contract'
import { clamp } from '../basics/number'
import { finite, isRecord, list, record, whole } from '../basics/saved'

const NAMES = { stars: 3, best: Number.MAX_SAFE_INTEGER }
type Prog = { done: number } & Record<keyof typeof NAMES, number[]>

/** For each level a number from 0, which means none; a hole, null or nonsense in the stored list is none as well. */
export function readList(value: unknown, count: number, most = NAMES.stars): number[] {
  const read = (entry: unknown) => (Number.isFinite(entry) ? Math.floor(entry as number) : 0)
  return list(value, count, entry => clamp(read(entry), 0, most))
}

/**
 * A saved record that the player improves; `value` stays the same object and follows what other devices and tabs
 * add; `change` first takes over what is stored by now. It gives whether the edit made a difference, and saves only then.
 *
 * What two devices have changed is joined by the names of the key and of the fields, the highest number winning.
 * `app/progress/join.ts` must know every record, and every field that counts something or is best when lowest.
 */
export function makeRecord<T extends object>(
  env: Pick<Env, 'load' | 'save' | 'onArrival'>,
  key: string,
  read: (stored: unknown) => T,
  write: (value: T) => unknown = value => value,
) {
  const value = read(env.load(key))
  let seen = JSON.stringify(env.load(key))
  function refresh() {
    const stored = env.load(key)
    const text = JSON.stringify(stored)
    // Nothing new is stored. Where nothing can be, the record lives on here.
    if (text === seen) return
    seen = text
    const next = read(stored)
    for (const name in value) if (!(name in next)) delete value[name]
    Object.assign(value, next)
  }
  env.onArrival?.(refresh)
  return {
    value,
    change(edit: () => void): boolean {
      refresh()
      const before = JSON.stringify(value)
      edit()
      if (JSON.stringify(value) === before) return false
      env.save(key, write(value))
      return true
    },
  }
}

/**
 * The progress record "prog": `done` is one more than the last level won, and beside it stands a list, by level, of the
 * most stars or of the fewest moves ("best").
 */
export function makeProg(env: Env, count: number, name: keyof typeof NAMES = 'stars') {
  const read = (value: unknown) => {
    const stored = record(value, { done: 0 } as Record<string, unknown>)
    const [done] = readList([stored.done], 1, count)
    return { ...stored, done, [name]: readList(stored[name], count, NAMES[name]) } as Prog
  }
  // No moves at all would be the best of all.
  const write = (prog: Prog) => (name === 'best' ? { ...prog, best: prog.best.map(moves => moves || null) } : prog)
  const { value: prog, change } = makeRecord(env, 'prog', read, write)
  return {
    /** The level that comes next on the way through the pack. */
    next: () => Math.min(prog.done, count - 1),
    cleared: (i: number) => i < prog.done,
    open: (i: number) => i <= prog.done || env.perks.unlockAll,
    /** Stars or moves; 0 when the level was never won. */
    of: (i: number) => prog[name][i],
    win: (i: number, value: number) =>
      change(() => {
        const old = prog[name][i]
        if (name === 'stars' ? value > old : !old || value < old) prog[name][i] = value
        prog.done = Math.max(prog.done, i + 1)
      }),
  }
}

/** How a list with gaps is stored: what there is, under the number of its level. */
export const byLevel = (list: readonly unknown[]) =>
  Object.fromEntries(list.flatMap((entry, i) => (entry ? [[i, entry]] : [])))

/** The most stars and the fewest moves that a level was ever cleared with, maybe in two attempts. */
export type Best = { stars: number; moves: number }

/** The record "progress": a `Best` under the number of every level that was cleared. */
export function makeBests(env: Env, count: number) {
  const read = (stored: unknown) =>
    Array.from({ length: count }, (_, i): Best | undefined => {
      const best = isRecord(stored) && stored[i]
      const moves = isRecord(best) ? whole(best.moves, 0) : 0
      return moves ? { stars: whole((best as Best).stars, 1, 1, 3), moves } : undefined
    })
  const { value: bests, change } = makeRecord(env, 'progress', read, byLevel)
  return {
    bests,
    win: (i: number, stars: number, moves: number) =>
      change(() => {
        const old = bests[i]
        bests[i] = { stars: Math.max(stars, old?.stars ?? 0), moves: Math.min(moves, old?.moves ?? moves) }
      }),
  }
}

/** One number that only ever improves: the highest, or the lowest above 0. Kept under `key`; 0 while there is none. */
export function makeBest(env: Env, key: string, better: 'highest' | 'lowest' = 'highest') {
  const read = (stored: unknown) => ({ value: finite(stored, 0, 0) })
  const { value: best, change } = makeRecord(env, key, read, ({ value }) => value)
  return {
    get value() {
      return best.value
    },
    /** Keeps the number if it is a new best, and tells so. */
    beat: (n: number) =>
      change(() => {
        const isBetter = !best.value || (better === 'highest' ? n > best.value : n < best.value)
        if (n > 0 && isBetter) best.value = n
      }),
  }
}

/** The highest number for each level or choice, kept as one list under `key`; 0 where there is none. */
export function makeBestList(env: Env, key: string, count: number, most = Number.MAX_SAFE_INTEGER) {
  const { value: values, change } = makeRecord(env, key, stored => readList(stored, count, most))
  return {
    values,
    /** Keeps the number if it is a new best. */
    beat: (i: number, n: number) =>
      change(() => {
        values[i] = Math.max(values[i], n)
      }),
  }
}
