/** The rival on the right: guards its goal, or takes its time to set up a shot. */
import type { Env } from '../../contract'
import type { Point } from '../../kit/basics/geometry'
import { clamp, wrap } from '../../kit/basics/number'
import type { Mover } from '../../kit/play/contact'
import { LEVELS } from './levels'
import { BOT, G_BOT, G_TOP, H, TOP, W } from './rink'

const DEFENCE = 700
/** How far behind the puck the mallet begins its run-up. */
const RUN_UP = 76
/** Heights to shoot at: the goal, then its mirror images in both rails. */
const STRAIGHT = [300, 230, 370]
const BANKS = [-236, 836]
const STEEP_BANKS = [-276, 876]

export type Brain = {
  /** Seconds until the next look at the puck, and by how much the last one was wrong. */
  aimT: number
  err: number
  striking: boolean
  shot?: number
}

/** What the rival sees of a match; `goals` are the player's and its own. */
export type Sight = { level: number; puck: Mover; ai: Mover; goals: { me: number; ai: number } }

export type Target = Point & { speed: number }

export const newBrain = (): Brain => ({ aimT: 0, err: 0, striking: false })

/** The height at which the puck will cross x, bounces off the rails included. */
export function predictY({ x, y, vx, vy }: Mover, at: number): number {
  if (Math.abs(vx) < 1) return y
  const span = BOT - TOP
  const u = wrap(y - TOP + (vy * (at - x)) / vx, 2 * span)
  return TOP + (u <= span ? u : 2 * span - u)
}

/** Where the rival wants its mallet now, and how fast it goes there. */
export function aim({ puck, ai, goals, level }: Sight, brain: Brain, dt: number, rand: Env['rand']): Target {
  const { sp, react, err, pro } = LEVELS[level]
  const speed = sp + 25 * goals.me + (pro ? 30 * Math.max(0, goals.me - goals.ai) : 0)
  brain.aimT -= dt
  if (brain.aimT <= 0) {
    brain.aimT = react
    brain.err = rand(-err, err)
  }
  if (puck.vx > 250 && puck.x < ai.x) {
    brain.striking = false
    return { x: DEFENCE, y: clamp(predictY(puck, DEFENCE) + brain.err, 185, 415), speed: 1.2 * speed }
  }
  if (puck.x > W / 2 + 5) return attack(puck, ai, brain, speed, level, rand)
  forget(brain)
  const y = clamp(H / 2 + 0.6 * (puck.y - H / 2) + brain.err, G_TOP, G_BOT)
  return { x: DEFENCE, y, speed: 0.7 * speed }
}

function forget(brain: Brain) {
  brain.striking = false
  brain.shot = undefined
}

function attack(puck: Mover, ai: Mover, brain: Brain, speed: number, level: number, rand: Env['rand']): Target {
  if (brain.shot === undefined) {
    const shots = [...STRAIGHT, ...(level > 0 ? BANKS : []), ...(level > 1 ? STEEP_BANKS : [])]
    brain.shot = shots[Math.floor(rand(0, shots.length))]
  }
  const dx = puck.x + 40
  const dy = puck.y - (brain.shot + 2 * brain.err)
  const way = Math.hypot(dx, dy)
  const behind = (reach: number): Target => ({ x: puck.x + (reach * dx) / way, y: puck.y + (reach * dy) / way, speed })
  const start = behind(RUN_UP)
  if (start.x >= 758 || start.y <= 42 || start.y >= 558) {
    forget(brain)
    return clear(puck, speed)
  }
  if (!brain.striking && Math.hypot(start.x - ai.x, start.y - ai.y) >= 14) {
    const inTheWay = ai.x < puck.x + 10 && Math.abs(ai.y - puck.y) < 60
    return inTheWay ? { x: puck.x + 50, y: puck.y + (ai.y < puck.y ? -75 : 75), speed } : start
  }
  brain.striking = true
  if (puck.x < ai.x - 140 || puck.vx < -300) forget(brain)
  return { ...behind(-60), speed: 1.25 * speed }
}

/**
 * There is no room behind the puck for a run-up. In front of the goal the mallet pushes it towards the nearer rail,
 * elsewhere it waits for the puck.
 */
function clear(puck: Mover, speed: number): Target {
  if (puck.y > 187 && puck.y < 413) {
    return { x: puck.x, y: puck.y + (puck.y < H / 2 ? 44 : -44), speed: 0.8 * speed }
  }
  return { x: Math.min(660, puck.x - 90), y: clamp(puck.y, G_TOP, G_BOT), speed: 0.7 * speed }
}
