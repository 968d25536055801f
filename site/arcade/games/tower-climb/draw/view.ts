/** What only the screen knows of the climb. */
import type { Best } from '../../../kit/play/hud'
import { closing } from '../../../kit/play/pace'
import type { Game } from '../rules'

export type View = {
  t: number
  best: Best
  /** Seconds left of the help. */
  hintT: number
  /** Phase of the legs. */
  anim: number
  /** How much a landing has flattened the climber, 1 to 0. */
  squash: number
  /** Speed down when last seen in the air: how hard the landing is. */
  fell: number
  /** 0 by day, 1 by night. */
  night: number
}

export const makeView = (best: Best): View => ({
  t: 0,
  best,
  hintT: 6,
  anim: 0,
  squash: 0,
  fell: 0,
  night: 0,
})

export function advance(view: View, { climber, topFloor, dying }: Game, dt: number) {
  view.t += dt
  view.hintT -= dt
  if (dying > 0) return
  view.anim += (Math.abs(climber.vx) * dt) / 12
  view.squash = Math.max(0, view.squash - 6 * dt)
  if (climber.ground && view.fell > 200) view.squash = Math.min(1, view.fell / 700)
  view.fell = climber.ground ? 0 : climber.vy
  view.night += (Number(topFloor > 30) - view.night) * closing(1, dt)
}
