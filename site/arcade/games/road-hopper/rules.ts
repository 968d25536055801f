import type { Helpers } from '../../contract'
import { type Dir, UP } from '../../kit/play/steer'
import { buildLanes, type Lane, moveLane, sunk, type Thing, W } from './lanes'

/** Pixels a row, and a hop. */
export const CELL = 40
/** Seconds a hop. */
export const HOP = 0.13
/** While more than this share of a hop is left, a press waits for its end. */
const EARLY = 0.45
const ROW_HOME = 1
export const ROW_MEDIAN = 7
export const ROW_START = 13
/** The middles of the burrows. */
export const SLOTS = [80, 240, 400, 560, 720]
/** How far from the middle of a burrow or a stopwatch a hop may end. */
const REACH = 26
/** Seconds that a death, and a stopwatch's effect, last. */
export const DYING = 1.2
const SLOW = 4

export type Critter = {
  /** Its middle. */
  x: number
  row: number
  /** Seconds left of the hop. */
  hop: number
  face: Dir
  /** Where it hopped from. */
  from: { x: number; row: number }
}
export type DeathKind = 'water' | 'car' | 'bonk'

export type Game = {
  level: number
  lives: number
  critter: Critter
  lanes: Lane[]
  /** The filled burrows. */
  homes: number[]
  /** Seconds left for this crossing, and the last whole second that was warned of. */
  timer: number
  warned: number
  /** The highest row of this crossing. */
  top: number
  /** A press that waits for the end of the hop. */
  next?: Dir
  /** Burrows filled since the last death. */
  streak: number
  /** Seconds left of slow motion, and of the death sequence. */
  slow: number
  dying: number
  death?: DeathKind
  fly?: { slot: number; t: number }
  watch?: { x: number; t: number }
  /** Seconds until the next one comes. */
  flyIn: number
  watchIn: number
  /** From level 3 on. */
  snake?: { x: number; dir: 1 | -1; speed: number }
  over: boolean
  /** What happened since the caller last emptied the list. */
  events: Event[]
}

export type Event =
  | { kind: 'hop'; points: number }
  | { kind: 'slow' | 'tick' }
  | { kind: 'home'; slot: number; points: number; fly: boolean; times: number }
  | { kind: 'level'; bonus: number }
  | { kind: 'died'; why: string; streak: number }
  | { kind: 'over'; text: string }

export type Chance = Pick<Helpers, 'rand' | 'randInt'>

export const maxTime = ({ level }: Game) => Math.max(18, 32 - 2 * level)
/** What a streak multiplies the points of a burrow with. */
export const multiplier = (streak: number) => Math.min(3, 1 + 0.5 * streak)

export function newGame(chance: Chance): Game {
  const game: Game = {
    level: 1,
    lives: 4,
    critter: { x: 0, row: 0, hop: 0, face: UP, from: { x: 0, row: 0 } },
    lanes: [],
    homes: [],
    timer: 0,
    warned: 0,
    top: ROW_START,
    streak: 0,
    slow: 0,
    dying: 0,
    flyIn: 6,
    watchIn: 9,
    over: false,
    events: [],
  }
  startLevel(game, chance)
  reset(game)
  return game
}

export function startLevel(game: Game, chance: Chance) {
  game.lanes = buildLanes(game.level, chance)
  game.snake = game.level < 3 ? undefined : { x: -60, dir: 1, speed: 50 + 6 * game.level }
}

/** A new crossing. */
function reset(game: Game) {
  const at = { x: W / 2, row: ROW_START }
  game.critter = { ...at, hop: 0, face: UP, from: at }
  game.top = ROW_START
  game.timer = maxTime(game)
  game.warned = 6
  game.next = undefined
  game.death = undefined
}

function die(game: Game, why: string, death: DeathKind) {
  game.lives--
  game.dying = DYING
  game.death = death
  game.events.push({ kind: 'died', why, streak: game.streak })
  game.streak = 0
  game.next = undefined
}

// Hops

export function hop(game: Game, dir: Dir, chance: Chance) {
  const { critter } = game
  if (game.dying > 0 || game.over) return
  // Over open water it must land first: or quick feet would cross the river without a log.
  if (critter.hop > EARLY * HOP || (critter.hop > 0 && !afloat(game))) {
    game.next = dir
    return
  }
  game.next = undefined
  const row = critter.row + dir.y
  const x = critter.x + CELL * dir.x
  if (row < ROW_HOME || row > ROW_START || x < 19 || x > W - 19) return
  game.critter = { x, row, hop: HOP, face: dir, from: { x: critter.x, row: critter.row } }
  game.events.push({ kind: 'hop', points: row < game.top ? 10 : 0 })
  game.top = Math.min(game.top, row)
  if (row === ROW_MEDIAN && game.watch && Math.abs(game.watch.x - x) < REACH) {
    game.slow = SLOW
    game.watch = undefined
    game.watchIn = chance.rand(14, 20)
    game.events.push({ kind: 'slow' })
  }
  if (row === ROW_HOME) enter(game, x, chance)
}

