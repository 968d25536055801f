/** Metres and seconds: x to the right, y up from the floor, z away from the thrower. */
import type { Env } from '../../contract'
import { clamp } from '../../kit/basics/number'
import { drop } from '../../kit/play/pace'

const G = 9.8
/** The bin: height of its rim, radius there and at the floor. */
export const RIM = 0.42
export const RT = 0.22
export const RB = 0.16
/** Radius of the paper ball. */
export const BR = 0.055
const START = { x: 0, y: 0.9, z: 0 }
/** Baskets that clear a level. */
export const NEED = 5
export const LEVELS = 10
const LIVES = 3
/** Radians above the horizontal at which every throw starts. */
const ELEVATION = 0.8
const MAX_AIM = 0.6
/** How far the side walls are from the middle. */
export const SIDE = 4
/** Seconds after each throw. */
const WAIT = 1.1

export type Place = { x: number; y: number; z: number }

export type Ball = Place & {
  vx: number
  vy: number
  vz: number
  rot: number
  state: 'hand' | 'fly' | 'in' | 'out'
  /** Has touched the bin on this throw. */
  rim: boolean
  /** Gives the crumpled paper its shape. */
  seed: number
}

export type Game = {
  phase: 'select' | 'aim' | 'fly' | 'wait' | 'done'
  level: number
  bin: { x: number; z: number }
  wallZ: number
  /** Sideways pull of the fan on the ball, in m/s². */
  wind: number
  made: number
  lives: number
  /** Baskets in a row, across levels. */
  streak: number
  ball: Ball
  /** Radians to the right of straight ahead. */
  aimA: number
  /** Power that Space has gathered; undefined while it isn't held. */
  charge?: number
  chargeDir: 1 | -1
  lastPow?: number
  waitT: number
}

export type Event =
  | { kind: 'level' | 'tossed' | 'missed' | 'lost' | 'won' | 'side' }
  | { kind: 'clip'; at: Place }
  | { kind: 'basket'; points: number; times: number; clean: boolean }
  | { kind: 'cleared'; bonus: number }

type Chance = Pick<Env, 'rand'>

export const binDepth = (level: number) => 3 + 0.55 * (level - 1)
/** A basket counts up to five times as much in a streak. */
export const multiplier = (streak: number) => Math.min(streak, 5)

export const newGame = (chance: Chance): Game => ({
  phase: 'select',
  level: 0,
  bin: { x: 0, z: 0 },
  wallZ: 7,
  wind: 0,
  made: 0,
  lives: LIVES,
  streak: 0,
  ball: newBall(chance),
  aimA: 0,
  chargeDir: 1,
  waitT: 0,
})

function newBall({ rand }: Chance): Ball {
  return { ...START, vx: 0, vy: 0, vz: 0, rot: rand(0, 6), state: 'hand', rim: false, seed: rand(0, 100) }
}

export function startLevel(game: Game, level: number, chance: Chance): Event {
  const z = binDepth(level)
  const aside = Math.min(1.4, 0.15 + 0.12 * level)
  Object.assign(game, { level, made: 0, bin: { x: chance.rand(-aside, aside), z }, wallZ: z + 2.2 })
  nextThrow(game, chance)
  return { kind: 'level' }
}

function nextThrow(game: Game, chance: Chance) {
  const limit = 0.32 * (game.level - 1)
  game.wind = Math.round(10 * chance.rand(-limit, limit)) / 10
  game.ball = newBall(chance)
  game.phase = 'aim'
}

export function beginCharge(game: Game) {
  if (game.phase !== 'aim') return
  game.charge = 0
  game.chargeDir = 1
}

export function toss(game: Game, power: number, angle: number): Event[] {
  if (game.phase !== 'aim') return []
  game.lastPow = clamp(power, 0, 1)
  game.aimA = clamp(angle, -MAX_AIM, MAX_AIM)
  game.charge = undefined
  const v = 3 + 6.5 * game.lastPow
  const ahead = v * Math.cos(ELEVATION)
  Object.assign(game.ball, {
    vx: ahead * Math.sin(game.aimA),
    vy: v * Math.sin(ELEVATION),
    vz: ahead * Math.cos(game.aimA),
    state: 'fly',
  })
  game.phase = 'fly'
  return [{ kind: 'tossed' }]
}

/** `turn`: −1, 0 or 1, from the keys. */
export function update(game: Game, dt: number, turn: number, chance: Chance): Event[] {
  const events: Event[] = []
  if (game.phase === 'aim') {
    game.aimA = clamp(game.aimA + 0.5 * turn * dt, -MAX_AIM, MAX_AIM)
    game.ball.rot += 0.5 * dt
    if (game.charge !== undefined) swing(game, game.charge, dt)
  } else if (game.phase === 'fly' || game.phase === 'wait') {
    for (let n = 0; n < 4; n++) step(game, dt / 4, events)
    if (game.phase === 'wait') {
      game.waitT -= dt
      if (game.waitT <= 0) settle(game, chance, events)
    }
  }
  return events
}

