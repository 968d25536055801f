/** What only the screen knows of the run; times in seconds. */
import type { Env } from '../../../contract'
import type { Best } from '../../../kit/play/hud'
import { type Game, PX, sliding } from '../rules'

/** Seconds for which a landing squashes the runner. */
export const SQUASH = 0.15
/** Seconds between the sparks of a slide. */
const SPARK_BEAT = 1 / 60

export type View = {
  t: number
  best: Best
  hintT: number
  /** Seconds left of the squash; also the share by which the runner is wider and lower. */
  squash: number
  /** Phase of the running legs. */
  phase: number
  /** How far the runner has turned since the end, in radians. */
  tumble: number
  /** Since the last spark of a slide. */
  sparkT: number
}

export const makeView = (best: Best): View => ({
  t: 0,
  best,
  hintT: 6,
  squash: 0,
  phase: 0,
  tumble: 0,
  sparkT: 0,
})

export function advance(view: View, game: Game, dt: number, { fx }: Env) {
  if (game.dead) {
    view.tumble += 9 * dt
    return
  }
  view.t += dt
  view.hintT -= dt
  view.squash = Math.max(0, view.squash - dt)
  view.phase += (dt * game.speed) / 38
  if (!game.ground || !sliding(game)) return
  for (view.sparkT += dt; view.sparkT >= SPARK_BEAT; view.sparkT -= SPARK_BEAT) {
    fx.burst(PX, game.y - 1, '#ffcc88', 1, 60, { gravity: 0, size: 2, life: 0.25, shape: 'spark' })
  }
}
