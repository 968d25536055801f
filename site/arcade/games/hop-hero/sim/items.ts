/** What star crates release, and the life gems that lie about. */

import type { Item } from './entities'
import { award, type Game, lifeUp, tell } from './game'
import { stepBody, TS, VH } from './grid'
import { PHYS, setPower } from './hero'

const EMERGE = 0.5
const SPEED = { coinpop: 0, berry: 85, bloom: 0, gem: 110 }

const newItem = (type: Item['type'], size: number, middle: number, y: number): Item => ({
  kind: 'item',
  type,
  x: middle - size / 2,
  y,
  w: size,
  h: size,
  vx: SPEED[type],
  vy: 0,
  emerge: 0,
  baseY: y,
  still: false,
  alive: true,
  t: 0,
})

export function newGem(c: number, r: number): Item {
  // The speed from `SPEED` is set back to 0, and `still` makes `updItem` leave the gem alone, so
  // it neither walks nor falls.
  return { ...newItem('gem', 20, (c + 0.5) * TS, (r + 1) * TS - 20), vx: 0, still: true }
}

/** Out of the crate at this tile. */
export function spawnItem(game: Game, type: Item['type'], tx: number, ty: number) {
  const middle = (tx + 0.5) * TS
  const top = ty * TS
  // The coin starts in flight, 20 pixels above the crate's top, and never gets an `emerge` time.
  if (type === 'coinpop') game.entities.push({ ...newItem(type, 16, middle, top - 20), vy: -520 })
  else {
    game.entities.push({ ...newItem(type, 22, middle, top), emerge: EMERGE })
    tell(game, 'release')
  }
}

export function updItem(game: Game, item: Item, dt: number) {
  item.t += dt
  if (item.emerge > 0) {
    item.emerge -= dt
    // Slides up from `baseY` by its own height: with 0.25 s left a 22-pixel item is 11 pixels up,
    // and at the end its feet are on the crate's top. The `max` stops a last step below zero from
    // lifting it further.
    item.y = item.baseY - item.h * (1 - Math.max(0, item.emerge) / EMERGE)
  } else if (item.type === 'coinpop') {
    item.vy += 1500 * dt
    item.y += item.vy * dt
    // From -520 the coin gains 1500 a second, so it passes 250 and goes after about 0.51 s.
    item.alive = item.vy <= 250
  } else if (item.type !== 'bloom' && !item.still) {
    // Kept from before the step, so that turning at a wall doesn't depend on what the step leaves
    // in `item.vx`.
    const { vx } = item
    item.vy = Math.min(PHYS.maxFall, item.vy + PHYS.grav * dt)
    const step = stepBody(game.world, item, dt, game.plats)
    if (step.wall) item.vx = -vx
    if (step.ground && item.type === 'gem') item.vy = -330
    item.alive = item.y <= VH + 64
  }
}

/** The hero touches an item. */
export function pickUp(game: Game, item: Item) {
  // The coin was already counted when the crate was bumped.
  if (item.emerge > 0 || item.type === 'coinpop') return
  const { hero, world } = game
  const x = item.x + item.w / 2
  item.alive = false
  if (item.type === 'gem') return lifeUp(game, x, item.y)
  // A berry only helps a small hero and never takes power 2 down to 1, but its points are given
  // either way.
  if (item.type === 'bloom') setPower(world, hero, 2)
  else if (!hero.power) setPower(world, hero, 1)
  award(game, 1000, x, item.y)
  tell(game, item.type, x, item.y)
}