/** The charge rises to 1, falls to 0 and rises again. */
function swing(game: Game, charge: number, dt: number) {
  const next = charge + 0.55 * game.chargeDir * dt
  game.charge = clamp(next, 0, 1)
  if (next !== game.charge) game.chargeDir = next > 1 ? -1 : 1
}

function step(game: Game, dt: number, events: Event[]) {
  const { ball, bin, wind, wallZ } = game
  const before = ball.y
  ball.x += (ball.vx + (wind * dt) / 2) * dt
  ball.vx += wind * dt
  ball.z += ball.vz * dt
  drop(ball, -G, dt)
  ball.rot += 7 * dt
  if (ball.state === 'in') return restInBin(ball, bin)

  const d = Math.hypot(ball.x - bin.x, ball.z - bin.z)
  const nx = d ? (ball.x - bin.x) / d : 0
  const nz = d ? (ball.z - bin.z) / d : 1
  const radial = ball.vx * nx + ball.vz * nz
  const push = (speed: number) => {
    ball.vx += speed * nx
    ball.vz += speed * nz
  }
  const inside = d < RT - BR
  const onRim = !inside && d < RT + BR
  if (before >= RIM && ball.y < RIM && onRim) {
    ball.rim = true
    events.push({ kind: 'clip', at: { x: ball.x, y: RIM, z: ball.z } })
    const inwards = d < RT
    push((inwards ? -1 : 1) * (0.45 * Math.abs(radial) + 0.5) - radial)
    // Any livelier, and a ball that tips inwards would always leap over the far rim.
    ball.vy = (inwards ? 0.1 : 0.3) * Math.abs(ball.vy)
    ball.y = RIM + 0.001
    return
  }
  if (ball.y < RIM && onRim && radial < 0) {
    push(-1.4 * radial)
    ball.rim = true
    events.push({ kind: 'side' })
  }
  if (ball.y < RIM && inside && ball.state === 'fly') {
    events.push(basket(game))
    return
  }

  if (ball.z > wallZ - BR) {
    ball.z = wallZ - BR
    ball.vz = -0.4 * Math.abs(ball.vz)
  }
  if (Math.abs(ball.x) > SIDE) {
    ball.x = clamp(ball.x, -SIDE, SIDE)
    ball.vx *= -0.4
  }
  if (ball.y >= BR) return
  ball.y = BR
  ball.vy = 0.35 * Math.abs(ball.vy)
  ball.vx *= 0.6
  ball.vz *= 0.6
  if (ball.state === 'fly') events.push(miss(game))
}

function restInBin(ball: Ball, bin: Game['bin']) {
  const d = Math.hypot(ball.x - bin.x, ball.z - bin.z)
  const room = RB - BR
  if (d > room) {
    ball.x = bin.x + (room * (ball.x - bin.x)) / d
    ball.z = bin.z + (room * (ball.z - bin.z)) / d
    ball.vx *= -0.3
    ball.vz *= -0.3
  }
  if (ball.y >= BR + 0.02) return
  ball.y = BR + 0.02
  ball.vy = 0
  ball.vx *= 0.8
  ball.vz *= 0.8
}

function basket(game: Game): Event {
  const clean = !game.ball.rim
  game.ball.state = 'in'
  game.phase = 'wait'
  game.waitT = WAIT
  game.streak++
  game.made++
  const times = multiplier(game.streak)
  return { kind: 'basket', points: Math.round(10 * game.level * times * (clean ? 1.5 : 1)), times, clean }
}

function miss(game: Game): Event {
  game.ball.state = 'out'
  game.phase = 'wait'
  game.waitT = WAIT
  game.streak = 0
  game.lives--
  return { kind: 'missed' }
}

/** After a throw: the next one, the next level or the end. */
function settle(game: Game, chance: Chance, events: Event[]) {
  if (!game.lives) {
    game.phase = 'done'
    events.push({ kind: 'lost' })
  } else if (game.made < NEED) nextThrow(game, chance)
  else {
    const cleared: Event = { kind: 'cleared', bonus: 100 * game.level }
    game.lives = Math.min(LIVES, game.lives + 1)
    if (game.level === LEVELS) {
      game.phase = 'done'
      events.push(cleared, { kind: 'won' })
    } else events.push(startLevel(game, game.level + 1, chance), cleared)
  }
}
