/** What all creatures share: their record, how they fall, and how they are knocked out. */

import type { Enemy, EnemyType } from './entities'
import { type Game, tell } from './game'
import { type StepResult, stepBody, TS } from './grid'
import { PHYS } from './hero'

export const ESIZE: Record<EnemyType, { w: number; h: number }> = {
  b: { w: 26, h: 22 },
  s: { w: 26, h: 26 },
  f: { w: 26, h: 22 },
  a: { w: 28, h: 18 },
  p: { w: 24, h: 32 },
  K: { w: 60, h: 58 },
}
export const SNAIL_SPEED = 35
export const BOSS_HP = 6

export function newEnemy(game: Game, type: EnemyType, c: number, r: number): Enemy {
  const { w, h } = ESIZE[type]
  const floor = (r + 1) * TS
  const enemy: Enemy = {
    kind: 'enemy',
    type,
    x: c * TS + (TS - w) / 2,
    y: floor - h,
    w,
    h,
    vx: 0,
    vy: 0,
    active: false,
    alive: true,
    t: 3 * game.random(),
    face: -1,
    flip: false,
    squash: 0,
    state: 'walk',
    idleT: 0,
    kickGrace: 0,
    combo: 0,
    hopT: 0,
    air: false,
    ax: 0,
    ay: 0,
    baseY: floor,
    k: 0,
    pt: 0,
    hp: 0,
    inv: 0,
    cool: 0,
    awake: false,
    onGround: false,
    dying: false,
  }
  if (type === 'b') enemy.vx = -55
  if (type === 's') enemy.vx = -SNAIL_SPEED
  if (type === 'p') enemy.pt = game.random()
  if (type === 'a') {
    enemy.y = r * TS + 7
    enemy.ax = enemy.x
    enemy.ay = enemy.y
  }
  // His footprint is two tiles square, and its upper left one is marked.
  if (type === 'K') Object.assign(enemy, { x: c * TS, y: floor + TS - h, hp: BOSS_HP, cool: 1.6 })
  return enemy
}

/** Falls and moves; gives what was met, and turns round at a wall with `bounce` of the speed. */
export function drop(game: Game, enemy: Enemy, dt: number, bounce = 1): StepResult {
  const { vx } = enemy
  enemy.vy = Math.min(PHYS.maxFall, enemy.vy + PHYS.grav * dt)
  const step = stepBody(game.world, enemy, dt)
  if (step.wall) enemy.vx = -vx * bounce
  return step
}

/** Knocks an enemy out of the world. */
export function flipKill(game: Game, enemy: Enemy, dir: number) {
  if (enemy.type === 'K') return
  Object.assign(enemy, { flip: true, vy: -380, vx: 70 * (dir || 1), state: 'dead' })
  tell(game, 'knock', enemy.x + enemy.w / 2, enemy.y + enemy.h / 2)
}
