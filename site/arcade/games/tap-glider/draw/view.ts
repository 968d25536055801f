/** What only the screen knows of the flight; times in seconds. */

import type { Env } from '../../../contract'
import { clamp } from '../../../kit/basics/number'
import { follow, type Trail } from '../../../kit/paint/light'
import type { Best } from '../../../kit/play/hud'
import { closing } from '../../../kit/play/pace'
import { type Game, inGap, type Pillar, PX } from '../rules'
import { drift, makeScenery, type Scenery, ZONES } from './sky'

/** A passed gap lights up. */
export type Ring = { x: number; y: number; r: number; life: number; close: boolean }

export const RING_LIFE = 0.4
export const ZONE_TIME = 2

export type View = {
  t: number
  /** Medals ever earned. */
  medals: Best
  scenery: Scenery
  /** Pixels that the ground has moved. */
  way: number
  zone: number
  zoneT: number
  /** The plane's tilt in radians, and how long it stays squashed after a flap. */
  ang: number
  squash: number
  /** Where the plane's tail has been along the ground. */
  trail: Trail
  rings: Ring[]
  /** The score swells when it grows, 1 to 0. */
  pop: number
}

export const makeView = (env: Env, medals: Best): View => ({
  t: 0,
  medals,
  scenery: makeScenery(env),
  way: 0,
  zone: 0,
  zoneT: 0,
  ang: 0,
  squash: 0,
  trail: [],
  rings: [],
  pop: 0,
})

/** How far the waiting plane is from its height. */
export const hover = ({ t }: View) => 12 * Math.sin(3 * t)

export function addRing({ rings }: View, pillar: Pillar, close: boolean) {
  rings.push({ ...inGap(pillar), r: pillar.g / 2, life: RING_LIFE, close })
}

export function nextZone(view: View) {
  view.zone = (view.zone + 1) % ZONES.length
  view.zoneT = ZONE_TIME
}

export function advance(view: View, game: Game, dt: number, env: Env) {
  view.t += dt
  if (game.dead) {
    view.ang += (1.3 - view.ang) * closing(6, dt)
    return
  }
  const way = game.speed * dt
  view.way += way
  if (!game.started) return
  view.zoneT = Math.max(0, view.zoneT - dt)
  view.squash = Math.max(0, view.squash - dt)
  view.pop = Math.max(0, view.pop - 5 * dt)
  view.ang += (clamp(game.vy / 900, -0.5, 1.1) - view.ang) * closing(12, dt)
  drift(view.scenery, way, env)
  follow(view.trail, { x: view.way + PX - 16, y: game.y }, view.t, 0.3)
  for (const ring of view.rings) {
    ring.life -= dt
    ring.x -= way
  }
  view.rings = view.rings.filter(({ life }) => life > 0)
}
