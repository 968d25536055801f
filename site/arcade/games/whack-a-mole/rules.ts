import type { Helpers } from '../../contract'
import { nearest, type Point } from '../../kit/basics/geometry'

/** Seconds on the clock at the start, and the most there ever are. */
export const ROUND = 60
/** Seconds of a gold frenzy. */
const FRENZY = 5
/** Seconds left when everything speeds up. */
export const RUSH = 10
/** Hits in a row that start a frenzy. */
export const ROW = 10
/** Seconds that an item needs to rise, and again to sink; a struck one sinks more slowly. */
const RISE = 0.15
export const SINK = 0.3
/** How long a helmet rocks. */
const WOBBLE = 0.3

export type Kind = 'mole' | 'gold' | 'helmet' | 'clock' | 'bomb'
/** Seconds that each kind stays up at first, and what it is worth. */
const KINDS: Record<Kind, { stay: number; points: number }> = {
  mole: { stay: 1.15, points: 10 },
  gold: { stay: 0.65, points: 30 },
  helmet: { stay: 1.3, points: 25 },
  clock: { stay: 0.7, points: 0 },
  bomb: { stay: 1.2, points: -25 },
}

export type Item = {
  type: Kind
  /** Seconds since it began to rise, and for how many it stays fully up. */
  t: number
  stay: number
  hit: boolean
  /** Seconds left of a struck item's sinking, and of a helmet's rocking. */
  hitT: number
  hp: number
  wobble: number
}
export type Hole = Point & { key: string; item?: Item }

export type Game = {
  holes: Hole[]
  score: number
  /** Seconds left, and seconds played: clocks and bombs change only the first. */
  time: number
  elapsed: number
  spawnT: number
  combo: number
  bestCombo: number
  /** Seconds left of the gold frenzy. */
  frenzy: number
  hits: number
  misses: number
  escaped: number
  finalRush: boolean
}

export type Event =
  | { kind: 'miss' | 'bomb' | 'clank' | 'clock'; at: Hole }
  | { kind: 'hit'; at: Hole; type: Kind; points: number; combo: number }
  | { kind: 'escaped'; at: Hole; combo: number }
  | { kind: 'frenzy' | 'rush' | 'over' }

type Chance = Pick<Helpers, 'rand' | 'randInt'>

export const newGame = (): Game => ({
  holes: [...'QWEASDZXC'].map((key, i) => ({ x: 200 + 200 * (i % 3), y: 260 + 125 * Math.floor(i / 3), key })),
  score: 0,
  time: ROUND,
  elapsed: 0,
  spawnT: 0.8,
  combo: 0,
  bestCombo: 0,
  frenzy: 0,
  hits: 0,
  misses: 0,
  escaped: 0,
  finalRush: false,
})

/** How far the round has come by the time played, from 0 to 1. */
const progress = ({ elapsed }: Game) => Math.min(1, elapsed / ROUND)

/** How far an item stands out of its hole, from 0 to 1. */
export function popOf({ hit, hitT, t, stay }: Item): number {
  if (hit) return hitT / SINK
  return Math.max(0, Math.min(t / RISE, 1, 1 - (t - RISE - stay) / RISE))
}

/** Lets `dt` seconds pass. */
export function step(game: Game, dt: number, chance: Chance): Event[] {
  game.elapsed += dt
  game.time -= dt
  game.frenzy = Math.max(0, game.frenzy - dt)
  if (game.time <= 0) {
    game.time = 0
    return [{ kind: 'over' }]
  }
  const events: Event[] = []
  if (game.time <= RUSH && !game.finalRush) {
    game.finalRush = true
    events.push({ kind: 'rush' })
  }
  game.spawnT -= dt
  if (game.spawnT <= 0) spawnNext(game, chance)
  for (const hole of game.holes) if (hole.item) events.push(...age(game, hole, hole.item, dt))
  return events
}

