/** Counts for each setup ("d1", "2p" …), saved under "stats": games won, lost and drawn unless a game counts otherwise. */
import type { Env } from '../../contract'
import { isRecord, record } from '../basics/saved'
import { makeRecord } from '../levels/records'

export type Tally = { w: number; l: number; d: number }

export const makeStats = (env: Env) => makeCounts<Tally>(env, { w: 0, l: 0, d: 0 })

/** `none` is the tally of a setup that was never played. */
export function makeCounts<Counts extends Record<string, number>>(env: Env, none: Counts) {
  const { value: all, change } = makeRecord(env, 'stats', (stored): Record<string, Counts> => {
    const entries = isRecord(stored) ? Object.entries(stored) : []
    return Object.fromEntries(entries.map(([k, counts]) => [k, record(counts, none)]))
  })
  const get = (k: string | number) => (all[k] ??= { ...none })
  const update = (k: string | number, edit: (counts: Record<keyof Counts, number>) => void) =>
    change(() => edit(get(k)))
  return {
    get,
    update,
    /** Counts one more. */
    add: (k: string | number, f: keyof Counts) =>
      update(k, counts => {
        counts[f]++
      }),
  }
}
