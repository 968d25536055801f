/** Counts for each setup ("d1", "2p" …), saved under "stats": games won, lost and drawn unless a game counts otherwise. */
import type { Env } from '../../contract'
import { isRecord, record } from '../basics/saved'

export type Tally = { w: number; l: number; d: number }

export const makeStats = (env: Env) => makeCounts<Tally>(env, { w: 0, l: 0, d: 0 })

/** `none` is the tally of a setup that was never played. */
export function makeCounts<Counts extends Record<string, number>>(env: Env, none: Counts) {
  const stored = env.load('stats')
  const entries = isRecord(stored) ? Object.entries(stored) : []
  const all: Record<string, Counts> = Object.fromEntries(entries.map(([k, counts]) => [k, record(counts, none)]))
  const get = (k: string | number) => (all[k] ??= { ...none })
  const save = () => env.save('stats', all)
  return {
    get,
    save,
    /** Counts one more and saves. */
    add(k: string | number, f: keyof Counts) {
      const counts: Record<keyof Counts, number> = get(k)
      counts[f]++
      save()
    },
  }
}
