import type { Helpers } from '../../contract'
import { apart, type Point } from '../../kit/basics/geometry'
import { clamp, TAU } from '../../kit/basics/number'

/** Lengths in pixels, times in seconds. */
export const W = 800
export const H = 600
/** The targets live below the band with the score. */
export const TOP = 56
export const ROUND = 45
const MOST_TIME = ROUND + 15
export const FRENZY = 5
/** Hits in a row for the next multiplier, and the highest of them. */
export const STEP = 4
export const MOST = 6
/** How far beside a target a shot still hits; bombs are hit only within their edge. */
const REACH = 6
/** A finger on a small screen comes down up to this far beside what it means. */
const FINGER = 20
/** The share of its life in which a target springs up. */
const SPRING = 0.12

export type Kind = 'n' | 'clock' | 'star' | 'split' | 'bomb' | 'mini'
export type Target = Point & {
  kind: Kind
  /** The full radius; `radius` gives the one it has now. */
  r0: number
  life: number
  t: number
  vx: number
  vy: number
  hue: number
}

export type Game = {
  targets: Target[]
  score: number
  /** Seconds left, and seconds played. */
  time: number
  elapsed: number
  spawnT: number
  combo: number
  bestCombo: number
  hits: number
  shots: number
  frenzy: number
  /** The whole second that was announced last. */
  lastSec: number
  ended: boolean
}

export type Event =
  | { kind: 'miss'; at: Point }
  | { kind: 'bomb' | 'clock' | 'star' | 'split' | 'expired'; target: Target }
  | { kind: 'pop'; target: Target; r: number; points: number; bullseye: boolean }
  | { kind: 'streak'; combo: number }
  | { kind: 'second'; left: number }
  | { kind: 'over' }

type Chance = Pick<Helpers, 'rand' | 'randInt'>

export const newGame = (): Game => ({
  targets: [],
  score: 0,
  time: ROUND,
  elapsed: 0,
  spawnT: 0.4,
  combo: 0,
  bestCombo: 0,
  hits: 0,
  shots: 0,
  frenzy: 0,
  lastSec: ROUND,
  ended: false,
})

/** How hard it has become: 1 after the plain time, a little more while clocks prolong the game. */
const prog = ({ elapsed }: Game) => clamp(elapsed / ROUND, 0, 1.4)
export const multiplier = ({ combo }: Game) => Math.min(MOST, 1 + Math.floor(combo / STEP))
export const fmul = ({ frenzy }: Game) => (frenzy > 0 ? 2 : 1)
export const accuracy = ({ hits, shots }: Game) => Math.round((100 * hits) / Math.max(1, shots))

/** From 0 to 1, past it on the way. */
const easeBack = (x: number) => 1 + 2.9 * (x - 1) ** 3 + 1.9 * (x - 1) ** 2

export function radius({ kind, r0, t, life }: Target): number {
  const k = t / life
  if (k < SPRING) return r0 * Math.max(0, easeBack(k / SPRING))
  if (kind === 'bomb') return r0
  return r0 * Math.max(0.15, 1 - (0.85 * (k - SPRING)) / (1 - SPRING))
}

/** Lets `dt` seconds pass. */
export function step(game: Game, dt: number, chance: Chance): Event[] {
  if (game.ended) return []
  game.elapsed += dt
  game.time = Math.max(0, game.time - dt)
  game.frenzy = Math.max(0, game.frenzy - dt)
  if (!game.time) {
    game.ended = true
    return [{ kind: 'over' }]
  }
  refill(game, dt, chance)
  for (const target of game.targets) move(target, dt)
  const events: Event[] = game.targets.filter(({ t, life }) => t >= life).map(target => ({ kind: 'expired', target }))
  game.targets = game.targets.filter(({ t, life }) => t < life)
  if (events.some(event => event.kind === 'expired' && breaksCombo(event.target))) game.combo = 0

  const left = Math.ceil(game.time)
  if (left <= 5 && left !== game.lastSec) events.push({ kind: 'second', left })
  game.lastSec = left
  return events
}

export const breaksCombo = ({ kind }: Target) => kind === 'n' || kind === 'split'

function refill(game: Game, dt: number, chance: Chance) {
  const p = prog(game)
  const live = game.targets.filter(({ kind }) => kind !== 'bomb').length
  const cap = 1 + Math.floor(3 * Math.min(1, p)) + (p > 0.8 ? 1 : 0) + (game.frenzy > 0 ? 2 : 0)
  game.spawnT -= dt
  if (game.spawnT <= 0 && live < cap) {
    game.targets.push(newTarget(game, chance))
    game.spawnT = Math.max(0.22, 0.8 - 0.55 * Math.min(1, p)) / fmul(game)
  }
  if (!live) game.spawnT = Math.min(0.1, game.spawnT)
}

