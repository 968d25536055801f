/** Positions are pixels of the screen: the pillars move left past the plane. */
import type { Helpers } from '../../contract'
import type { Point } from '../../kit/basics/geometry'
import { clamp } from '../../kit/basics/number'

export const GROUND = 550
/** The plane's place on the screen. */
export const PX = 200
/** Width of a pillar. */
export const PILLAR = 70
/** The plane flies no higher and no lower. */
const TOP = 10
const LOWEST = GROUND - 10
/** Half the plane's width and height where it touches. */
const HALF = { w: 15, h: 7 }
/** Closer to a gap's edge than this pays. */
const CLOSE = 14
const FALL_TIME = 2
/** Pillars that pay double. */
const DOUBLED = 8

export type Medal = { at: number; name: string; color: string }
export const MEDALS: readonly Medal[] = [
  { at: 10, name: 'Bronze', color: '#cd7f32' },
  { at: 25, name: 'Silver', color: '#dfe6e9' },
  { at: 50, name: 'Gold', color: '#ffd84f' },
  { at: 100, name: 'Platinum', color: '#9ff3ff' },
]

export type Pillar = {
  /** The left side. */
  x: number
  /** Top and height of the gap. */
  top: number
  g: number
  /** Where the gap's top was when the pillar came in. */
  home: number
  hue: number
  /** The gap moves up and down; `ph` is its phase. */
  mover: boolean
  ph: number
  passed: boolean
  close: boolean
  /** No longer solid: the shield saved the plane here. */
  ghost: boolean
}

export type Game = {
  y: number
  /** Pixels a second, down. */
  vy: number
  speed: number
  started: boolean
  dead: boolean
  over: boolean
  /** Seconds since the crash, and to the next pillar. */
  deadT: number
  spawnT: number
  score: number
  /** Pillars behind the plane. */
  passed: number
  pillars: Pillar[]
  /** Pillars in whose gaps a star rides. */
  stars: Pillar[]
  sinceStar: number
  /** Where a shield and a doubler float, to be picked up. */
  shieldPU?: Point
  dblPU?: Point
  shield: boolean
  /** Pillars left at double points. */
  dbl: number
  closeChain: number
}

export type Event =
  | { kind: 'passed'; pillar: Pillar; close: number; points: number }
  | { kind: 'medal'; count: number }
  | { kind: 'zone' | 'star' | 'shield' | 'double' | 'single' | 'saved' | 'crash' | 'over' }

export type Chance = Pick<Helpers, 'rand'>

export const newGame = (): Game => ({
  y: 300,
  vy: 0,
  speed: 210,
  started: false,
  dead: false,
  over: false,
  deadT: 0,
  spawnT: 0,
  score: 0,
  passed: 0,
  pillars: [],
  stars: [],
  sinceStar: 0,
  shield: false,
  dbl: 0,
  closeChain: 0,
})

/** How many medals a run of that many pillars earns. */
export const medalsFor = (passed: number) => MEDALS.filter(({ at }) => passed >= at).length
export const inGap = ({ x, top, g }: Pillar): Point => ({ x: x + PILLAR / 2, y: top + g / 2 })

/** Throws the plane up, whatever its speed was. */
export function flap(game: Game) {
  game.started = true
  game.vy = -400
}

export function addPillar(game: Game, { rand }: Chance) {
  const { passed, pillars } = game
  const last = pillars.at(-1)
  const g = Math.max(125, 190 - 2.5 * passed)
  /** How far a gap may be from the one before. */
  const reach = 120 + Math.min(220, 7 * passed)
  const low = Math.max(70, last ? last.home - reach : 0)
  const high = Math.min(GROUND - g - 50, last ? last.home + reach : GROUND)
  const top = rand(low, Math.max(low, high))
  const pillar: Pillar = {
    x: 840,
    top,
    home: top,
    g,
    hue: last ? (last.hue + 17) % 360 : 0,
    mover: passed >= 15 && rand(0, 1) < 0.35 + Math.min(0.3, 0.004 * passed),
    ph: rand(0, 6),
    passed: false,
    close: false,
    ghost: false,
  }
  pillars.push(pillar)
  addPickup(game, pillar, rand)
}

/** At most one thing to take with each pillar. */
function addPickup(game: Game, pillar: Pillar, rand: Chance['rand']) {
  const { passed } = game
  const x = pillar.x + PILLAR + 120
  game.sinceStar++
  if (game.sinceStar >= 3 && rand(0, 1) < 0.5) {
    game.stars.push(pillar)
    game.sinceStar = 0
  } else if (!game.shield && !game.shieldPU && passed > 8 && rand(0, 1) < 0.08) {
    game.shieldPU = { x, y: rand(120, 430) }
  } else if (!game.dbl && !game.dblPU && !game.shieldPU && passed > 5 && rand(0, 1) < 0.07) {
    game.dblPU = { x, y: clamp(inGap(pillar).y + rand(-60, 60), 120, 430) }
  }
}

