import type { Helpers } from '../../contract'
import type { Point } from '../../kit/basics/geometry'
import { clamp } from '../../kit/basics/number'
import { BANK_B, BANK_T, buildRiver, drift, LANES, type Lane, LH, type Log, MAXL, type Pad, sinkAmt, W } from './river'

/** Seconds of a death. */
export const DYING = 1.2
/** A pad that is farther under water carries nobody. */
const UNDER = 0.5
/** Radians a second that the aim turns by key; the share of a full charge that a second brings. */
const TURN = 2.6
const CHARGE = 1.15
/** A crossing that takes longer than this many seconds earns no bonus for speed. */
const QUICK = 60

export type Frog = Point & {
  /** The aim in radians; −π/2 is straight ahead. */
  ang: number
  /** From 0 to 1. */
  charge: number
  /** Seconds of flight, those that are left and all; from where to where it leads. */
  air: number
  airT: number
  from: Point
  to: Point
  /** What it sits on, and how far from its middle. */
  ride?: { thing: Log | Pad; off: number; lane: number }
}

export type Game = {
  level: number
  lives: number
  /** Seconds since the game and since this river began. */
  t: number
  levelT: number
  lanes: Lane[]
  frog: Frog
  charging: boolean
  /** The farthest lane reached on this river. */
  bestRow: number
  /** Seconds left of a death, and its cause. */
  dying: number
  why: string
  over: boolean
  /** What happened since the caller last emptied the list. */
  events: Event[]
}

export type Event =
  | { kind: 'river' | 'again' | 'jump' | 'bank' | 'died' | 'over' | 'won' }
  | { kind: 'landed' | 'fly'; points: number }
  | { kind: 'across'; bonus: number; at: Point }
  | { kind: 'sank'; at: Point }

type Chance = Pick<Helpers, 'rand'>

export function newGame(level: number, chance: Chance): Game {
  const game: Game = {
    level,
    lives: 3,
    t: 0,
    levelT: 0,
    lanes: [],
    frog: newFrog(),
    charging: false,
    bestRow: -1,
    dying: 0,
    why: '',
    over: false,
    events: [],
  }
  buildLevel(game, chance)
  return game
}

function newFrog(): Frog {
  const at = { x: W / 2, y: 564 }
  return { ...at, ang: -Math.PI / 2, charge: 0, air: 0, airT: 0, from: at, to: at }
}

function buildLevel(game: Game, chance: Chance) {
  game.lanes = buildRiver(game.level, chance)
  game.bestRow = -1
  game.levelT = 0
  spawn(game)
  game.events.push({ kind: 'river' })
}

function spawn(game: Game) {
  game.frog = newFrog()
  game.charging = false
}

// What the player does

/** Begins to charge, or begins anew. In the air nothing can be charged. */
export function charge(game: Game) {
  if (game.frog.air > 0 || game.dying > 0) return
  game.charging = true
  game.frog.charge = 0
}

/** Lets a charge go without a hop. */
export function relax(game: Game) {
  game.charging = false
  game.frog.charge = 0
}

export const hopLength = ({ charge }: Frog) => 34 + 175 * charge

/** Where a hop would end that began now. */
export function target(frog: Frog): Point {
  const d = hopLength(frog)
  return {
    x: clamp(frog.x + d * Math.cos(frog.ang), 14, W - 14),
    y: clamp(frog.y + d * Math.sin(frog.ang), 18, 584),
  }
}

export function jump(game: Game) {
  const { frog } = game
  if (!game.charging) return
  frog.from = { x: frog.x, y: frog.y }
  frog.to = target(frog)
  frog.air = frog.airT = 0.26 + 0.0011 * hopLength(frog)
  frog.ride = undefined
  relax(game)
  game.events.push({ kind: 'jump' })
}

/** Does the hop under way end on the far bank? */
export const isAcross = ({ frog }: Game) => frog.air > 0 && frog.to.y <= BANK_T

// What time does

/** Lets `dt` seconds pass, at most a sixtieth; `turn` is −1 or 1 while the aim turns. */
export function step(game: Game, dt: number, turn: number, chance: Chance) {
  if (game.over) return
  const { frog } = game
  game.t += dt
  game.levelT += dt
  for (const lane of game.lanes) {
    drift(lane, dt)
    for (const thing of lane.things) if (!thing.log) sink(game, thing, lane.y)
  }
  if (game.dying > 0) {
    game.dying -= dt
    if (game.dying <= 0) revive(game)
    return
  }
  frog.ang += TURN * turn * dt
  if (game.charging) frog.charge = Math.min(1, frog.charge + CHARGE * dt)
  if (frog.air > 0) fly(game, dt, chance)
  else if (frog.ride) ride(game, frog.ride)
}

function sink({ t, events }: Game, pad: Pad, y: number) {
  const before = pad.sub
  pad.sub = sinkAmt(pad, t)
  if (pad.sub > 0.9 && before <= 0.9) events.push({ kind: 'sank', at: { x: pad.x, y } })
}

function die(game: Game, why: string) {
  game.dying = DYING
  game.why = why
  game.charging = false
  game.events.push({ kind: 'died' })
}

function revive(game: Game) {
  game.lives--
  game.over = !game.lives
  if (!game.over) spawn(game)
  game.events.push({ kind: game.over ? 'over' : 'again' })
}

function ride(game: Game, { thing, off }: NonNullable<Frog['ride']>) {
  const { frog } = game
  frog.x = thing.x + off
  if (!thing.log && thing.sub > UNDER) die(game, 'Your pad sank!')
  else if (frog.x < 6 || frog.x > W - 6) die(game, 'Swept away!')
}

function fly(game: Game, dt: number, chance: Chance) {
  const { frog } = game
  const { from, to } = frog
  frog.air = Math.max(0, frog.air - dt)
  const way = 1 - frog.air / frog.airT
  frog.x = from.x + (to.x - from.x) * way
  frog.y = from.y + (to.y - from.y) * way
  if (!frog.air) land(game, chance)
}

function land(game: Game, chance: Chance) {
  const { frog, events, level } = game
  if (frog.y >= BANK_B) return events.push({ kind: 'bank' })
  if (frog.y <= BANK_T) {
    const bonus = 100 * level + Math.max(0, Math.round(5 * (QUICK - game.levelT)))
    events.push({ kind: 'across', bonus, at: { x: frog.x, y: frog.y } })
    if (level < MAXL) {
      game.level++
      return buildLevel(game, chance)
    }
    game.over = true
    return events.push({ kind: 'won' })
  }

  const row = clamp(Math.floor((BANK_B - frog.y) / LH), 0, LANES - 1)
  const { things, y } = game.lanes[row]
  const thing = things.find(other => holds(other, frog, y))
  if (!thing) return die(game, 'Splash!')
  frog.ride = { thing, off: frog.x - thing.x, lane: row }
  frog.y = thing.log ? clamp(frog.y, y - 10, y + 10) : y
  events.push({ kind: 'landed', points: 10 * Math.max(0, row - game.bestRow) })
  game.bestRow = Math.max(game.bestRow, row)
  if (thing.log || !thing.fly) return
  thing.fly = false
  events.push({ kind: 'fly', points: 50 })
}

function holds(thing: Log | Pad, { x, y }: Point, middle: number): boolean {
  if (thing.log) return Math.abs(x - thing.x) < thing.len / 2 + 6 && Math.abs(y - middle) < 24
  return thing.sub < UNDER && Math.hypot(x - thing.x, y - middle) < thing.r + 7
}
