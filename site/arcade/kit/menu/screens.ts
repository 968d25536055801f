/**
 * The screens of a game: which one shows, since when, and what the player holds there. `go` is the one door between
 * them, and everything held is let go in it: a press on a tile never ends as a swipe on the fresh level, and an arrow
 * still down from the last level never walks into the next. Call `step` in `update`, and ask `hears` first in `key`.
 */
import type { Env, KeyInfo } from '../../contract'
import type { Point } from '../basics/geometry'

export type Screens<Name extends string, Hand = Point> = {
  readonly now: Name
  /** Seconds since this screen came up. */
  readonly t: number
  /** What the pointer is doing on this screen, in the game's own terms: where a swipe began, what is being dragged. */
  hand?: Hand
  /** Back on the first screen, nothing floats any more. */
  go(next: Name): void
  /**
   * For every press that begins something else: `if (screens.finish()) return`. What is decided, a round or a level, ends
   * at once, and its result is all that the press brings. What floats there goes with it.
   */
  finish(): boolean
  step(dt: number): void
  /** false for a key that went down on an earlier screen. */
  hears(code: string, down: boolean, e: KeyInfo): boolean
}

export function makeScreens<Name extends string, Hand = Point>(env: Env, first: Name): Screens<Name, Hand> {
  const { keys, pointer } = env
  const left = new Set<string>()
  const screens = {
    now: first,
    t: 0,
    hand: undefined as Hand | undefined,

    go(next: Name) {
      // What still floats belongs to the level that is left.
      if (next === first) env.fx.clear()
      screens.now = next
      screens.t = 0
      screens.hand = undefined
      pointer.down = false
      for (const code in keys) {
        if (keys[code]) left.add(code)
        keys[code] = false
      }
    },

    finish() {
      const { now } = screens
      if (env.finish?.()) return true
      env.fx.clear()
      return screens.now !== now
    },

    step(dt: number) {
      screens.t += dt
    },

    hears(code: string, down: boolean, e: KeyInfo) {
      if (!left.has(code)) return true
      if (e.repeat) {
        keys[code] = false
        return false
      }
      left.delete(code)
      return down
    },
  }
  return screens
}
