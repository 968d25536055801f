/** Movers, lifts and falling ledges; the hero rides on them. */

import { TAU } from '../../../kit/basics/number'
import type { Game } from './game'
import { moveX, overlapsSolid, type Platform, VH } from './grid'
import type { World } from './world'

/** Pixels a second, on average, of a long way there and back; a short one takes at least SHORTEST seconds. */
const PACE = 55
const SHORTEST = 2.5
/** A falling ledge wobbles this long after the first touch. */
export const WOBBLE = 0.45
const FALL_GRAVITY = 1400
const MAX_FALL = 700
const HIDDEN_TIME = 3

export function newPlats(world: World): Platform[] {
  return world.plats.map(seed => ({
    ...seed,
    x: seed.x0,
    y: seed.y0,
    h: 14,
    t: 0,
    dx: 0,
    dy: 0,
    fallT: 0,
    vy: 0,
    hidden: false,
    respawn: 0,
  }))
}

export function updPlats(game: Game, dt: number) {
  for (const plat of game.plats) {
    const { x, y } = plat
    const ridden = game.hero.onGround && game.hero.plat === plat
    if (plat.kind === 'fall') {
      if (plat.hidden) {
        rest(plat, dt)
        continue
      }
      fall(plat, ridden, dt)
    } else travel(plat, dt)
    plat.dx = plat.x - x
    plat.dy = plat.y - y
    if (ridden) carry(game, plat)
  }
}

/** There and back again, gently at both ends. */
function travel(plat: Platform, dt: number) {
  plat.t += dt
  const way = Math.hypot(plat.x1 - plat.x0, plat.y1 - plat.y0)
  const k = 0.5 - 0.5 * Math.cos((TAU * plat.t) / Math.max(SHORTEST, way / PACE))
  plat.x = plat.x0 + (plat.x1 - plat.x0) * k
  plat.y = plat.y0 + (plat.y1 - plat.y0) * k
}

function fall(plat: Platform, ridden: boolean, dt: number) {
  if (ridden || plat.fallT > 0) plat.fallT += dt
  if (plat.fallT <= WOBBLE) return
  plat.vy = Math.min(MAX_FALL, plat.vy + FALL_GRAVITY * dt)
  plat.y += plat.vy * dt
  if (plat.y > VH + 40) {
    plat.hidden = true
    plat.respawn = HIDDEN_TIME
  }
}

function rest(plat: Platform, dt: number) {
  plat.respawn -= dt
  if (plat.respawn > 0) return
  Object.assign(plat, { hidden: false, x: plat.x0, y: plat.y0, vy: 0, fallT: 0, dx: 0, dy: 0 })
}

function carry({ world, hero }: Game, plat: Platform) {
  if (plat.dx) moveX(world, hero, plat.dx)
  if (!plat.dy) return
  const { y } = hero
  hero.y = plat.y - hero.h
  // Between a lift and a ceiling (or a floor) the hero keeps his place and the lift passes.
  if (overlapsSolid(world, hero)) hero.y = y
}