function newTarget(game: Game, { rand, randInt }: Chance): Target {
  const p = prog(game)
  const hard = Math.min(1, p)
  const kind = pick(game, p, rand(0, 1))
  const r0 = { clock: 26, star: 26, bomb: 34, split: 48, n: 44 - 14 * hard }[kind]
  const life = { clock: 1.3, star: 1.3, bomb: 2.6, split: 2.4, n: Math.max(0.95, 2.2 - 1.25 * hard) }[kind]
  const { x, y } = findRoom(game, r0, rand)
  const speed = kind !== 'bomb' && p > 0.35 && rand(0, 1) < 0.25 + 0.25 * p ? 60 + 80 * p : 0
  const angle = rand(0, TAU)
  const vx = speed * Math.cos(angle)
  const vy = speed * Math.sin(angle)
  return { kind, x, y, r0, life, t: 0, vx, vy, hue: randInt(0, 360) }
}

/** One draw decides, so what comes first takes its share from what follows. */
function pick({ frenzy }: Game, p: number, draw: number): Exclude<Kind, 'mini'> {
  if (p > 0.15 && draw < 0.07) return 'clock'
  if (p > 0.3 && draw < 0.1 && frenzy <= 0) return 'star'
  if (p > 0.2 && draw < 0.16) return 'split'
  return p > 0.25 && draw < 0.15 + 0.06 * p ? 'bomb' : 'n'
}

/** A place apart from the others; on a full board any. */
function findRoom({ targets }: Game, r: number, rand: Chance['rand']): Point {
  let spot = { x: 0, y: 0 }
  for (let tries = 0; tries < 30; tries++) {
    spot = { x: rand(r + 20, W - r - 20), y: rand(r + TOP + 14, H - r - 20) }
    if (targets.every(other => apart(other, spot) >= other.r0 + r + 14)) break
  }
  return spot
}

function move(target: Target, dt: number) {
  const { r0 } = target
  target.t += dt
  target.x += target.vx * dt
  target.y += target.vy * dt
  if (target.x < r0) target.vx = Math.abs(target.vx)
  if (target.x > W - r0) target.vx = -Math.abs(target.vx)
  if (target.y < r0 + TOP) target.vy = Math.abs(target.vy)
  if (target.y > H - r0) target.vy = -Math.abs(target.vy)
}

export function shoot(game: Game, at: Point, { rand }: Pick<Chance, 'rand'>, finger = false): Event[] {
  if (game.ended) return []
  game.shots++
  const away = (target: Point) => apart(target, at)
  const [target] = game.targets
    .filter(target => away(target) < radius(target) + (target.kind === 'bomb' ? 0 : finger ? FINGER : REACH))
    .sort((a, b) => away(a) - away(b))
  if (!target) {
    game.combo = 0
    game.score = Math.max(0, game.score - 10)
    return [{ kind: 'miss', at }]
  }
  game.targets = game.targets.filter(other => other !== target)
  const { kind } = target
  if (kind === 'bomb') {
    game.combo = 0
    game.time = Math.max(0, game.time - 5)
    game.score = Math.max(0, game.score - 50)
    return [{ kind, target }]
  }
  game.hits++
  game.combo++
  game.bestCombo = Math.max(game.bestCombo, game.combo)
  if (kind === 'clock') {
    game.time = Math.min(MOST_TIME, game.time + 3)
    return [{ kind, target }]
  }
  if (kind === 'star') {
    game.frenzy = FRENZY
    game.spawnT = 0
    return [{ kind, target }]
  }
  const popped = score(game, target, away(target))
  if (kind !== 'split') return popped
  game.targets.push(...minis(target, rand))
  return [{ kind, target }, ...popped]
}

function score(game: Game, target: Target, off: number): Event[] {
  const { kind, r0, vx, vy } = target
  const r = radius(target)
  const bullseye = 1 - off / (r + REACH) > 0.72
  const base =
    10 + Math.round(20 * (1 - r / r0)) + (bullseye ? 15 : 0) + (vx || vy ? 10 : 0) + (kind === 'mini' ? 10 : 0)
  const points = base * multiplier(game) * fmul(game)
  game.score += points
  const pop: Event = { kind: 'pop', target, r, points, bullseye }
  if (game.combo % 8) return [pop]
  game.time = Math.min(MOST_TIME, game.time + 1)
  return [pop, { kind: 'streak', combo: game.combo }]
}

/** The three fast pieces of a split target. */
function minis({ x, y, hue }: Target, rand: Chance['rand']): Target[] {
  return [0, 1, 2].map(i => {
    const angle = 2.094 * i + rand(0, 0.6)
    const cos = Math.cos(angle)
    const sin = Math.sin(angle)
    const place = { x: clamp(x + 40 * cos, 30, W - 30), y: clamp(y + 40 * sin, TOP + 30, H - 30) }
    return { ...place, kind: 'mini', r0: 18, life: 1.15, t: 0, vx: 110 * cos, vy: 110 * sin, hue }
  })
}

export function rank(score: number): string {
  return score >= 2600 ? 'S' : score >= 1800 ? 'A' : score >= 1100 ? 'B' : score >= 500 ? 'C' : 'D'
}
