import type { Env } from '../../../contract'
import { makeCanvas, type Picture } from '../../../kit/basics/draw'
import type { Point } from '../../../kit/basics/geometry'
import type { Blast } from '../rules'
import { makeStars, paintLand, paintSky, type Star } from './scenery'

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
  /** The record when the round began, or when another device last brought news; 0 without one. */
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
