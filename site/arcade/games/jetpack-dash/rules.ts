/** Positions are pixels of the screen: the corridor moves left past the hero. Ten pixels make a metre. */
import type { Helpers } from '../../contract'
import { type Point, segmentDistance } from '../../kit/basics/geometry'
import { clamp } from '../../kit/basics/number'

export const CEIL = 50
export const FLOOR = 540
/** The hero's place on the screen. */
export const PX = 180
/** The hero's centre when standing on the floor. */
export const STAND = FLOOR - 16
/** Where sections come in. */
const ENTRY = 880
/** The least way between the end of a zapper and what follows: enough to get from the ceiling to any lane. */
const ROOM = 200
/** Metres at which it gets no harder. */
const HARDEST = 6000
/** Seconds from the deadly hit to the end of the round. */
const DYING = 1.6

/** A beam of `len` pixels between two orbs, turning by `spin` radians a second. */
export type Zapper = Point & { len: number; ang: number; spin: number }
/** Waits `warn` seconds at the edge before it flies; a tracking one follows the hero's height meanwhile. */
export type Missile = Point & { warn: number; track: boolean }
export type Cause = 'Zapped!' | 'Hit by a missile!'

export type Game = {
  y: number
  /** Pixels a second, down. */
  vy: number
  /** Metres. */
  dist: number
  speed: number
  coins: number
  obstacles: Zapper[]
  coinList: Point[]
  /** Shields. */
  pickups: Point[]
  missiles: Missile[]
  /** Pixels to the next section, seconds to the next missile, metres of the next milestone. */
  nextObs: number
  nextMissile: number
  milestone: number
  shield: boolean
  dead: boolean
  deadT: number
  cause?: Cause
}

export type Event =
  | { kind: 'milestone'; metres: number }
  | { kind: 'coin' | 'blast'; at: Point }
  | { kind: 'shield' | 'saved' | 'launch' | 'died' | 'over' }

export type Chance = Pick<Helpers, 'rand'>

export const newGame = (): Game => ({
  y: 520,
  vy: 0,
  dist: 0,
  speed: 260,
  coins: 0,
  obstacles: [],
  coinList: [],
  pickups: [],
  missiles: [],
  nextObs: 500,
  nextMissile: 6,
  milestone: 500,
  shield: false,
  dead: false,
  deadT: 0,
})

export const metres = ({ dist }: Game) => Math.floor(dist)
export const score = (game: Game) => metres(game) + 5 * game.coins
export const grounded = ({ y }: Game) => y >= STAND - 0.5
/** 0 at the start, 1 at the hardest. */
const diff = ({ dist }: Game) => Math.min(1, dist / HARDEST)

/** The orbs at both ends of the beam. */
export function ends({ x, y, len, ang }: Zapper): [number, number, number, number] {
  const dx = (Math.cos(ang) * len) / 2
  const dy = (Math.sin(ang) * len) / 2
  return [x - dx, y - dy, x + dx, y + dy]
}

function spawnSection(game: Game, { rand }: Chance) {
  const hard = diff(game)
  const kind = rand(0, 1)
  /** How far the section reaches. */
  let width = 0
  if (kind < 0.55) {
    width = 90 + rand(0, 70 + 80 * hard)
    addZapper(game, width, hard, rand)
    game.nextObs = Math.max(width + ROOM, rand(260, 480) - 90 * hard)
  } else if (kind < 0.8) {
    addCoins(game, rand)
    game.nextObs = 340
  } else {
    addGate(game, 150 - 30 * hard, rand)
    game.nextObs = 320
  }
  if (rand(0, 1) < 0.06 && !game.shield) {
    game.pickups.push({ x: ENTRY + Math.max(150, width + 60), y: rand(110, 480) })
  }
}

function addZapper({ obstacles }: Game, len: number, hard: number, rand: Chance['rand']) {
  const turns = rand(0, 1) < 0.15 + 0.4 * hard
  const fixed = [0, Math.PI / 2, Math.PI / 4, -Math.PI / 4]
  obstacles.push({
    x: ENTRY + len / 2,
    y: rand(CEIL + 40, FLOOR - 40),
    len,
    ang: turns ? rand(0, Math.PI) : fixed[Math.floor(rand(0, 4))],
    spin: turns ? (1 + 1.2 * hard) * (rand(0, 1) < 0.5 ? 1 : -1) : 0,
  })
}

function addCoins({ coinList }: Game, rand: Chance['rand']) {
  const cy = rand(110, 460)
  const shape = Math.floor(rand(0, 3))
  for (let i = 0; i < 10; i++) {
    const x = ENTRY + 30 * i
    if (shape === 0) for (const row of [-28, 0, 28]) coinList.push({ x, y: cy + row })
    else coinList.push({ x, y: shape === 1 ? cy - 6 * i : cy + 50 * Math.sin(i / 1.6) })
  }
}

