/** One leg after the other against the ladder of throwers. Places are on the screen, in pixels. */
import type { Env } from '../../contract'
import type { Point } from '../../kit/basics/geometry'
import { clamp } from '../../kit/basics/number'
import { gauss } from '../../kit/basics/random'
import { applyDart, type Hit, optPoint, plan, scoreAt } from './rules'

/** `sigma`: how far the darts scatter, in millimetres. */
export const OPP = [
  { name: 'Rookie Rita', icon: '🙂', sigma: 46, tag: 'Just started on Tuesdays' },
  { name: 'Pub Paddy', icon: '🍺', sigma: 33, tag: 'Knows where treble 20 is' },
  { name: 'Steady Sam', icon: '🎯', sigma: 23, tag: 'League regular' },
  { name: 'Iron Ingrid', icon: '🦾', sigma: 16, tag: 'County champion' },
  { name: 'The Professor', icon: '🎓', sigma: 10, tag: 'Calculates every checkout' },
]

export const CENTRE: Point = { x: 290, y: 308 }
/** Pixels a millimetre. */
export const SCALE = 222 / 170
const H = 600
/** Seconds that a dart flies. */
const FLIGHT = 0.26
/** Seconds that the hand takes to steady, and after which it tires. */
const STEADY = 0.7
export const TIRED = 2.2
/** Seconds that the computer's marker glides to its aim, and after which the dart is thrown. */
const GLIDE = 0.7
const AI_TIME = 1

/** The player, or the computer. */
export type Who = 0 | 1
export type Stuck = Point & { who: Who; tilt: number; since: number }

export type Match = {
  phase: 'select' | 'aim' | 'ai' | 'fly' | 'turnEnd' | 'end'
  t: number
  rival: number
  /** Whose turn it is. */
  thrower: Who
  /** The points that each side has left, and those of the thrower when the turn began. */
  rem: [number, number]
  turnStart: number
  turnHits: Hit[]
  stuck: Stuck[]
  /** The dart on its way; `k` goes from 0 to 1. */
  fly?: { who: Who; from: Point; to: Point; k: number }
  waitT: number
  /** What the average is worked out from: the points and darts of each side in this leg. */
  avg: { points: number; darts: number }[]
  aim: Point
  /** Seconds that the player has held the dart ready; undefined while not. */
  holdT?: number
  aiT: number
  aiFrom: Point
  aiAim: Point
  aiTarget: Point & { label: string }
}

export type Event =
  | { kind: 'leg' | 'thrown' | 'bust' }
  | { kind: 'landed'; hit: Hit; at: Point }
  | { kind: 'turn'; who: Who; total: number }
  | { kind: 'checkout'; who: Who; total: number; bonus: number; at: Point }
  | { kind: 'finished'; who: Who }

type Chance = Pick<Env, 'rand'>
/** What the arrow keys ask for, each −1, 0 or 1. */
export type Hands = Point

export function newMatch(): Match {
  const start = { x: CENTRE.x + 120, y: CENTRE.y + 160 }
  return { ...newLeg(0), phase: 'select', t: 0, aiFrom: start, aiAim: start }
}

function newLeg(rival: number) {
  return {
    phase: 'aim' as const,
    rival,
    thrower: 0 as const,
    rem: [501, 501] as [number, number],
    turnStart: 501,
    turnHits: [],
    stuck: [],
    fly: undefined,
    waitT: 0,
    avg: [
      { points: 0, darts: 0 },
      { points: 0, darts: 0 },
    ],
    aim: { x: CENTRE.x, y: CENTRE.y - 100 },
    holdT: undefined,
    aiT: 0,
    aiTarget: { ...CENTRE, label: '' },
  }
}

export function startLeg(match: Match, rival: number): Event[] {
  Object.assign(match, newLeg(rival))
  return [{ kind: 'leg' }]
}

export const turnTotal = ({ turnHits }: Match) => turnHits.reduce((sum, { value }) => sum + value, 0)
export const dartsLeft = ({ turnHits }: Match) => 3 - turnHits.length

/** The bed under a point of the screen. */
export const bedAt = ({ x, y }: Point) => scoreAt((x - CENTRE.x) / SCALE, (y - CENTRE.y) / SCALE)

export function aimAt(match: Match, x: number, y: number) {
  match.aim = { x: clamp(x, 10, 575), y: clamp(y, 10, H - 10) }
}

/** How far the hand strays, in pixels: it steadies while the dart is held, until it tires. */
function strays(holdT: number | undefined): number {
  if (holdT === undefined) return 18
  if (holdT < STEADY) return 18 - (10 * holdT) / STEADY
  return holdT < TIRED ? 8 : Math.min(34, 8 + 16 * (holdT - TIRED))
}