/** Lets `dt` seconds pass. */
export function step(game: Game, dt: number, chance: Chance): Event[] {
  if (!game.started || game.over) return []
  game.vy = Math.min(700, game.vy + 1300 * dt)
  game.y += game.vy * dt
  if (game.y < TOP) {
    game.y = TOP
    game.vy = 0
  }
  if (game.dead) return fall(game, dt)

  game.speed = Math.min(370, 210 + 4 * game.passed)
  game.spawnT -= dt
  if (game.spawnT <= 0) {
    addPillar(game, chance)
    game.spawnT = 300 / game.speed + 0.55
  }
  const events: Event[] = []
  scroll(game, dt)
  for (const pillar of game.pillars) {
    touch(game, pillar, events)
    if (game.dead) return events
    if (!pillar.passed && pillar.x + PILLAR < PX - 12) pass(game, pillar, events)
  }
  collect(game, events)
  if (game.y > LOWEST) {
    game.shield = false
    crash(game, events)
  }
  return events
}

function fall(game: Game, dt: number): Event[] {
  game.deadT += dt
  if (game.y < LOWEST && game.deadT <= FALL_TIME) return []
  game.y = Math.min(LOWEST, game.y)
  game.over = true
  return [{ kind: 'over' }]
}

function scroll(game: Game, dt: number) {
  const way = game.speed * dt
  for (const pillar of game.pillars) {
    pillar.x -= way
    if (!pillar.mover) continue
    pillar.ph += 1.6 * dt
    pillar.top = clamp(pillar.top + 60 * Math.cos(pillar.ph) * dt, 50, GROUND - pillar.g - 30)
  }
  game.pillars = game.pillars.filter(({ x }) => x >= -80)
  for (const slot of ['shieldPU', 'dblPU'] as const) {
    const at = game[slot]
    if (!at) continue
    at.x -= way
    if (at.x < -30) game[slot] = undefined
  }
}

const beside = ({ x }: Pillar) => PX + HALF.w > x && PX - HALF.w < x + PILLAR

function touch(game: Game, pillar: Pillar, events: Event[]) {
  if (pillar.ghost || !beside(pillar)) return
  const room = Math.min(game.y - pillar.top, pillar.top + pillar.g - game.y) - HALF.h
  if (room < 0) crash(game, events)
  else if (room < CLOSE) pillar.close = true
}

/** The shield turns the pillars that it meets into ghosts; without one the plane falls. */
function crash(game: Game, events: Event[]) {
  if (game.shield) {
    game.shield = false
    game.vy = -300
    for (const pillar of game.pillars) if (beside(pillar)) pillar.ghost = true
    events.push({ kind: 'saved' })
    return
  }
  game.dead = true
  game.closeChain = 0
  events.push({ kind: 'crash' })
}

function pass(game: Game, pillar: Pillar, events: Event[]) {
  const times = game.dbl > 0 ? 2 : 1
  pillar.passed = true
  game.passed++
  game.closeChain = pillar.close && !pillar.ghost ? game.closeChain + 1 : 0
  const bonus = Math.min(5, game.closeChain)
  game.score += times * (1 + bonus)
  events.push({ kind: 'passed', pillar, close: game.closeChain, points: times * bonus })
  if (game.dbl > 0 && --game.dbl === 0) events.push({ kind: 'single' })
  if (MEDALS.some(({ at }) => at === game.passed)) events.push({ kind: 'medal', count: medalsFor(game.passed) })
  if (game.passed % 10 === 0) events.push({ kind: 'zone' })
}

function collect(game: Game, events: Event[]) {
  const within = (at: Point | undefined, reach: number) =>
    !!at && Math.abs(at.x - PX) < reach && Math.abs(at.y - game.y) < reach
  game.stars = game.stars.filter(pillar => {
    const at = inGap(pillar)
    if (!within(at, 22)) return at.x >= -40
    game.score += 3
    events.push({ kind: 'star' })
    return false
  })
  if (within(game.shieldPU, 24)) {
    game.shieldPU = undefined
    game.shield = true
    events.push({ kind: 'shield' })
  }
  if (within(game.dblPU, 24)) {
    game.dblPU = undefined
    game.dbl = DOUBLED
    events.push({ kind: 'double' })
  }
}
