import type { Helpers } from '../../contract'
import { rng } from '../../kit/basics/random'
import { DOWN, LEFT, RIGHT, UP } from '../../kit/play/steer'

/** The sides of a tile. In a mask, bit d is set when the pipe is open towards side d. */
export const SIDES = [UP, RIGHT, DOWN, LEFT] as const
const opposite = (d: number) => (d + 2) % 4

/** Tiles a second. */
const FLOW = 7
/** Seconds that a hint takes off the timer. */
const HINT_COST = 8

export type Level = {
  w: number
  h: number
  pump: number
  drains: number[]
  /** By cell: the solved mask, and the clockwise quarter turns that the tile is away from it at the start. */
  masks: number[]
  turns: number[]
  /** Seconds until the valve opens by itself. */
  time: number
}

export type Leak = { cell: number; side: number }

export type Game = {
  level: Level
  /** By cell: the clockwise quarter turns applied to the solved mask. */
  turned: number[]
  /** By cell: tiles on the way from the pump; −1 where no water comes. */
  dist: number[]
  /** The largest of these numbers. */
  maxD: number
  /** Open ends that the water reaches. */
  leaks: Leak[]
  timeLeft: number
  /** The valve is open, and the water has run that many tiles. */
  flowing: boolean
  flowT: number
  hints: number
}

export type Event = { kind: 'open' | 'end' } | { kind: 'drain'; cell: number } | { kind: 'spill'; at: Leak }

/** Turns a mask clockwise. */
function rotM(mask: number, quarters: number): number {
  const k = quarters & 3
  return ((mask << k) | (mask >> (4 - k))) & 15
}

const bits = (mask: number) => SIDES.filter((_, d) => (mask >> d) & 1).length

/** The cell beyond a side; −1 off the board. */
function beyond({ w, h }: { w: number; h: number }, cell: number, side: number): number {
  const x = (cell % w) + SIDES[side].x
  const y = Math.floor(cell / w) + SIDES[side].y
  return x >= 0 && x < w && y >= 0 && y < h ? y * w + x : -1
}

/** The same network for everyone: a tree of pipes that grows from the pump over the whole board. */
export function gen(lv: number): Level {
  const random = rng(4242 + 7919 * lv)
  const pick = (count: number) => Math.floor(random() * count)
  const w = Math.min(9, 4 + Math.floor(0.42 * lv))
  const h = Math.min(7, 4 + Math.floor(0.3 * lv))
  const masks: number[] = Array(w * h).fill(0)
  const pump = pick(w * h)

  const growing = [pump]
  while (growing.length) {
    const at = random() < 0.6 ? growing.length - 1 : pick(growing.length)
    const cell = growing[at]
    // Every tile that the tree has reached has an opening; the pump gets its own with the first step.
    const free = [0, 1, 2, 3].filter(side => {
      const next = beyond({ w, h }, cell, side)
      return next >= 0 && next !== pump && !masks[next]
    })
    if (!free.length || bits(masks[cell]) === 3) {
      growing.splice(at, 1)
      continue
    }
    const side = free[pick(free.length)]
    const next = beyond({ w, h }, cell, side)
    masks[cell] |= 1 << side
    masks[next] |= 1 << opposite(side)
    growing.push(next)
  }

  const drains = [...masks.keys()].filter(cell => cell !== pump && bits(masks[cell]) === 1)
  const turns = masks.map(() => pick(4))
  return { w, h, pump, drains, masks, turns, time: Math.round(12 + w * h * (2.2 - 0.06 * lv)) }
}

export function newGame(level: Level): Game {
  const turned = level.turns.map(turns => (4 - turns) % 4)
  const water = { dist: level.masks.map(() => -1), maxD: 0, leaks: [] }
  return { level, turned, ...water, timeLeft: level.time, flowing: false, flowT: 0, hints: 0 }
}

export const curMask = ({ level, turned }: Game, cell: number) => rotM(level.masks[cell], turned[cell])

/** Finds out where the water would run now. true when every drain gets some, by whatever way. */
export function bfs(game: Game): boolean {
  const { level, dist } = game
  dist.fill(-1)
  dist[level.pump] = 0
  game.leaks = []
  const queue = [level.pump]
  for (const cell of queue) {
    game.maxD = dist[cell]
    for (let side = 0; side < 4; side++) {
      if (!((curMask(game, cell) >> side) & 1)) continue
      const next = beyond(level, cell, side)
      if (next < 0 || !((curMask(game, next) >> opposite(side)) & 1)) game.leaks.push({ cell, side })
      else if (dist[next] < 0) {
        dist[next] = dist[cell] + 1
        queue.push(next)
      }
    }
  }
  return won(game)
}

export const won = ({ level, dist }: Game) => level.drains.every(cell => dist[cell] >= 0)

export function rotate(game: Game, cell: number, quarters: number): boolean {
  if (game.flowing) return false
  game.turned[cell] = (game.turned[cell] + quarters) & 3
  return true
}

export function openValve(game: Game): boolean {
  if (game.flowing) return false
  bfs(game)
  game.flowing = true
  return true
}

/** Sets one wrong tile right and gives its cell. */
export function hint(game: Game, { randInt }: Pick<Helpers, 'randInt'>): number | undefined {
  const { masks } = game.level
  const wrong = [...masks.keys()].filter(cell => curMask(game, cell) !== masks[cell])
  if (game.flowing || !wrong.length) return undefined
  const cell = wrong[randInt(0, wrong.length - 1)]
  while (curMask(game, cell) !== masks[cell]) rotate(game, cell, 1)
  game.hints++
  game.timeLeft = Math.max(1, game.timeLeft - HINT_COST)
  return cell
}

/** The timer runs until the valve opens, then the water does. */
export function step(game: Game, dt: number): Event[] {
  if (!game.flowing) {
    game.timeLeft = Math.max(0, game.timeLeft - dt)
    return !game.timeLeft && openValve(game) ? [{ kind: 'open' }] : []
  }
  const { dist, flowT } = game
  game.flowT += FLOW * dt
  const filled = (cell: number) => flowT < dist[cell] + 1 && game.flowT >= dist[cell] + 1
  const events: Event[] = game.leaks.filter(({ cell }) => filled(cell)).map(at => ({ kind: 'spill', at }))
  for (const cell of game.level.drains) if (dist[cell] >= 0 && filled(cell)) events.push({ kind: 'drain', cell })
  if (game.flowT > game.maxD + 2) events.push({ kind: 'end' })
  return events
}

/** By the time that was left when the valve opened; whoever asked for a hint gets one star. */
export function starsFor({ hints, timeLeft, level }: Game): number {
  const ratio = timeLeft / level.time
  return hints ? 1 : ratio > 0.5 ? 3 : ratio > 0.2 ? 2 : 1
}

export function pointsFor({ hints, timeLeft }: Game, lv: number): number {
  return Math.max(20, 100 + 25 * lv + Math.round(10 * timeLeft) - 40 * hints)
}
