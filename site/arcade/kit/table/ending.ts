/**
 * A decided game: the result banner shows, and some seconds later the round ends, once. Call `decide` when the game is
 * decided, `step` in every update (while it gives true, nothing else of the game moves on) and `draw` last of all.
 */
import type { Env } from '../../contract'
import { GREEN, GREY, RED } from './colors'
import type { Ui } from './panel'

export type Banner = { title: string; sub?: string; col?: string }
export type Result = Banner & {
  won: boolean
  /** What the round ends with; the title unless given. */
  text?: string
  /** Paid as the round ends. */
  points?: number
}

/** How a game against the computer is called. */
export const VERDICTS = {
  win: { won: true, title: 'You win!', col: GREEN },
  draw: { won: false, title: 'Draw', col: GREY },
  loss: { won: false, title: 'CPU wins', col: RED },
}

export function makeEnding(env: Env, ui: Ui) {
  let result: Result | undefined
  /** Seconds since the banner may show; below 0 while it still waits. */
  let t = 0
  /** Seconds left before the round ends. */
  let endT = 0

  function end({ won, title, text = title, points }: Result) {
    if (points) env.addScore(points)
    if (won) env.win(text)
    else env.gameOver(text)
  }

  return {
    get decided() {
      return !!result
    },

    /** `pause` seconds until the round ends, `wait` seconds until the banner shows. */
    decide(decision: Result, pause: number, wait = 0) {
      result = decision
      t = -wait
      endT = pause
      env.setStatus(decision.title)
    },

    /** `held`: a last move is still being shown, so the pause hasn't begun. */
    step(dt: number, held = false): boolean {
      if (!result) return false
      t += dt
      if (held || endT <= 0) return true
      endT -= dt
      if (endT <= 0) end(result)
      return true
    },

    draw() {
      if (result && t >= 0) ui.banner(result.title, result.sub, result.col, t)
    },

    clear() {
      result = undefined
    },
  }
}
