import type { Env } from '../../../contract'
import { makeCanvas, type Picture, stops } from '../../../kit/basics/draw'
import type { Point } from '../../../kit/basics/geometry'
import { wrap } from '../../../kit/basics/number'
import { makeStars, type Star } from '../../../kit/paint/stars'
import type { Best } from '../../../kit/play/hud'
import { H, W } from '../field'
import type { Game } from '../rules'

/** Seconds that the shock of a broken rock spreads. */
export const RING = 0.35

/** What only the screen knows. */
export type View = {
  env: Env
  sky: Picture
  stars: Star[]
  /** Shocks of broken rocks, `t` seconds old. */
  rings: (Point & { r: number; t: number })[]
  /** From 1, at a shot, to 0. */
  recoil: number
  /** Seconds left of the help strip. */
  hintT: number
  best: Best
}

export function makeView(env: Env, best: Best): View {
  const stars = makeStars(env, [0.15, 0.4, 0.8], 45)
  return { env, sky: paintSky(), stars, rings: [], recoil: 0, hintT: 6, best }
}

export function advanceView(view: View, { ship, thrusting }: Game, dt: number) {
  view.hintT -= dt
  view.recoil = Math.max(0, view.recoil - 8 * dt)
  for (const star of view.stars) {
    star.x = wrap(star.x - 0.3 * star.depth * ship.vx * dt, W)
    star.y = wrap(star.y - 0.3 * star.depth * ship.vy * dt, H)
  }
  for (const ring of view.rings) ring.t += dt
  view.rings = view.rings.filter(({ t }) => t < RING)
  // 42 sparks a second, whatever the frame rate.
  if (!thrusting || view.env.rand(0, 1) > 42 * dt) return
  const options = { gravity: 0, life: 0.3, size: 2.5 }
  view.env.fx.burst(ship.x - 12 * Math.cos(ship.a), ship.y - 12 * Math.sin(ship.a), '#ff9f43', 1, 60, options)
}

function paintSky(): Picture {
  return makeCanvas(W, H, ctx => {
    for (const [x, y, r, from, to] of [
      [W / 2, H / 2, 560, '#1c1240', '#05030f'],
      [620, 440, 300, 'rgba(255,107,190,0.15)', 'rgba(255,107,190,0)'],
      [170, 130, 260, 'rgba(90,120,255,0.1)', 'rgba(90,120,255,0)'],
    ] as const) {
      ctx.fillStyle = stops(ctx.createRadialGradient(x, y, 0, x, y, r), { 0: from, 1: to })
      ctx.fillRect(0, 0, W, H)
    }
  })
}
