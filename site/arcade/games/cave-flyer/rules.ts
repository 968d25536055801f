import { type Point, rectDistance } from '../../kit/basics/geometry'
import { clamp } from '../../kit/basics/number'
import { closing, drop } from '../../kit/play/pace'
import { type Cave, type Chance, type Crystal, grow, H, newCave, type Orb, walls } from './cave'

export const W = 800
/** The ship's place on the screen. */
export const SHIP_X = 180
/** Pixels a zone. */
export const ZONE_LEN = 6000
export const SLOW_TIME = 5

const RADIUS = 9
/** What touches rock: tail, middle and nose. */
const PROBES = [
  { dx: -12, r: 5 },
  { dx: 0, r: RADIUS },
  { dx: 14, r: 5 },
]
/** Closer to rock than this is a graze; a quarter of a second of it pays. */
const NEAR = 16
const GRAZE_TIME = 0.25
const SAFE_TIME = 1.2
const DYING = 1

export type Ship = {
  y: number
  /** Pixels a second, down. */
  vy: number
  /** The engine's output, 0 to 1. */
  thrust: number
}

export type Game = {
  cave: Cave
  ship: Ship
  /** Where the view begins. */
  camX: number
  /** Pixels a second as the distance gives it; slow time takes a third off. */
  speed: number
  t: number
  started: boolean
  dead: boolean
  /** Seconds left of the death, of being safe after a hit and of slow time. */
  deadT: number
  inv: number
  slowT: number
  shield: boolean
  bonus: number
  zone: number
  /** Gems taken in a row. */
  gemChain: number
  /** Seconds near rock towards the next graze. */
  grazeAcc: number
  grazing: boolean
}

export type Event =
  | { kind: 'zone' }
  | { kind: 'passed'; crystal: Crystal; points: number }
  | { kind: 'graze'; points: number }
  | { kind: 'gem'; at: Point; points: number }
  | { kind: 'orb'; orb: Orb }
  | { kind: 'shield' | 'crash' | 'over' }

export const speedAt = (camX: number) => Math.min(520, 240 + 0.012 * camX)
export const metres = ({ camX }: Game) => Math.floor(camX / 10)
export const score = (game: Game) => metres(game) + game.bonus
export const pace = ({ speed, slowT }: Game) => speed * (slowT > 0 ? 0.65 : 1)

export function newGame(chance: Chance): Game {
  const game: Game = {
    cave: newCave(),
    ship: { y: H / 2, vy: 0, thrust: 0 },
    camX: 0,
    speed: 240,
    t: 0,
    started: false,
    dead: false,
    deadT: 0,
    inv: 0,
    slowT: 0,
    shield: false,
    bonus: 0,
    zone: 0,
    gemChain: 0,
    grazeAcc: 0,
    grazing: false,
  }
  grow(game.cave, W + 40, chance)
  return game
}

/** The engine spools up and down; gravity takes what it leaves. */
export function fly(ship: Ship, held: boolean, dt: number) {
  ship.thrust += (Number(held) - ship.thrust) * closing(22, dt)
  drop(ship, 750 - 1750 * ship.thrust, dt)
  ship.vy = clamp(ship.vy, -420, 480)
}

export const bob = ({ amp, ph }: Crystal, t: number) => amp * Math.sin(2.2 * t + ph)

/** The least room between the ship at world x and rock or crystal; 0 or less when it touches. */
export function clearance(
  { cols, obs }: Pick<Cave, 'cols' | 'obs'>,
  x: number,
  y: number,
): { rock: number; crystal: number } {
  let rock = Infinity
  for (const { dx, r } of PROBES) {
    const { top, bot } = walls({ cols }, x + dx)
    rock = Math.min(rock, y - r - top, bot - y - r)
  }
  let crystal = Infinity
  for (const c of obs) crystal = Math.min(crystal, rectDistance(x, y, { ...c, y: c.y + c.oy }) - RADIUS)
  return { rock, crystal }
}

