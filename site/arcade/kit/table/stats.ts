/** Games won, lost and drawn, one tally for each setup ("d1", "2p" …), saved under "stats". */
import type { Env } from '../../contract'
import { isRecord, record } from '../basics/saved'

export type Tally = { w: number; l: number; d: number }
export type Stats = ReturnType<typeof makeStats>

const NONE: Tally = { w: 0, l: 0, d: 0 }

export function makeStats(env: Env) {
  const stored = env.load('stats')
  const entries = isRecord(stored) ? Object.entries(stored) : []
  const all: Record<string, Tally> = Object.fromEntries(entries.map(([k, tally]) => [k, record(tally, NONE)]))
  const get = (k: string) => (all[k] ??= { ...NONE })
  return {
    all,
    get,
    add(k: string, f: keyof Tally) {
      get(k)[f]++
      env.save('stats', all)
    },
  }
}
