import type { Helpers } from '../../contract'
import { apart, type Point, segmentDistance } from '../../kit/basics/geometry'
import { plural } from '../../kit/basics/number'
import { drop } from '../../kit/play/pace'

export const W = 800
/** Pixels a second, squared. */
const G = 520
/** Drops that end the game. */
export const MISSES = 3
/** Seconds until everything comes at its fastest. */
const RAMP = 150
/** Seconds within which the next cut continues a combo. */
const COMBO_TIME = 0.25
/** Seconds of slow motion after a golden fruit. */
const SLOW_TIME = 4
/** How fast the world runs while it is slow. */
const SLOW = 0.45
/** Seconds for which the halves of a fruit and its stain stay. */
const HALF_LIFE = 2
export const SPLAT_LIFE = 2.5
const BOMB_R = 24
/** A blade that moves less, in pixels, cuts nothing. */
export const SHORTEST = 4

/** `c`: body colours from light to dark. `in`: the flesh. */
export type Kind = { n: string; r: number; c: readonly [string, string, string]; in: string; pts: number }
export const KINDS: readonly Kind[] = [
  { n: 'apple', r: 28, c: ['#ff7a6b', '#e02f2f', '#8f1220'], in: '#fff1c9', pts: 10 },
  { n: 'orange', r: 30, c: ['#ffc25c', '#ff9320', '#c95a08'], in: '#ffb03b', pts: 10 },
  { n: 'lime', r: 24, c: ['#c9f26b', '#7cc62c', '#3c7a14'], in: '#dcf7a0', pts: 10 },
  { n: 'melon', r: 40, c: ['#8bdc6a', '#3fa345', '#17612c'], in: '#ff4f5e', pts: 15 },
  { n: 'grape', r: 22, c: ['#c58bff', '#8a3fd1', '#4b1a86'], in: '#d9b8f5', pts: 10 },
  { n: 'lemon', r: 26, c: ['#fff59a', '#ffdd33', '#cf9a0a'], in: '#fff7b8', pts: 10 },
]

export type Item = Point & {
  vx: number
  vy: number
  rot: number
  vr: number
  bomb: boolean
  gold: boolean
  k: Kind
  /** Seconds until it is tossed: before that it isn't there. */
  delay: number
}
/** `side`: -1 for the half above the cut, 1 for the one below. */
export type Half = Point & {
  vx: number
  vy: number
  rot: number
  vr: number
  side: -1 | 1
  k: Kind
  gold: boolean
  life: number
}
/** `a`: the angle of the cut. */
export type Splat = Point & { r: number; color: string; life: number; a: number }

export type Game = {
  items: Item[]
  halves: Half[]
  splats: Splat[]
  sliced: number
  misses: number
  wave: number
  /** Seconds to the next volley, and since the start. */
  spawnT: number
  t: number
  /** Cuts in the running combo, seconds left for the next, and where the last one was. */
  comboN: number
  comboT: number
  comboAt: Point
  /** Seconds left of slow motion. */
  freezeT: number
  /** Seconds left of the pause before the end, and what ended the game. */
  dead: number
  deadMsg: string
}

export type Event =
  | { kind: 'miss' | 'bomb'; at: Point }
  | { kind: 'cut'; at: Item; points: number }
  | { kind: 'combo'; at: Point; count: number; bonus: number }
  | { kind: 'over'; text: string }

type Chance = Pick<Helpers, 'rand' | 'randInt'>

export const newGame = (): Game => ({
  items: [],
  halves: [],
  splats: [],
  sliced: 0,
  misses: 0,
  wave: 0,
  spawnT: 1,
  t: 0,
  comboN: 0,
  comboT: 0,
  comboAt: { x: 0, y: 0 },
  freezeT: 0,
  dead: 0,
  deadMsg: '',
})

/** Lets `dt` seconds pass for the player; in slow motion fewer pass for the fruit. */
export function step(game: Game, dt: number, chance: Chance): Event[] {
  if (game.deadMsg) {
    if (game.dead <= 0) return []
    game.dead -= dt
    return game.dead > 0 ? [] : [{ kind: 'over', text: `${game.deadMsg} ${plural(game.sliced, 'fruit')} sliced.` }]
  }
  const world = game.freezeT > 0 ? SLOW * dt : dt
  game.t += dt
  game.freezeT = Math.max(0, game.freezeT - dt)
  for (const splat of game.splats) splat.life -= dt
  game.splats = game.splats.filter(({ life }) => life > 0)
  const combo = endCombo(game, dt)

  game.spawnT -= world
  if (game.spawnT <= 0) toss(game, chance)
  for (const half of game.halves) {
    fly(half, world)
    half.life -= world
  }
  game.halves = game.halves.filter(({ life, y }) => life > 0 && y <= 680)
  return [...combo, ...moveItems(game, world)]
}