/** Two upright zappers with a lane between them, and coins in the lane. */
function addGate({ obstacles, coinList }: Game, gap: number, rand: Chance['rand']) {
  const gy = rand(CEIL + 40 + gap / 2, FLOOR - 40 - gap / 2)
  const walls = [
    [CEIL + 10, gy - gap / 2],
    [gy + gap / 2, FLOOR - 10],
  ]
  for (const [top, bottom] of walls) {
    const len = bottom - top
    if (len > 30) obstacles.push({ x: ENTRY, y: (top + bottom) / 2, len, ang: Math.PI / 2, spin: 0 })
  }
  for (const dx of [-45, -15, 15, 45]) coinList.push({ x: ENTRY + dx, y: gy })
}

/** Lets `dt` seconds pass. */
export function step(game: Game, dt: number, held: boolean, chance: Chance): Event[] {
  if (game.dead) return slide(game, dt)
  const events: Event[] = []
  game.speed = 260 + 260 * diff(game)
  fly(game, held, dt)
  const way = game.speed * dt
  game.dist += way / 10
  game.nextObs -= way
  if (game.nextObs <= 0) spawnSection(game, chance)
  if (game.dist >= game.milestone) {
    events.push({ kind: 'milestone', metres: game.milestone })
    game.milestone += 500
  }
  scroll(game, way, dt)
  touchZappers(game, events)
  if (game.dead) return events
  collect(game, events)
  launch(game, dt, chance)
  flyMissiles(game, dt, events)
  return events
}

function fly(game: Game, held: boolean, dt: number) {
  game.vy = clamp(game.vy + (held ? -2300 : 1500) * dt, -520, 620)
  game.y += game.vy * dt
  if (game.y <= CEIL + 20) {
    game.y = CEIL + 20
    game.vy = Math.max(0, game.vy)
  } else if (game.y >= STAND) {
    game.y = STAND
    game.vy = 0
  }
}

/** All that hangs in the corridor moves with it. */
function scroll(game: Game, way: number, dt: number) {
  for (const zapper of game.obstacles) zapper.ang += zapper.spin * dt
  for (const list of [game.obstacles, game.coinList, game.pickups]) for (const thing of list) thing.x -= way
  game.obstacles = game.obstacles.filter(({ x }) => x >= -200)
  game.coinList = game.coinList.filter(({ x }) => x >= -20)
  game.pickups = game.pickups.filter(({ x }) => x >= -30)
}

function touchZappers(game: Game, events: Event[]) {
  game.obstacles = game.obstacles.filter(zapper => {
    if (game.dead || segmentDistance(PX, game.y, ...ends(zapper)) >= 20) return true
    hurt(game, 'Zapped!', events)
    return game.dead
  })
}

/** The shield takes the hit, else the hero dies. */
function hurt(game: Game, what: Cause, events: Event[]) {
  if (game.shield) {
    game.shield = false
    events.push({ kind: 'saved' })
    return
  }
  game.dead = true
  game.deadT = DYING
  game.vy = -300
  game.cause = what
  events.push({ kind: 'died' })
}

function collect(game: Game, events: Event[]) {
  const far = (at: Point, reach: number) => Math.hypot(at.x - PX, at.y - game.y) >= reach
  game.coinList = game.coinList.filter(at => {
    if (far(at, 26)) return true
    game.coins++
    events.push({ kind: 'coin', at })
    return false
  })
  game.pickups = game.pickups.filter(at => {
    if (far(at, 30)) return true
    game.shield = true
    events.push({ kind: 'shield' })
    return false
  })
}

/** Announces the next missile, and a second one when it is hard. */
function launch(game: Game, dt: number, { rand }: Chance) {
  const hard = diff(game)
  game.nextMissile -= dt
  if (game.nextMissile > 0 || game.dist <= 150) return
  const x = ENTRY - 20
  game.missiles.push({ x, y: game.y, warn: 1.3 - 0.4 * hard, track: true })
  game.nextMissile = 4.5 - 2.5 * hard + rand(0, 2)
  if (hard > 0.5 && rand(0, 1) < 0.4) game.missiles.push({ x, y: rand(90, 500), warn: 1.6, track: false })
}

function flyMissiles(game: Game, dt: number, events: Event[]) {
  game.missiles = game.missiles.filter(missile => {
    if (game.dead) return true
    if (missile.warn > 0) {
      missile.warn -= dt
      if (missile.track && missile.warn > 0.45) missile.y += (game.y - missile.y) * Math.min(1, 3 * dt)
      if (missile.warn <= 0) events.push({ kind: 'launch' })
      return true
    }
    missile.x -= (game.speed + 420) * dt
    if (Math.abs(missile.x - PX) < 28 && Math.abs(missile.y - game.y) < 18) {
      events.push({ kind: 'blast', at: missile })
      hurt(game, 'Hit by a missile!', events)
      return false
    }
    return missile.x >= -60
  })
}

/** The fallen hero hops while the corridor slides to a stop. */
function slide(game: Game, dt: number): Event[] {
  if (game.deadT <= 0) return []
  game.speed *= 0.985 ** (60 * dt)
  const way = game.speed * dt
  game.dist += way / 10
  scroll(game, way, dt)
  for (const missile of game.missiles) if (missile.warn <= 0) missile.x -= (game.speed + 420) * dt
  game.vy += 1400 * dt
  game.y += game.vy * dt
  if (game.y > STAND) {
    game.y = STAND
    game.vy *= -0.4
  }
  game.deadT -= dt
  return game.deadT <= 0 ? [{ kind: 'over' }] : []
}