function spawnNext(game: Game, chance: Chance) {
  const p = progress(game)
  const frenzy = game.frenzy > 0
  spawn(game, chance)
  if (frenzy || (p > 0.45 && chance.rand(0, 1) < 0.55 * p)) spawn(game, chance)
  const gap = frenzy ? 0.25 : Math.max(0.3, 0.95 - 0.6 * p) * chance.rand(0.7, 1.2)
  // Added to what the last frame overshot: as many moles at any frame rate.
  game.spawnT += gap * (game.finalRush ? 0.8 : 1)
}

function spawn(game: Game, { rand, randInt }: Chance) {
  const free = game.holes.filter(hole => !hole.item)
  if (!free.length) return
  const hole = free[randInt(0, free.length - 1)]
  const type = pick(game, rand(0, 1))
  const stay = Math.max(0.42, KINDS[type].stay - 0.55 * progress(game)) * rand(0.85, 1.15) * (game.frenzy > 0 ? 0.8 : 1)
  hole.item = { type, t: 0, stay, hit: false, hitT: 0, hp: type === 'helmet' ? 2 : 1, wobble: 0 }
}

function pick(game: Game, draw: number): Kind {
  const p = progress(game)
  if (game.frenzy > 0) return draw < 0.7 ? 'gold' : 'mole'
  if (draw < 0.1 + 0.12 * p) return 'bomb'
  if (draw < 0.17 + 0.12 * p) return 'gold'
  if (draw < 0.2 + 0.12 * p && game.time < ROUND - 8) return 'clock'
  return draw < 0.2 + 0.3 * p && p > 0.25 ? 'helmet' : 'mole'
}

function age(game: Game, hole: Hole, item: Item, dt: number): Event[] {
  item.t += dt
  item.wobble = Math.max(0, item.wobble - dt)
  if (item.hit) {
    item.hitT -= dt
    if (item.hitT <= 0) hole.item = undefined
    return []
  }
  if (item.t <= item.stay + 2 * RISE) return []
  hole.item = undefined
  if (item.type === 'bomb' || item.type === 'clock') return []
  const { combo } = game
  game.escaped++
  game.combo = 0
  return [{ kind: 'escaped', at: hole, combo }]
}

/** The hole whose mole a press at the point is meant for. */
export function holeAt({ holes }: Game, x: number, y: number): number | undefined {
  const around = holes.filter(hole => Math.abs(x - hole.x) < 85 && y > hole.y - 125 && y < hole.y + 40)
  const hole = nearest(around, hole => Math.abs(x - hole.x) + Math.abs(y - (hole.y - 40)), Infinity)
  return hole && holes.indexOf(hole)
}

export function whack(game: Game, i: number): Event[] {
  const at = game.holes[i]
  const { item } = at
  if (!item || item.hit || popOf(item) <= 0.3) {
    game.combo = 0
    game.misses++
    return [{ kind: 'miss', at }]
  }
  if (item.hp > 1) {
    item.hp--
    item.wobble = WOBBLE
    item.t = Math.min(item.t, RISE + item.stay / 2)
    return [{ kind: 'clank', at }]
  }
  item.hit = true
  item.hitT = SINK
  if (item.type === 'bomb') {
    game.score = Math.max(0, game.score + KINDS.bomb.points)
    game.time = Math.max(0, game.time - 3)
    game.combo = 0
    return [{ kind: 'bomb', at }]
  }
  game.hits++
  game.combo++
  game.bestCombo = Math.max(game.bestCombo, game.combo)
  if (item.type === 'clock') {
    game.time = Math.min(ROUND, game.time + 5)
    return [{ kind: 'clock', at }]
  }
  return strike(game, at, item.type)
}

function strike(game: Game, at: Hole, type: Kind): Event[] {
  const { combo, frenzy } = game
  const points = (KINDS[type].points + 2 * Math.min(combo - 1, 10)) * (frenzy > 0 ? 2 : 1)
  game.score += points
  const hit: Event = { kind: 'hit', at, type, points, combo }
  if (combo % ROW || frenzy > 0) return [hit]
  game.frenzy = FRENZY
  game.spawnT = 0
  return [hit, { kind: 'frenzy' }]
}

/** The share of blows that landed, in whole per cent. */
export const accuracy = ({ hits, misses }: Game) => Math.round((100 * hits) / Math.max(1, hits + misses))