function fly(body: Item | Half, dt: number) {
  drop(body, G, dt)
  body.x += body.vx * dt
  body.rot += body.vr * dt
}

/** A volley: ever larger, ever sooner, with ever more bombs. */
export function toss(game: Game, { rand, randInt }: Chance) {
  const diff = Math.min(1, game.t / RAMP)
  game.wave++
  const count = 1 + Math.floor(rand(0, 1) * (1 + 4 * diff)) + (game.wave % 7 ? 0 : 3)
  for (let i = 0; i < count; i++) {
    const x = rand(120, 680)
    const bomb = rand(0, 1) < Math.min(0.28, 0.05 + 0.25 * diff)
    game.items.push({
      x,
      y: 640 + 12 * i,
      vx: (W / 2 - x) * rand(0.25, 0.6) + rand(-40, 40),
      vy: -rand(560, 700) - 10 * i,
      rot: 0,
      vr: rand(-4, 4),
      bomb,
      gold: !bomb && rand(0, 1) < 0.04,
      k: KINDS[randInt(0, KINDS.length - 1)],
      delay: 0.18 * i,
    })
  }
  // Added to what the last frame overshot: as many volleys at any frame rate.
  game.spawnT += Math.max(0.7, 2.3 - 1.4 * diff) + rand(0, 0.5)
}

function moveItems(game: Game, dt: number): Event[] {
  const events: Event[] = []
  game.items = game.items.filter(item => {
    const air = dt - item.delay
    item.delay = Math.max(0, -air)
    if (air <= 0 || game.deadMsg) return true
    fly(item, Math.min(dt, air))
    if (item.y <= 660 || item.vy <= 0) return true
    if (!item.bomb) {
      game.misses++
      events.push({ kind: 'miss', at: item })
      if (game.misses >= MISSES) end(game, 1.2, 'Three fruits dropped!')
    }
    return false
  })
  return events
}

function end(game: Game, pause: number, message: string) {
  game.dead = pause
  game.deadMsg = message
}

/** Three or more cuts, each soon after the last, pay once the row has ended. */
function endCombo(game: Game, dt: number): Event[] {
  if (!game.comboN) return []
  game.comboT -= dt
  if (game.comboT > 0) return []
  const count = game.comboN
  game.comboN = 0
  return count < 3 ? [] : [{ kind: 'combo', at: game.comboAt, count, bonus: 10 * count }]
}

/** Moves a blade from a to b, through whatever flies there. The newest come first; a bomb ends the game. */
export function slice(game: Game, a: Point, b: Point): Event[] {
  const events: Event[] = []
  if (game.deadMsg || apart(b, a) < SHORTEST) return events
  for (let i = game.items.length - 1; i >= 0; i--) {
    const item = game.items[i]
    const reach = item.bomb ? BOMB_R : item.k.r
    if (item.delay > 0 || segmentDistance(item.x, item.y, a.x, a.y, b.x, b.y) >= reach) continue
    game.items.splice(i, 1)
    if (item.bomb) {
      end(game, 1.4, 'Kaboom! You sliced a bomb.')
      return [...events, { kind: 'bomb', at: item }]
    }
    events.push(cutFruit(game, item, Math.atan2(b.y - a.y, b.x - a.x)))
  }
  return events
}

function cutFruit(game: Game, item: Item, angle: number): Event {
  const { x, y, vx, vy, k, gold } = item
  for (const side of [-1, 1] as const) {
    game.halves.push({
      x,
      y,
      vx: 0.5 * vx - 120 * side * Math.sin(angle),
      vy: 0.3 * vy - 60 + 120 * side * Math.cos(angle),
      rot: angle,
      vr: 4 * side,
      side,
      k,
      gold,
      life: HALF_LIFE,
    })
  }
  game.splats.push({ x, y, r: 1.3 * k.r, color: gold ? '#ffd84a' : k.in, life: SPLAT_LIFE, a: angle })
  game.sliced++
  game.comboN++
  game.comboT = COMBO_TIME
  game.comboAt = { x, y }
  if (gold) game.freezeT = SLOW_TIME
  return { kind: 'cut', at: item, points: gold ? 100 : k.pts }
}
