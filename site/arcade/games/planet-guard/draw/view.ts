import type { Env } from '../../../contract'
import { makeCanvas, type Picture, stops, upright } from '../../../kit/basics/draw'
import type { Point } from '../../../kit/basics/geometry'
import type { Best } from '../../../kit/play/hud'
import { H, TOP, W, WW, wdx } from '../planet'
import type { Game } from '../rules'

/** `s`: its size. `p`: how much of the ship's way it moves. */
type Star = Point & { s: number; p: number }

/** What only the screen knows. */
export type View = {
  env: Env
  stars: Star[]
  sky: Picture
  soil: CanvasGradient
  hills: CanvasGradient
  /**
   * How far the camera has come, and where it was last. The camera's own place jumps back after each lap, and what is
   * far away would jump with it.
   */
  pan: number
  camX: number
  /** Seconds since the start, and left of the help strip. */
  t: number
  hintT: number
  best: Best
}

export function makeView(env: Env, { camX }: Game, best: Best): View {
  const { ctx, rand } = env
  const stars = Array.from({ length: 320 }, () => ({
    x: rand(0, WW),
    y: rand(TOP, 470),
    s: rand(0.4, 2),
    p: rand(0.2, 0.7),
  }))
  const soil = upright(ctx, H - 140, H, '#8a4a2a', '#3a1a10')
  const hills = upright(ctx, 410, 530, '#41205f', '#2a1238')
  return { env, stars, sky: paintSky(), soil, hills, pan: camX, camX, t: 0, hintT: 7, best }
}

export function advanceView(view: View, game: Game, dt: number) {
  view.t += dt
  view.hintT -= dt
  view.pan += wdx(game.camX, view.camX)
  view.camX = game.camX
}

function paintSky(): Picture {
  return makeCanvas(W, H, ctx => {
    ctx.fillStyle = stops(ctx.createLinearGradient(0, TOP, 0, H), { 0: '#070818', 0.7: '#1b1240', 1: '#3a1d5a' })
    ctx.fillRect(0, 0, W, H)
  })
}
