/** What only the screen knows of the run; times in seconds. */

import type { Env } from '../../../contract'
import type { Point } from '../../../kit/basics/geometry'
import { TAU } from '../../../kit/basics/number'
import type { Best } from '../../../kit/play/hud'
import { closing } from '../../../kit/play/pace'
import { type Game, GROUND, PX } from '../rules'
import { makeDunes, makePebbles, type Scenery, scroll } from './desert'

/** How long the runner stays squashed after landing, and stretched (below 0) after taking off. */
export const SQUASH = 0.12
export const STRETCH = -0.15

export type View = Scenery & {
  t: number
  /** In metres. */
  record: Best
  /** The best score when the run began. */
  hi: number
  /** 0 by day, 1 by night. */
  night: number
  /** Phase of the running legs. */
  leg: number
  squash: number
  dust: (Point & { vx: number; vy: number; life: number })[]
}

export const makeView = (env: Env, record: Best): View => ({
  t: 0,
  record,
  hi: env.best(),
  night: 0,
  leg: 0,
  squash: 0,
  dust: [],
  ...makeDunes(env),
  stars: Array.from({ length: 50 }, () => ({ x: env.rand(0, env.W), y: env.rand(0, 250) })),
  pebbles: makePebbles(env),
})

export function advance(view: View, game: Game, dt: number, env: Env) {
  const { rand } = env
  view.t += dt
  view.dust = view.dust.filter(grain => {
    grain.x += grain.vx * dt
    grain.y += grain.vy * dt
    grain.vy += 500 * dt
    grain.life -= dt
    return grain.life > 0
  })
  if (game.dead) return
  // Day and night follow the score, gradually: bonus points make it jump.
  const phase = (1 - Math.cos((TAU * game.score) / 700)) / 2
  view.night += (phase - view.night) * closing(3, dt)
  view.squash = Math.sign(view.squash) * Math.max(0, Math.abs(view.squash) - dt)
  view.leg += (dt * game.speed) / 25
  if (game.onGround && rand(0, 1) < 12 * dt) {
    view.dust.push({ x: PX - 12, y: GROUND - 2, vx: -0.3 * game.speed, vy: rand(-60, -10), life: 0.3 })
  }
  scroll(view, game.speed * dt, env)
}
