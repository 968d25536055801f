/** Lengths in pixels, speeds in pixels a second. */
export const W = 800
export const H = 600
/** Height of a block. */
export const BH = 30
const BASE_W = 320
/** The top of floor 0. */
export const BASE_Y = H - 60
/** A drop that is off by less keeps the whole block; off by less than `GREAT` it still earns a little more. */
const PERFECT = 6
const GREAT = 14
/** Perfect drops in a row from which on the blocks grow back. */
export const GROWING = 3
/** Seconds from the miss to the end. */
const DYING = 1.4

export type Floor = {
  /** The left edge. */
  x: number
  w: number
  /** In degrees. */
  hue: number
  gold: boolean
}
export type Block = Floor & {
  dir: 1 | -1
  speed: number
  /** A surging block, and how far it is in its surge, in radians. */
  wavy: boolean
  ph: number
}
export type Game = {
  /** Bottom first. */
  stack: Floor[]
  /** The sliding block; none once the game is lost. */
  current?: Block
  score: number
  streak: number
  bestStreak: number
  perfects: number
  /** Safety nets held: 0 or 1. */
  shield: number
  deadT: number
}

/** `i` is the floor that was dropped for. */
export type Event =
  | { kind: 'net' | 'miss'; block: Block; i: number }
  | { kind: 'perfect'; floor: Floor; i: number; streak: number; points: number; net: boolean }
  /** `rest` is what has been cut off; it falls to the side `dir`. */
  | { kind: 'cut'; floor: Floor; i: number; rest: Floor; dir: 1 | -1; points: number; great: boolean }
  | { kind: 'milestone'; height: number; points: number }
  | { kind: 'over' }

/** The top of floor i; the higher, the smaller. */
export const levelY = (i: number) => BASE_Y - BH * i
export const height = ({ stack }: Game) => stack.length - 1

export function newGame(): Game {
  const base = { x: (W - BASE_W) / 2, w: BASE_W, hue: 200, gold: false }
  const game: Game = {
    stack: [base],
    score: 0,
    streak: 0,
    bestStreak: 0,
    perfects: 0,
    shield: 0,
    deadT: DYING,
  }
  game.current = nextBlock(game)
  return game
}

export function nextBlock({ stack }: Game): Block {
  const n = stack.length
  const { w } = stack[n - 1]
  const fromLeft = n % 2 === 1
  const gold = n % 15 === 0
  return {
    x: fromLeft ? -0.3 * w : W - 0.7 * w,
    w,
    hue: (200 + 9 * n) % 360,
    gold,
    dir: fromLeft ? 1 : -1,
    speed: Math.min(720, 220 + 13 * n) * (n % 10 ? 1 : 0.75),
    wavy: n >= 25 && n % 4 === 0 && !gold,
    ph: 0,
  }
}

export function step(game: Game, dt: number): Event[] {
  if (game.current) {
    slide(game.current, dt)
    return []
  }
  if (game.deadT <= 0) return []
  game.deadT -= dt
  return game.deadT <= 0 ? [{ kind: 'over' }] : []
}

function slide(block: Block, dt: number) {
  const { w } = block
  if (block.wavy) block.ph += 3.2 * dt
  block.x += block.dir * block.speed * (1 + 0.55 * Math.sin(block.ph)) * dt
  if (block.x < -0.3 * w) Object.assign(block, { x: -0.3 * w, dir: 1 })
  if (block.x > W - 0.7 * w) Object.assign(block, { x: W - 0.7 * w, dir: -1 })
}

export function drop(game: Game): Event[] {
  const { current: block, stack } = game
  if (!block) return []
  const i = stack.length
  const prev = stack[i - 1]
  const left = Math.max(block.x, prev.x)
  const right = Math.min(block.x + block.w, prev.x + prev.w)
  if (right <= left) {
    const saved = game.shield > 0
    if (saved) Object.assign(game, { shield: 0, streak: 0 })
    game.current = saved ? nextBlock(game) : undefined
    return [{ kind: saved ? 'net' : 'miss', block, i }]
  }
  const off = Math.abs(block.x - prev.x)
  const placed = off < PERFECT ? settle(game, block, prev) : cut(game, block, left, right, off < GREAT)
  const events: Event[] = [placed]
  game.score += placed.points
  if (i % 10 === 0) {
    const points = 10 * i
    game.score += points
    events.push({ kind: 'milestone', height: i, points })
  }
  game.current = nextBlock(game)
  return events
}

type Placed = Extract<Event, { kind: 'perfect' | 'cut' }>

function settle(game: Game, { hue, gold }: Block, { x, w }: Floor): Placed {
  const { stack } = game
  const streak = ++game.streak
  game.perfects++
  game.bestStreak = Math.max(game.bestStreak, streak)
  const grown = streak < GROWING ? 0 : Math.min(12, BASE_W - w)
  const floor = { x: x - grown / 2, w: w + grown, hue, gold }
  const net = gold && !game.shield
  if (net) game.shield = 1
  const points = (10 + 5 * Math.min(streak, 10)) * (gold ? 5 : 1)
  return { kind: 'perfect', floor, i: stack.push(floor) - 1, streak, points, net }
}

function cut(game: Game, block: Block, left: number, right: number, great: boolean): Placed {
  const { stack } = game
  const { x, w, hue, gold } = block
  game.streak = 0
  const floor = { x: left, w: right - left, hue, gold: false }
  const dir = x < left ? -1 : 1
  const rest = { x: dir < 0 ? x : right, w: w - floor.w, hue, gold }
  return { kind: 'cut', floor, i: stack.push(floor) - 1, rest, dir, points: great ? 15 : 10, great }
}
