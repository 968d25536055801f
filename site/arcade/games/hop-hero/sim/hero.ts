/** Fen the fox: how he runs and jumps. Speeds in pixels a second, times in seconds. */

import { type Body, overlapsSolid, type Platform, type StepResult, stepBody, type Tile } from './grid'
import type { World } from './world'

export const PHYS = {
  grav: 2300,
  /** While a jump rises and its key is held. */
  gravHold: 1350,
  jumpV: 610,
  /** Extra take-off speed for each pixel a second of running. */
  runBoost: 0.12,
  walk: 150,
  run: 245,
  accel: 950,
  airAccel: 700,
  decel: 1200,
  airDecel: 350,
  /** Acceleration on the ground against the current motion. */
  skid: 2000,
  iceAccel: 300,
  iceDecel: 110,
  /** Turning in the air or on ice is this much quicker than speeding up there. */
  turn: 1.4,
  maxFall: 820,
  /** A jump still starts this long after the ground was left … */
  coyote: 0.1,
  /** … and is remembered this long before it is reached. */
  buffer: 0.13,
  /** What an early release leaves of the rising speed. */
  cut: 0.45,
  stompV: 430,
  stompHoldV: 620,
  springV: 980,
}

const SMALL = { w: 22, h: 28 }
const BIG = { w: 24, h: 46 }

/** 0 small; 1 big, after a berry; 2 big and throwing seeds, after an Ember Bloom. */
export type Power = 0 | 1 | 2

export type Hero = Body & {
  face: -1 | 1
  onGround: boolean
  coyote: number
  jumpBuf: number
  /** Rising from a jump, a stomp or a spring with the jump key held: gravity is lighter. */
  jumping: boolean
  power: Power
  /** Time left in which nothing hurts. */
  inv: number
  anim: number
  growFx: number
  plat?: Platform
  /** The feet before the last step. */
  prevBottom: number
  throwCD: number
  /** The power that waits for room to grow into. */
  pendingGrow: Power
  dead: boolean
  /** Stomps since the hero last stood on something. */
  combo: number
}

export type MoveInput = { dir: -1 | 0 | 1; run: boolean; jumpHeld: boolean; jumpPressed: boolean }

export type HeroStep = StepResult & { spring?: Tile; jumped: boolean }

export function newPlayer(x: number, bottom: number, power: Power = 0): Hero {
  const size = power ? BIG : SMALL
  return {
    x,
    y: bottom - size.h,
    ...size,
    vx: 0,
    vy: 0,
    face: 1,
    onGround: false,
    coyote: 0,
    jumpBuf: 0,
    jumping: false,
    power,
    inv: 0,
    anim: 0,
    growFx: 0,
    plat: undefined,
    prevBottom: bottom,
    throwCD: 0,
    pendingGrow: 0,
    dead: false,
    combo: 0,
  }
}

/** Keeps the feet and the middle. Where the big hero doesn't fit, the small one waits for room. */
export function setPower(world: World, hero: Hero, power: Power) {
  const size = power ? BIG : SMALL
  const box = { x: hero.x + (hero.w - size.w) / 2, y: hero.y + hero.h - size.h, ...size }
  if (!hero.power && power && overlapsSolid(world, box)) {
    hero.pendingGrow = power
    return
  }
  Object.assign(hero, box, { power, pendingGrow: 0, growFx: 0.5 })
}

function steer(hero: Hero, input: MoveInput, dt: number, ice: boolean) {
  const { onGround } = hero
  const top = input.run ? PHYS.run : PHYS.walk
  const slowdown = dt * (!onGround ? PHYS.airDecel : ice ? PHYS.iceDecel : PHYS.decel)
  const speed = Math.abs(hero.vx)
  if (!input.dir) {
    hero.vx = Math.sign(hero.vx) * Math.max(0, speed - slowdown)
    return
  }
  hero.face = input.dir
  if (hero.vx * input.dir < 0) {
    const turn = !onGround ? PHYS.airAccel * PHYS.turn : ice ? PHYS.iceAccel * PHYS.turn : PHYS.skid
    hero.vx += input.dir * turn * dt
  } else if (speed <= top) {
    const accel = !onGround ? PHYS.airAccel : ice ? PHYS.iceAccel : PHYS.accel
    hero.vx = input.dir * Math.min(top, speed + accel * dt)
  } else hero.vx = input.dir * Math.max(top, speed - slowdown)
}

export function playerPhysics(world: World, hero: Hero, input: MoveInput, dt: number, platforms: Platform[]): HeroStep {
  steer(hero, input, dt, world.theme.ice === true)

  hero.jumpBuf = input.jumpPressed ? PHYS.buffer : Math.max(0, hero.jumpBuf - dt)
  hero.coyote = hero.onGround ? PHYS.coyote : Math.max(0, hero.coyote - dt)
  const jumped = hero.jumpBuf > 0 && hero.coyote > 0
  if (jumped) {
    hero.vy = -(PHYS.jumpV + PHYS.runBoost * Math.abs(hero.vx))
    hero.jumping = true
    hero.jumpBuf = hero.coyote = 0
  }
  if (hero.jumping && hero.vy < 0 && !input.jumpHeld) {
    hero.vy *= PHYS.cut
    hero.jumping = false
  }
  if (hero.vy >= 0) hero.jumping = false
  hero.vy = Math.min(PHYS.maxFall, hero.vy + dt * (hero.jumping ? PHYS.gravHold : PHYS.grav))

  hero.prevBottom = hero.y + hero.h
  const step = stepBody(world, hero, dt, platforms, true)
  hero.onGround = step.ground
  hero.plat = step.plat

  const spring = step.land.find(tile => tile.c === 'S')
  if (spring) {
    hero.vy = -PHYS.springV
    hero.jumping = input.jumpHeld
    hero.onGround = false
    hero.coyote = 0
  }
  return Object.assign(step, { spring, jumped })
}
