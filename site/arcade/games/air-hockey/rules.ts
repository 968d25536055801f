import type { Env } from '../../contract'
import type { Point } from '../../kit/basics/geometry'
import { clamp } from '../../kit/basics/number'
import { bounce, collide, type Mover } from '../../kit/play/contact'
import { inFrames } from '../../kit/play/pace'
import { aim, type Brain, newBrain } from './computer'
import { LEVELS } from './levels'
import { BOT, CORNERS, G_BOT, G_TOP, H, LEFT, MR, PR, RC, RIGHT, TOP, W, WALL } from './rink'

/** Goals that win a match. */
export const WIN = 7

const REACH = PR + MR
const BOUNCE = 0.9
const HAND_SPEED = 1600
/**
 * The mallet spreads its way to the hand over the frame, or over this time if that is longer. Dashing there at full speed
 * it would hit the puck hard or not at all, by chance, and never as hard as the hand moves.
 */
const HAND_TIME = 1 / 60
const SUB_STEPS = 6
const SERVE_TIME = 1.2
/** Touches slower than this, or sooner than COOL after the last one, don't count. */
const TOUCH_SPEED = 120
const COOL = 0.06
/** After this long near one spot the puck gets a nudge. */
const STALL_TIME = 4

export type Side = 'me' | 'ai'
export type Puck = Mover & {
  /** Radians a second: the puck turns by this, its path bends by 0.6 of it. */
  spin: number
  ang: number
}

export type Match = {
  level: number
  goals: Record<Side, number>
  puck: Puck
  me: Mover
  /** Where the player wants the mallet; none until it is steered after a serve. */
  hand?: Point
  ai: Mover
  brain: Brain
  /** Seconds until the puck is live. */
  countdown: number
  /** The player's touches since the serve, and the player's goals in a row. */
  rally: number
  streak: number
  lastTouch?: Side
  /** The puck has met a wall since the player touched it last. */
  banked: boolean
  hitCool: number
  /** The spot near which the puck stays, and for how long. */
  stall: Point & { t: number }
  over: boolean
}

export type Event =
  | { kind: 'wall'; at: Point; speed: number }
  | { kind: 'touch'; side: Side; at: Point; speed: number; saved: boolean }
  | { kind: 'nudge' }
  | { kind: 'goal'; side: Side; y: number; label: string; points: number }
  | { kind: 'over'; won: boolean; margin: number; shutout: number }

type Rand = Env['rand']

const other = (side: Side): Side => (side === 'me' ? 'ai' : 'me')
const speedOf = ({ vx, vy }: Mover) => Math.hypot(vx, vy)
/** The share of the level's top speed that the puck has. */
export const pace = ({ level, puck }: Match) => speedOf(puck) / LEVELS[level].maxv

export function newMatch(level: number, rand: Rand): Match {
  return {
    level,
    goals: { me: 0, ai: 0 },
    streak: 0,
    over: false,
    ...serve('me', rand),
  }
}

/** The puck waits before one side, and both mallets go home. */
function serve(side: Side, rand: Rand) {
  const x = side === 'me' ? 290 : 510
  const y = 300 + rand(-60, 60)
  return {
    puck: { x, y, vx: 0, vy: 0, spin: 0, ang: 0 },
    me: { x: 120, y: 300, vx: 0, vy: 0 },
    hand: undefined,
    ai: { x: 680, y: 300, vx: 0, vy: 0 },
    brain: newBrain(),
    countdown: SERVE_TIME,
    rally: 0,
    lastTouch: undefined,
    banked: false,
    hitCool: 0,
    stall: { x, y, t: 0 },
  }
}

export function step(match: Match, dt: number, rand: Rand): Event[] {
  const events: Event[] = []
  const way = match.hand ? distanceTo(match.me, match.hand, 'me') : 0
  const handSpeed = Math.min(HAND_SPEED, way / Math.max(dt, HAND_TIME))
  inFrames(dt, part => {
    if (match.over) return
    match.hitCool -= part
    if (match.countdown > 0) {
      match.countdown -= part
      moveMallet(match, 'me', match.hand ?? match.me, handSpeed, part)
      return
    }
    watchStall(match, part, events)
    const target = aim(match, match.brain, part, rand)
    const h = part / SUB_STEPS
    for (let i = 0; i < SUB_STEPS; i++) {
      moveMallet(match, 'me', match.hand ?? match.me, handSpeed, h)
      moveMallet(match, 'ai', target, target.speed, h)
      if (physics(match, h, events, rand)) return
    }
  })
  return events
}

