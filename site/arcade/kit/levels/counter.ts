/** A score that runs after the real one. `reset` with every level, `step` in every update of one. */
import type { Env } from '../../contract'

/** `rate`: the share of the gap that closes within a second. */
export function makeCounter(env: Env, rate = 8) {
  let shown = 0
  /** 1 while the number grows, then back to 0 within a quarter of a second. */
  let bump = 0
  return {
    /** Begins at a score that the player already has. */
    reset(score = 0) {
      shown = score
      bump = 0
    },
    /** For a game that writes the number in its own way. */
    get shown() {
      return Math.round(shown)
    },
    get bump() {
      return bump
    },
    step(dt: number) {
      const score = env.getScore()
      if (shown < score) bump = 1
      shown = Math.min(score, shown + Math.max(1, (score - shown) * rate * dt))
      bump = Math.max(0, bump - 4 * dt)
    },
    draw(x: number, y: number, size = 26, hot = '#c6f6ff') {
      env.text(Math.round(shown), x, y, size + 5 * bump, bump > 0.1 ? hot : '#fff')
    },
  }
}