/** Where the player would throw now. */
export function reticle({ aim, holdT, t }: Match): Point {
  const way = strays(holdT)
  return {
    x: aim.x + way * (0.6 * Math.sin(1.9 * t) + 0.4 * Math.sin(3.7 * t + 1.3)),
    y: aim.y + way * (0.6 * Math.cos(1.6 * t + 0.4) + 0.4 * Math.sin(2.9 * t + 2.1)),
  }
}

export function hold(match: Match) {
  if (match.phase === 'aim') match.holdT = 0
}

export function playerThrow(match: Match, chance: Chance): Event[] {
  if (match.phase !== 'aim' || match.holdT === undefined) return []
  const to = scatter(reticle(match), 3.5, chance)
  match.holdT = undefined
  return throwAt(match, to)
}

function scatter({ x, y }: Point, spread: number, { rand }: Chance): Point {
  const off = () => spread * gauss(() => rand(0, 1))
  return { x: x + off(), y: y + off() }
}

function throwAt(match: Match, to: Point): Event[] {
  const who = match.thrower
  match.fly = { who, from: { x: to.x + (who ? -60 : 60), y: H + 40 }, to, k: 0 }
  match.phase = 'fly'
  return [{ kind: 'thrown' }]
}

export function step(match: Match, dt: number, hands: Hands, chance: Chance): Event[] {
  match.t += dt
  switch (match.phase) {
    case 'aim': {
      const way = (match.holdT === undefined ? 260 : 110) * dt
      if (hands.x || hands.y) aimAt(match, match.aim.x + way * hands.x, match.aim.y + way * hands.y)
      if (match.holdT !== undefined) match.holdT += dt
      return []
    }
    case 'fly': {
      const fly = match.fly!
      fly.k += dt / FLIGHT
      return fly.k < 1 ? [] : land(match, chance)
    }
    case 'ai':
      return aiStep(match, dt, chance)
    case 'turnEnd':
    case 'end':
      match.waitT -= dt
      if (match.waitT > 0) return []
      if (match.phase === 'turnEnd') nextTurn(match)
      else {
        match.waitT = Infinity
        return [{ kind: 'finished', who: match.thrower }]
      }
  }
  return []
}

function land(match: Match, chance: Chance): Event[] {
  const { who, to: at } = match.fly!
  const { rem, turnHits, avg } = match
  const hit = bedAt(at)
  match.fly = undefined
  match.stuck.push({ ...at, who, tilt: chance.rand(-0.25, 0.25), since: match.t })
  turnHits.push(hit)
  avg[who].darts++
  const landed: Event = { kind: 'landed', hit, at }
  const after = applyDart(rem[who], hit)
  if (after.bust) {
    rem[who] = match.turnStart
    wait(match, 'turnEnd', 1.4)
    return [landed, { kind: 'bust' }]
  }
  rem[who] = after.rem
  avg[who].points += hit.value
  const total = turnTotal(match)
  if (after.win) {
    wait(match, 'end', 2.6)
    return [landed, { kind: 'checkout', who, total, bonus: 300 * (match.rival + 1) + 2 * total, at }]
  }
  if (turnHits.length === 3) {
    wait(match, 'turnEnd', 1.4)
    return [landed, { kind: 'turn', who, total }]
  }
  ready(match)
  return [landed]
}

function wait(match: Match, phase: 'turnEnd' | 'end', seconds: number) {
  match.phase = phase
  match.waitT = seconds
}

function nextTurn(match: Match) {
  match.thrower = match.thrower ? 0 : 1
  match.turnStart = match.rem[match.thrower]
  match.turnHits = []
  match.stuck = []
  ready(match)
}

/** The next dart of whoever has the turn. */
function ready(match: Match) {
  match.phase = match.thrower ? 'ai' : 'aim'
  if (!match.thrower) return
  const bed = plan(match.rem[1], dartsLeft(match))
  const { x, y } = optPoint(bed)
  match.aiTarget = { x: CENTRE.x + SCALE * x, y: CENTRE.y + SCALE * y, label: bed.label }
  match.aiFrom = match.aiAim
  match.aiT = 0
}

function aiStep(match: Match, dt: number, chance: Chance): Event[] {
  const { aiFrom, aiTarget } = match
  match.aiT += dt
  const k = Math.min(1, match.aiT / GLIDE)
  const share = k * k * (3 - 2 * k)
  match.aiAim = { x: aiFrom.x + share * (aiTarget.x - aiFrom.x), y: aiFrom.y + share * (aiTarget.y - aiFrom.y) }
  if (match.aiT <= AI_TIME) return []
  return throwAt(match, scatter(aiTarget, 0.75 * OPP[match.rival].sigma * SCALE, chance))
}
