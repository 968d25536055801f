/** What the player has won in a level pack. Records only ever improve, and a lost level writes nothing. */
import type { Env } from '../../contract'
import { list, record } from '../basics/saved'

const NAMES = { stars: 3, best: Number.MAX_SAFE_INTEGER }

/** For each level a number from 0, which means none; a hole, null or nonsense in the stored list is none as well. */
export function readList(value: unknown, count: number, most = NAMES.stars): number[] {
  const read = (entry: unknown) => (Number.isFinite(entry) ? Math.floor(entry as number) : 0)
  return list(value, count, entry => Math.max(0, Math.min(most, read(entry))))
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
