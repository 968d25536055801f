/** What only the screen knows of the run. */

import type { Env } from '../../../contract'
import type { Point } from '../../../kit/basics/geometry'
import type { Best } from '../../../kit/play/hud'
import { closing } from '../../../kit/play/pace'
import { FLOOR, type Game, grounded, PX } from '../rules'

/** Fire from the jetpack or smoke from a missile. */
export type Puff = Point & { vx: number; vy: number; life: number; kind: 'flame' | 'smoke' | 'spark' }

/** Seconds that a puff lasts. */
export const LIFE = { flame: 0.35, smoke: 0.6, spark: 0.18 }
/** Seconds from one puff to the next. */
const EVERY = 1 / 60

export type View = {
  t: number
  best: Best
  /** Seconds left of the help. */
  hintT: number
  puffs: Puff[]
  puffT: number
  /** Phase of the legs. */
  runAnim: number
  /** The jet's flame, 0 to 1, and how far the hero tilts, in radians. */
  thrust: number
  lean: number
}

export const makeView = (best: Best): View => ({
  t: 0,
  best,
  hintT: 5,
  puffs: [],
  puffT: 0,
  runAnim: 0,
  thrust: 0,
  lean: 0,
})

export function advance(view: View, game: Game, dt: number, held: boolean, { rand }: Env) {
  const flying = held && !game.dead
  view.t += dt
  view.hintT = flying ? Math.min(1.2, view.hintT - dt) : view.hintT - dt
  view.runAnim += dt * (grounded(game) ? game.speed / 30 : 2)
  view.thrust += (Number(flying) - view.thrust) * closing(25, dt)
  const lean = game.dead ? 1.4 : grounded(game) ? 0.08 : 0.12 + game.vy / 2600
  view.lean += (lean - view.lean) * closing(game.dead ? 5 : 12, dt)

  for (view.puffT += dt; view.puffT >= EVERY; view.puffT -= EVERY) {
    if (flying) {
      const speed = { vx: rand(-70, 10), vy: rand(260, 420) + game.vy }
      view.puffs.push({ x: PX - 14, y: game.y + 14, ...speed, life: LIFE.flame, kind: 'flame' })
    }
    for (const { x, y, warn } of game.missiles) {
      if (warn > 0) continue
      view.puffs.push({
        x: x + 24,
        y: y + rand(-3, 3),
        vx: rand(0, 60),
        vy: rand(-20, 20),
        life: LIFE.smoke,
        kind: 'smoke',
      })
    }
  }
  for (const puff of view.puffs) {
    puff.life -= dt
    puff.x += (puff.vx - game.speed) * dt
    puff.y += puff.vy * dt
    if (puff.kind === 'flame' && puff.y > FLOOR) {
      Object.assign(puff, { y: FLOOR - 1, vx: rand(-160, 160), vy: rand(-160, -40), life: LIFE.spark, kind: 'spark' })
    }
  }
  view.puffs = view.puffs.filter(({ life }) => life > 0)
}
