/** A score that runs after the real one. `reset` with every level, `step` in every update of one. */
import type { Env } from '../../contract'
import { closing } from './pace'

/** `rate`: how fast the gap closes, as for `closing`. */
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

/** A score that glides to the real one, and swells only when the game says so. */
export function makeGlide(env: Env) {
  let shown = 0
  let bump = 0
  return {
    reset() {
      shown = bump = 0
    },
    swell() {
      bump = 1
    },
    step(dt: number) {
      const score = env.getScore()
      shown += (score - shown) * closing(9, dt)
      if (Math.abs(score - shown) < 1) shown = score
      bump = Math.max(0, bump - 3 * dt)
    },
    /** `growth`: how many pixels taller the number is at its largest. */
    draw(x: number, y: number, size: number, growth: number) {
      env.text(Math.round(shown), x, y, size + growth * bump, bump > 0.1 ? '#ffd84f' : '#fff')
    },
  }
}