function watchStall({ puck, stall }: Match, dt: number, events: Event[]) {
  stall.t += dt
  if (Math.hypot(puck.x - stall.x, puck.y - stall.y) > 60) Object.assign(stall, { x: puck.x, y: puck.y, t: 0 })
  if (stall.t <= STALL_TIME) return
  stall.t = 0
  const way = Math.hypot(W / 2 - puck.x, H / 2 - puck.y) || 1
  puck.vx = (320 * (W / 2 - puck.x)) / way
  puck.vy = (320 * (H / 2 - puck.y)) / way
  puck.spin = 0
  events.push({ kind: 'nudge' })
}

// Mallets

/** The nearest place in the side's own half. */
function inHalf(side: Side, { x, y }: Point): Point {
  const edge = WALL + MR
  const [from, to] = side === 'me' ? [edge, W / 2 - MR] : [W / 2 + MR, W - edge]
  return { x: clamp(x, from, to), y: clamp(y, edge, H - edge) }
}

function distanceTo(mallet: Point, target: Point, side: Side): number {
  const { x, y } = inHalf(side, target)
  return Math.hypot(x - mallet.x, y - mallet.y)
}

/** The speed of its last movement is what the puck feels. */
function moveMallet(match: Match, side: Side, target: Point, speed: number, dt: number) {
  const mallet = match[side]
  const to = inHalf(side, target)
  const k = Math.min(1, (speed * dt) / (distanceTo(mallet, target, side) || 1))
  mallet.vx = dt ? (k * (to.x - mallet.x)) / dt : 0
  mallet.vy = dt ? (k * (to.y - mallet.y)) / dt : 0
  mallet.x += k * (to.x - mallet.x)
  mallet.y += k * (to.y - mallet.y)
}

// The puck

/** Is the height within a goal's mouth, with room for most of the puck? */
const inMouth = (y: number) => y > G_TOP + 0.6 * PR && y < G_BOT - 0.6 * PR

/** The puck is in a goal: nothing comes back out. */
export const scoring = ({ puck }: Match) => puck.x < LEFT || puck.x > RIGHT

/** true when a goal has stopped the play. */
function physics(match: Match, h: number, events: Event[], rand: Rand): boolean {
  const { puck } = match
  curve(puck, h)
  puck.x += puck.vx * h
  puck.y += puck.vy * h
  const friction = Math.exp(-0.22 * h)
  puck.vx *= friction
  puck.vy *= friction
  meetWalls(match, events)
  meetMallet(match, 'me', events)
  meetMallet(match, 'ai', events)
  puck.y = clamp(puck.y, TOP, BOT)
  if (!inMouth(puck.y)) puck.x = clamp(puck.x, LEFT, RIGHT)
  for (const mallet of [match.me, match.ai]) unpin(puck, mallet)
  const scorer = puck.x < -PR ? 'ai' : puck.x > W + PR ? 'me' : undefined
  if (scorer) goal(match, scorer, events, rand)
  return !!scorer
}

function curve(puck: Puck, h: number) {
  const speed = speedOf(puck)
  if (speed > 1) {
    const { vx, vy } = puck
    const cos = Math.cos(0.6 * puck.spin * h)
    const sin = Math.sin(0.6 * puck.spin * h)
    puck.vx = vx * cos - vy * sin
    puck.vy = vx * sin + vy * cos
  }
  puck.spin *= Math.exp(-1.5 * h)
  puck.ang += (0.02 * speed + puck.spin) * h
}

