import type { Env } from '../../../contract'
import { disc, makeCanvas, type Picture, stops, upright } from '../../../kit/basics/draw'
import { hash } from '../../../kit/basics/random'
import { makeStars, type Star, sink } from '../../../kit/paint/stars'
import type { Best } from '../../../kit/play/hud'
import { GROUND, H, W } from '../rules'

export const DEPTHS = [0.25, 0.6, 1.2]

/** What only the screen knows. */
export type View = {
  env: Env
  stars: Star[]
  sky: Picture
  ground: Picture
  /** Seconds left of the help strip. */
  hintT: number
  best: Best
}

export function makeView(env: Env, best: Best): View {
  return { env, stars: makeStars(env, DEPTHS, 40), sky: paintSky(), ground: paintGround(), hintT: 6, best }
}

export function advanceView(view: View, dt: number) {
  view.hintT -= dt
  sink(view.stars, 30 * dt, view.env)
}

// Scenery

function paintSky(): Picture {
  return makeCanvas(W, H, ctx => {
    ctx.fillStyle = stops(ctx.createLinearGradient(0, 0, 0, H), { 0: '#04030e', 0.7: '#0c0a2a', 1: '#1b1240' })
    ctx.fillRect(0, 0, W, H)
    ctx.fillStyle = stops(ctx.createRadialGradient(W - 140, 140, 10, W - 120, 160, 90), {
      0: 'rgba(176,132,255,0.34)',
      0.6: 'rgba(120,80,210,0.16)',
      1: 'rgba(120,80,210,0)',
    })
    disc(ctx, W - 120, 160, 90)
  })
}

function paintGround(): Picture {
  return makeCanvas(W, H - GROUND + 1, ctx => {
    ctx.fillStyle = upright(ctx, 0, H - GROUND, '#123a1c', '#061409')
    ctx.fillRect(0, 0, W, H)
    ctx.fillStyle = 'rgba(76,209,55,0.12)'
    for (let i = 0; i < 60; i++) ctx.fillRect(W * hash(i), 4 + 18 * hash(i + 99), 6 + 20 * hash(i + 7), 1)
    ctx.fillStyle = '#4cd137'
    ctx.fillRect(0, 0, W, 2)
  })
}
