/** The hero's ember seeds, and the embers that Thornback throws. */

import { hitBoss } from './boss'
import { flipKill } from './enemy'
import type { Ember, Seed } from './entities'
import { award, type Game, tell } from './game'
import { col, overlap, solidAt, stepBody, VH } from './grid'

const MOST_SEEDS = 2
const THROW_PAUSE = 0.22

export function tryThrow(game: Game) {
  const { hero, entities } = game
  // A seed that died in this step still counts until `updPlay` drops it from the list.
  if (hero.power !== 2 || hero.throwCD > 0 || entities.filter(entity => entity.kind === 'seed').length >= MOST_SEEDS)
    return
  hero.throwCD = THROW_PAUSE
  // The seed's middle starts 10 pixels ahead of the hero's. A part of his speed is added: running
  // right at 245 gives 380 + 73.5 = 453.5.
  entities.push({
    kind: 'seed',
    x: hero.x + hero.w / 2 - 5 + 10 * hero.face,
    y: hero.y + 0.35 * hero.h,
    w: 10,
    h: 10,
    vx: 380 * hero.face + 0.3 * hero.vx,
    vy: 120,
    life: 2.2,
    alive: true,
    t: 0,
  })
  tell(game, 'throw')
}

export function updSeed(game: Game, seed: Seed, dt: number) {
  // The direction of flight before the step; a creature that is hit gets knocked this way.
  const { vx } = seed
  const middle = () => [seed.x + seed.w / 2, seed.y + seed.h / 2] as const
  seed.t += dt
  seed.life -= dt
  seed.vy = Math.min(650, seed.vy + 1500 * dt)
  const step = stepBody(game.world, seed, dt, game.plats)
  // Seeds skip along the ground, while a wall ends them at once.
  if (step.ground) seed.vy = -340
  if (step.wall) tell(game, 'seedWall', ...middle())
  if (step.wall || seed.life <= 0 || seed.y > VH) {
    seed.alive = false
    return
  }
  for (const enemy of game.entities) {
    if (enemy.kind !== 'enemy' || !enemy.alive || !enemy.active || enemy.flip || enemy.squash > 0) continue
    // A creature of type `p` lets seeds pass until its `k` reaches 0.2.
    if ((enemy.type === 'p' && enemy.k < 0.2) || !overlap(seed, enemy)) continue
    seed.alive = false
    tell(game, 'seedHit', ...middle())
    if (enemy.type === 'K') hitBoss(game, enemy, 1)
    else {
      flipKill(game, enemy, Math.sign(vx))
      award(game, 200, enemy.x + enemy.w / 2, enemy.y)
    }
    // The seed is spent, so one seed never hits two creatures.
    return
  }
}

/** Rises through everything and bursts where it comes down. */
export function updEmber(game: Game, ember: Ember, dt: number) {
  ember.t += dt
  ember.vy += 900 * dt
  ember.x += ember.vx * dt
  ember.y += ember.vy * dt
  const x = ember.x + ember.w / 2
  const bottom = ember.y + ember.h
  // While it rises, tiles are ignored. On the way down it ends in a solid tile or below the view.
  if (ember.vy <= 0 || (ember.y <= VH && !solidAt(game.world, col(x), col(bottom)))) return
  ember.alive = false
  tell(game, 'emberLands', x, bottom)
}
