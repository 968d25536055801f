import { type Kept, makeKept } from './kept'

/** Milliseconds between this device's clock and the site's. */
const BEHIND = 'tv_behind'
/** A server tells the time in whole seconds, and its answer takes a while: smaller differences are none. */
const LEAST = 5000

/** The time by the site's servers, so that the changes of two devices can be put in order though one's clock is wrong. */
export function makeClock(kept: Kept, now: () => number) {
  const behind = () => Number(kept.read(BEHIND)) || 0
  return {
    now: () => now() + behind(),
    /** Takes over the `Date` header of an answer; a page from elsewhere can't read it. */
    hear(date: string | null) {
      const difference = Date.parse(date ?? '') - now()
      if (Math.abs(difference - behind()) < LEAST || Number.isNaN(difference)) return
      if (Math.abs(difference) < LEAST) kept.remove(BEHIND)
      else kept.write(BEHIND, String(difference))
    },
  }
}

export const clock = makeClock(
  makeKept(() => localStorage),
  Date.now,
)
