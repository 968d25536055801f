import type { Env } from '../../../contract'
import { type Ctx, makeCanvas, type Picture, paste, stroke } from '../../../kit/basics/draw'
import type { Point } from '../../../kit/basics/geometry'
import { TAU } from '../../../kit/basics/number'
import { type Blast, type Game, isArmed } from '../rules'
import { drawBlasts, drawBomber, drawCrate, drawInterceptors, drawMissiles, drawRings } from './flying'
import { drawHud } from './hud'
import { drawBattery, drawCity, drawStars, makeStars, paintLand, paintSky, type Star } from './scenery'

/** Seconds that a ring widens. */
const RING_TIME = 0.5

/** The wave that a blast sends out. `r`: the blast's full radius. `t`: its age, from 0 to 1. */
export type Ring = Point & { t: number; r: number; c: string }

/** What only the screen knows. */
export type View = {
  env: Env
  stars: Star[]
  sky: Picture
  /** Moon, ridges and ground, in front of the stars. */
  land: Picture
  rings: Ring[]
  /** Seconds since the start, and left of the help strip and the wave's banner. */
  t: number
  hint: number
  bannerT: number
  /** The record when the round began; 0 without one. */
  bestWave: number
}

export function makeView(env: Env, bestWave: number): View {
  const { W, H } = env
  const sky = makeCanvas(W, H, paintSky)
  const land = makeCanvas(W, H, paintLand)
  return { env, stars: makeStars(env), sky, land, rings: [], t: 0, hint: 6, bannerT: 0, bestWave }
}

export function advanceView(view: View, dt: number) {
  view.t += dt
  view.hint -= dt
  view.bannerT -= dt
  for (const ring of view.rings) ring.t += dt / RING_TIME
  view.rings = view.rings.filter(({ t }) => t < 1)
}

export function addRing(view: View, { x, y, max, chain }: Blast) {
  view.rings.push({ x, y, t: 0, r: max, c: chain === undefined ? '#ff6b6b' : '#ffeaa7' })
}

export function drawGame(ctx: Ctx, game: Game, view: View) {
  const { t } = view
  paste(ctx, view.sky, 0, 0)
  drawStars(ctx, view.stars, t)
  paste(ctx, view.land, 0, 0)
  game.cities.forEach((city, i) => void drawCity(ctx, city, i, t))
  game.bases.forEach((base, i) => void drawBattery(view.env, base, 'ASD'[i], game.cross))
  for (const bomber of game.bombers) drawBomber(ctx, bomber, t)
  drawMissiles(ctx, game.missiles, t)
  drawInterceptors(ctx, game.interceptors)
  ctx.globalCompositeOperation = 'lighter'
  drawBlasts(ctx, game.blasts)
  drawRings(ctx, view.rings)
  ctx.globalCompositeOperation = 'source-over'
  for (const crate of game.crates) drawCrate(ctx, crate)
  drawCross(ctx, game, t)
  drawHud(ctx, game, view)
}

function drawCross(ctx: Ctx, game: Game, t: number) {
  const { x, y } = game.cross
  ctx.beginPath()
  ctx.arc(x, y, (game.mega > 0 ? 13 : 9) + 1.5 * Math.sin(6 * t), 0, TAU)
  for (const [dx, dy] of [
    [1, 0],
    [-1, 0],
    [0, 1],
    [0, -1],
  ]) {
    ctx.moveTo(x + 5 * dx, y + 5 * dy)
    ctx.lineTo(x + 16 * dx, y + 16 * dy)
  }
  // A dark edge keeps it in sight over a blast.
  stroke(ctx, 'rgba(10,4,30,0.55)', 4.5)
  stroke(ctx, !isArmed(game) ? '#ff7675' : game.mega > 0 ? '#ff9ff3' : '#fff', 2)
}
