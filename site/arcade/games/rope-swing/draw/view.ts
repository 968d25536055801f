/** What only the screen knows of the run. */

import { turnTo } from '../../../kit/basics/number'
import { follow, type Trail } from '../../../kit/paint/light'
import type { Best } from '../../../kit/play/hud'
import { closing } from '../../../kit/play/pace'
import type { Game } from '../rules'

export type View = {
  t: number
  best: Best
  /** Seconds left of the help. */
  hintT: number
  trail: Trail
  /** How the body and the legs below it are turned, in radians. */
  turn: number
  legs: number
  /** How far the rope has shot out to its hook, 0 to 1. */
  shot: number
}

export const makeView = (best: Best): View => ({
  t: 0,
  best,
  hintT: 6,
  trail: [],
  turn: 0.5,
  legs: 0,
  shot: 1,
})

export function advance(view: View, game: Game, dt: number) {
  const { px, py, vx, vy, rope, dead } = game
  view.t += dt
  view.hintT -= dt
  if (dead) {
    view.turn += 9 * dt
    view.trail = []
    return
  }
  follow(view.trail, { x: px, y: py }, view.t, 0.3)
  view.shot = Math.min(1, view.shot + 12 * dt)
  const flight = Math.atan2(vy, Math.abs(vx)) * (vx < 0 ? -1 : 1)
  const goal = rope ? Math.atan2(rope.a.y - py, rope.a.x - px) + Math.PI / 2 : 0.4 * flight
  view.turn = turnTo(view.turn, goal, (rope ? 14 : 7) * dt)
  // Inertia leaves the legs behind the body.
  const along = rope ? vx * Math.cos(goal) + vy * Math.sin(goal) : 0.5 * vx
  view.legs += (-along / 700 - view.legs) * closing(7, dt)
}
