/** What all creatures share: their record, how they fall, and how they are knocked out. */

import { type Game, tell } from './game'
import { type Body, type StepResult, stepBody, TS } from './grid'
import { PHYS } from './hero'
import type { SpawnType } from './world'

/** Beetle, snail, frog, bat, spike plant and Thornback. */
export type EnemyType = Exclude<SpawnType, '*'>

/** Every kind carries every field; a kind reads those it knows. */
export type Enemy = Body & {
  kind: 'enemy'
  type: EnemyType
  /** Sleeps until the view comes near. */
  active: boolean
  alive: boolean
  t: number
  face: -1 | 1
  /** Knocked out: falls out of the world. */
  flip: boolean
  /** Time left as a flat bar. */
  squash: number
  state: 'walk' | 'shell' | 'jump' | 'dead'

  /** Snail: time as a still shell, time left in which a kicked shell spares the hero, and its kills. */
  idleT: number
  kickGrace: number
  combo: number

  /** Frog: time on the ground since its last hop. */
  hopT: number
  air: boolean

  /** Bat: the middle of its flight. */
  ax: number
  ay: number

  /** Spike plant: its floor, how far out it is (0 to 1) and the clock of its rising. */
  baseY: number
  k: number
  pt: number

  /** Thornback: `inv` is the time left in which hits don't count, `cool` the wait for his next attack. */
  hp: number
  inv: number
  cool: number
  awake: boolean
  onGround: boolean
  dying: boolean
}

export const ESIZE: Record<EnemyType, { w: number; h: number }> = {
  b: { w: 26, h: 22 },
  s: { w: 26, h: 26 },
  f: { w: 26, h: 22 },
  a: { w: 28, h: 18 },
  p: { w: 24, h: 32 },
  K: { w: 60, h: 58 },
}
export const SNAIL_SPEED = 35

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
  if (type === 'K') Object.assign(enemy, { x: c * TS, y: floor + TS - h, hp: 6, cool: 1.6 })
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