function enter(game: Game, x: number, chance: Chance) {
  const slot = SLOTS.findIndex(middle => Math.abs(middle - x) < REACH)
  if (slot < 0) return die(game, 'Bonk! Missed the burrow', 'bonk')
  if (game.homes.includes(slot)) return die(game, 'That burrow is taken', 'bonk')
  game.homes.push(slot)
  const fly = game.fly?.slot === slot
  if (fly) {
    game.fly = undefined
    game.flyIn = 8
  }
  const times = multiplier(game.streak++)
  const points = Math.round((50 + 10 * Math.floor(game.timer) + (fly ? 200 : 0)) * times)
  game.events.push({ kind: 'home', slot, points, fly, times })
  if (game.homes.length === SLOTS.length) {
    const bonus = 1000 * game.level
    game.level++
    game.homes = []
    startLevel(game, chance)
    game.events.push({ kind: 'level', bonus })
  }
  reset(game)
}

// Time

/** Lets `dt` seconds pass, at most a sixtieth. */
export function step(game: Game, dt: number, chance: Chance) {
  if (game.over) return
  const worldDt = game.slow > 0 ? 0.45 * dt : dt
  game.slow = Math.max(0, game.slow - dt)
  for (const lane of game.lanes) moveLane(lane, worldDt)
  const { snake } = game
  if (snake) {
    snake.x += snake.dir * snake.speed * worldDt
    if (snake.x > W + 60) snake.dir = -1
    if (snake.x < -60) snake.dir = 1
  }
  visitFly(game, dt, worldDt, chance)
  visitWatch(game, dt, chance)
  if (game.dying > 0) {
    game.dying -= dt
    if (game.dying > 0) return
    if (game.lives > 0) return reset(game)
    game.over = true
    game.events.push({ kind: 'over', text: `Out of hops on level ${game.level}` })
    return
  }
  game.critter.hop = Math.max(0, game.critter.hop - dt)
  if (game.next && game.critter.hop === 0 && afloat(game)) hop(game, game.next, chance)
  if (game.dying <= 0) meetDangers(game, dt, worldDt)
}

function visitFly(game: Game, dt: number, worldDt: number, { rand, randInt }: Chance) {
  game.flyIn -= worldDt
  if (!game.fly && game.flyIn <= 0) {
    const free = SLOTS.map((_, slot) => slot).filter(slot => !game.homes.includes(slot))
    game.fly = { slot: free[randInt(0, free.length - 1)], t: 5 }
    game.flyIn = rand(6, 10)
  } else if (game.fly) {
    game.fly.t -= dt
    if (game.fly.t <= 0) game.fly = undefined
  }
}

function visitWatch(game: Game, dt: number, { rand, randInt }: Chance) {
  game.watchIn -= dt
  if (!game.watch && game.watchIn <= 0 && game.slow <= 0) {
    game.watch = { x: 20 + CELL * randInt(1, 18), t: 7 }
    game.watchIn = rand(12, 18)
  } else if (game.watch) {
    game.watch.t -= dt
    if (game.watch.t <= 0) game.watch = undefined
  }
}

/** What the clock and the critter's row do to it. */
function meetDangers(game: Game, dt: number, worldDt: number) {
  const { critter, snake } = game
  game.timer -= dt
  const left = Math.max(0, Math.ceil(game.timer))
  if (left < game.warned && game.timer < 5) {
    game.warned = left
    game.events.push({ kind: 'tick' })
  }
  if (game.timer <= 0) return die(game, 'Time ran out', 'bonk')
  if (snake && critter.row === ROW_MEDIAN && Math.abs(critter.x - snake.x) < 30) {
    return die(game, 'Hiss! The snake got you', 'bonk')
  }
  const lane = laneAt(game, critter.row)
  if (!lane) return
  if (lane.kind === 'car') {
    const hit = lane.things.some(({ x, w }) => critter.x + 13 > x && critter.x - 13 < x + w)
    if (hit) die(game, 'Splat! Watch the traffic', 'car')
  } else if (critter.hop <= 0) {
    if (!carrier(lane, critter.x)) return die(game, 'Splash! Into the river', 'water')
    critter.x += lane.dir * lane.speed * worldDt
    if (critter.x < 6 || critter.x > W - 6) die(game, 'Swept away', 'water')
  }
}

const laneAt = ({ lanes }: Game, row: number) => lanes.find(lane => lane.row === row)

/** What keeps a critter dry there; only rafts dive. */
function carrier({ kind, things }: Lane, at: number): Thing | undefined {
  const carries = (thing: Thing) => kind === 'log' || !sunk(thing)
  return things.find(thing => thing.x - 4 < at && at < thing.x + thing.w + 4 && carries(thing))
}

/** Would the critter stay dry if it landed now? */
function afloat(game: Game): boolean {
  const lane = laneAt(game, game.critter.row)
  return !lane || lane.kind === 'car' || !!carrier(lane, game.critter.x)
}
