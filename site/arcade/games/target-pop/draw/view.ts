/** What only the screen knows. */
import type { Env } from '../../../contract'
import type { Point } from '../../../kit/basics/geometry'

/** Seconds for which the ring of a popped target spreads. */
export const RING = 0.35

/** `bestAcc` in whole per cent, `games` finished. */
export type Records = { bestAcc: number; bestCombo: number; games: number }
export type Ring = Point & { r: number; t: number; c: string }

export type View = {
  env: Env
  rec: Records
  t: number
  aim: Point
  /** The crosshair's kick after a shot, from 1 to 0. */
  recoil: number
  missFlash: number
  hintT: number
  pops: Ring[]
}

export function makeView(env: Env, rec: Records): View {
  const aim = { x: env.W / 2, y: env.H / 2 }
  return { env, rec, t: 0, aim, recoil: 0, missFlash: 0, hintT: 4, pops: [] }
}

export function addRing({ pops }: View, { x, y }: Point, r: number, c: string) {
  pops.push({ x, y, r, t: 0, c })
}

export function advance(view: View, dt: number) {
  view.t += dt
  view.hintT -= dt
  view.recoil = Math.max(0, view.recoil - 6 * dt)
  view.missFlash = Math.max(0, view.missFlash - dt)
  for (const pop of view.pops) pop.t += dt
  view.pops = view.pops.filter(({ t }) => t < RING)
}
