/**
 * A decided game: the result banner shows, and some seconds later the round ends, once. Call `decide` when the game is
 * decided, `step` in every update (while it gives true, nothing else of the game moves on) and `draw` last of all.
 */
import type { Env } from '../../contract'
import type { Ui } from './panel'

export type Banner = { title: string; sub?: string; col?: string }
export type Ending = ReturnType<typeof makeEnding>

export function makeEnding(env: Env, ui: Ui) {
  let banner: Banner | undefined
  /** Seconds since the banner may show; below 0 while it still waits. */
  let t = 0
  /** Seconds left before `endFn` ends the round. */
  let endT = 0
  let endFn: (() => void) | undefined

  return {
    get decided() {
      return !!banner
    },

    /** `pause` seconds until `end` runs, `wait` seconds until the banner shows. */
    decide(result: Banner, pause: number, end: () => void, wait = 0) {
      banner = result
      t = -wait
      endT = pause
      endFn = end
      env.setStatus(result.title)
    },

    /** `held`: a last move is still being shown, so the pause hasn't begun. */
    step(dt: number, held = false): boolean {
      if (!banner) return false
      t += dt
      if (!held) endT -= dt
      if (endFn && endT <= 0) {
        const end = endFn
        endFn = undefined
        end()
      }
      return true
    },

    draw() {
      if (banner && t >= 0) ui.banner(banner.title, banner.sub, banner.col, t)
    },

    clear() {
      banner = endFn = undefined
    },
  }
}
