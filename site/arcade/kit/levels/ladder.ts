/** A ladder of levels, rivals or songs that open one after the other; how many are open is saved. */
import type { Env } from '../../contract'
import { clamp } from '../basics/number'
import { makeBest } from './records'

export type LadderRules = {
  /** The stored number's name; "unlocked" unless given. */
  key?: string
  /** The stored number stands still while a pass or the owner's switch opens everything. */
  passStops?: true
}

export function makeLadder(env: Env, length: number, { key = 'unlocked', passStops }: LadderRules = {}) {
  const best = makeBest(env, key)
  const earned = () => clamp(Math.floor(best.value), 1, length)
  return {
    /** How many entries are open now. A game that settles this once a round asks once, in `create`. */
    open: () => (env.perks.unlockAll ? length : earned()),

    /** The player has come as far as to have `count` entries open. */
    reach(count: number) {
      const now = Math.min(length, count)
      if (now > earned() && !(passStops && env.perks.unlockAll)) best.beat(now)
    },
  }
}