/** Lets `dt` seconds pass. */
export function step(game: Game, dt: number, held: boolean, chance: Chance): Event[] {
  const { cave, ship } = game
  if (game.dead && game.deadT <= 0) return []
  game.t += dt
  if (game.dead) {
    game.deadT -= dt
    return game.deadT <= 0 ? [{ kind: 'over' }] : []
  }
  if (!game.started) {
    ship.y = H / 2 + 10 * Math.sin(3 * game.t)
    return []
  }
  const events: Event[] = []
  game.inv = Math.max(0, game.inv - dt)
  game.slowT = Math.max(0, game.slowT - dt)
  game.speed = speedAt(game.camX)
  game.camX += pace(game) * dt
  if (game.camX >= (game.zone + 1) * ZONE_LEN) {
    game.zone++
    game.bonus += 250
    events.push({ kind: 'zone' })
  }
  fly(ship, held, dt)
  scroll(game, chance)

  const x = game.camX + SHIP_X
  const { rock, crystal } = clearance(cave, x, ship.y)
  if (rock < 0) {
    if (game.inv > 0) keepInside(game, x)
    else events.push(crash(game))
  }
  if (crystal < 0 && game.inv === 0 && !game.dead) events.push(crash(game))
  if (game.dead) return events
  return [...events, ...pass(game, x), ...graze(game, Math.min(rock, crystal), dt), ...collect(game, x)]
}

/** Leaves behind what the view has passed, and builds ahead of it. */
function scroll({ cave, camX, t }: Game, chance: Chance) {
  while (cave.cols[1].x < camX) cave.cols.shift()
  grow(cave, camX + W + 20, chance)
  cave.obs = cave.obs.filter(c => c.x >= camX - 50)
  cave.orbs = cave.orbs.filter(orb => orb.x >= camX - 50)
  for (const c of cave.obs) c.oy = bob(c, t)
}

/** Safe after a hit, the ship slides along the rock. */
function keepInside({ cave, ship }: Game, x: number) {
  const { top, bot } = walls(cave, x)
  const y = clamp(ship.y, top + 10, bot - 10)
  if (y === ship.y) return
  ship.y = y
  ship.vy *= -0.3
}

function crash(game: Game): Event {
  if (game.shield) {
    game.shield = false
    game.inv = SAFE_TIME
    game.ship.vy *= -0.5
    return { kind: 'shield' }
  }
  game.dead = true
  game.deadT = DYING
  return { kind: 'crash' }
}

function pass(game: Game, x: number): Event[] {
  const behind = game.cave.obs.filter(c => !c.passed && c.x + c.w < x - RADIUS)
  return behind.map(crystal => {
    const points = crystal.amp ? 50 : 20
    crystal.passed = true
    game.bonus += points
    return { kind: 'passed', crystal, points }
  })
}

/** The time near rock adds up, also over several skims. */
function graze(game: Game, room: number, dt: number): Event[] {
  game.grazing = room > 0 && room < NEAR
  if (game.grazing) game.grazeAcc += dt
  if (game.grazeAcc <= GRAZE_TIME) return []
  game.grazeAcc = 0
  game.bonus += 10
  return [{ kind: 'graze', points: 10 }]
}

function collect(game: Game, x: number): Event[] {
  const { cave, ship } = game
  const events: Event[] = []
  const within = (at: Point, reach: number) => Math.hypot(at.x - x, at.y - ship.y) < reach
  cave.gems = cave.gems.filter(at => {
    if (within(at, 24)) {
      game.gemChain++
      const points = 50 * Math.min(5, game.gemChain)
      game.bonus += points
      events.push({ kind: 'gem', at, points })
      return false
    }
    const missed = at.x < x - 30
    if (missed) game.gemChain = 0
    return !missed
  })
  cave.orbs = cave.orbs.filter(orb => {
    if (!within(orb, 26)) return true
    if (orb.kind === 'slow') game.slowT = SLOW_TIME
    else game.shield = true
    events.push({ kind: 'orb', orb })
    return false
  })
  return events
}