function meetWalls(match: Match, events: Event[]) {
  const { puck } = match
  const wall = (x: number, y: number) => {
    if (match.lastTouch === 'me') match.banked = true
    const speed = speedOf(puck)
    if (speed > 150) events.push({ kind: 'wall', at: { x, y }, speed })
  }
  for (const corner of CORNERS) {
    const dx = puck.x - corner.x
    const dy = puck.y - corner.y
    const d = Math.hypot(dx, dy)
    const outside = dx * (corner.x - W / 2) > 0 && dy * (corner.y - H / 2) > 0 && d > RC - PR
    if (!outside) continue
    const nx = dx / d
    const ny = dy / d
    puck.x = corner.x + (RC - PR) * nx
    puck.y = corner.y + (RC - PR) * ny
    bounce(puck, -nx, -ny, BOUNCE)
    wall(corner.x + RC * nx, corner.y + RC * ny)
  }
  if (puck.y < TOP || puck.y > BOT) {
    const inwards = puck.y < TOP ? 1 : -1
    puck.y = clamp(puck.y, TOP, BOT)
    puck.vy = inwards * BOUNCE * Math.abs(puck.vy)
    wall(puck.x, puck.y - inwards * PR)
  }
  if (puck.x >= LEFT && puck.x <= RIGHT) return
  const inwards = puck.x < LEFT ? 1 : -1
  if (inMouth(puck.y)) {
    // Nothing comes back out of a goal.
    puck.y = clamp(puck.y, G_TOP + PR, G_BOT - PR)
    puck.vx = -inwards * Math.max(60, -inwards * puck.vx)
    return
  }
  puck.x = clamp(puck.x, LEFT, RIGHT)
  puck.vx = inwards * BOUNCE * Math.abs(puck.vx)
  wall(puck.x - inwards * PR, puck.y)
}

function meetMallet(match: Match, side: Side, events: Event[]) {
  const { puck } = match
  const mallet = match[side]
  const speed = collide(puck, mallet, REACH, BOUNCE, { x: side === 'me' ? 1 : -1, y: 0 })
  if (speed === undefined) return
  const nx = (puck.x - mallet.x) / REACH
  const ny = (puck.y - mallet.y) / REACH
  if (speed > 0) puck.spin = clamp(0.004 * (nx * mallet.vy - ny * mallet.vx), -3, 3)
  const most = LEVELS[match.level].maxv / speedOf(puck)
  if (most < 1) {
    puck.vx *= most
    puck.vy *= most
  }
  if (speed <= TOUCH_SPEED || match.hitCool > 0) return
  match.hitCool = COOL
  if (side === 'me') match.rally++
  const saved = side === 'me' && match.lastTouch === 'ai' && speed > 600 && puck.x < 240
  match.lastTouch = side
  match.banked = false
  events.push({ kind: 'touch', side, at: { x: mallet.x + MR * nx, y: mallet.y + MR * ny }, speed, saved })
}

/** A mallet that presses the puck against a wall gives way. */
function unpin(puck: Puck, mallet: Mover) {
  const dx = mallet.x - puck.x
  const dy = mallet.y - puck.y
  const d = Math.hypot(dx, dy)
  if (d >= REACH - 0.5 || !d) return
  Object.assign(mallet, { x: puck.x + (REACH * dx) / d, y: puck.y + (REACH * dy) / d, vx: 0, vy: 0 })
  puck.vx *= 0.6
  puck.vy *= 0.6
}

// Goals

function goal(match: Match, side: Side, events: Event[], rand: Rand) {
  const { goals, level, puck } = match
  goals[side]++
  match.streak = side === 'me' ? match.streak + 1 : 0
  const { label, points } = side === 'me' ? worth(match) : { label: 'AI scores', points: 0 }
  events.push({ kind: 'goal', side, y: clamp(puck.y, G_TOP, G_BOT), label: label + stakes(goals), points })
  if (goals[side] < WIN) {
    Object.assign(match, serve(other(side), rand))
    return
  }
  match.over = true
  const won = side === 'me'
  const margin = won ? (WIN - goals.ai) * 50 * (level + 1) : 0
  events.push({ kind: 'over', won, margin, shutout: won && !goals.ai ? 500 * (level + 1) : 0 })
}

function worth({ level, puck, banked, lastTouch, rally, streak }: Match) {
  const rocket = Math.round(speedOf(puck)) > 0.85 * LEVELS[level].maxv
  const bank = banked && lastTouch === 'me'
  let points = 100 * (level + 1)
  if (rocket) points += 50
  if (bank) points += 75
  if (rally >= 5) points += 10 * Math.min(rally, 20)
  if (streak >= 2) points += 25 * streak
  const label = bank ? 'BANK SHOT!' : rocket ? 'ROCKET GOAL!' : 'GOAL!'
  return { points, label: streak >= 2 ? `${label} x${streak}` : label }
}

function stakes({ me, ai }: Match['goals']): string {
  if (Math.max(me, ai) !== WIN - 1) return ''
  return me === ai ? ' • SUDDEN DEATH' : ' • Match point'
}
