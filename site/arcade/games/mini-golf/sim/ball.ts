/** How the ball rolls: over the ground, off what is solid, into what is open. */
import { apart, closest, type Point } from '../../../kit/basics/geometry'
import { bounce, collide, type Mover } from '../../../kit/play/contact'
import type { Box, Bumper, Hole, Mill, Polygon } from './holes'

/** Radii of the ball and the cup, and half the width of a rail. */
export const BR = 7
export const CUP = 12
export const WT = 3
/** From the ball's centre to the middle of a rail or a windmill's bar that it touches. */
const RAIL = BR + WT
const BAR = BR + WT + 2
/** Steady and growing friction, in pixels a second squared and per second. */
const GRASS = { d: 70, k: 0.6 }
const ICE = { d: 14, k: 0.12 }
const SAND = { d: 600, k: 2.5 }
/** A warp mouth swallows within the first distance, and again only after the ball has been beyond the second. */
const MOUTH = 12
const NEAR = 22
/** Too fast for the cup, in pixels a second. */
const LIP = 420

export type Seg = readonly [ax: number, ay: number, bx: number, by: number]

/** A hole being played. A bumper's `hit` glows from 1 to 0. */
export type Green = { hole: Hole; segs: Seg[]; bumpers: (Bumper & { hit: number })[] }

export type Ball = Mover & {
  /** Seconds below the speed at which a ball counts as resting. */
  still: number
  /** From 0 to 1 as it drops into the cup. */
  sink: number
  /** Radians that it has rolled. */
  rot: number
  /** Off rails and bumpers since the last stroke. */
  bounces: number
  /** It has just come out of a mouth and can't enter one. */
  warp: boolean
}

export type Contact =
  | { kind: 'rail'; at: Point; speed: number }
  | { kind: 'bumper'; at: Point }
  | { kind: 'mill' }
  | { kind: 'warp'; from: Point; to: Point }
  | { kind: 'lipped' }

/** What ends a roll. */
export type End = 'cup' | 'water' | 'out' | 'rest'

const polySegs = (p: Polygon): Seg[] => p.map((corner, i) => [...corner, ...p[(i + 1) % p.length]])

export function makeGreen(hole: Hole): Green {
  const segs = [hole.bound, ...(hole.blocks ?? [])].flatMap(polySegs)
  return { hole, segs, bumpers: (hole.bumpers ?? []).map(bumper => ({ ...bumper, hit: 0 })) }
}

export const newBall = (x: number, y: number): Ball => ({
  x,
  y,
  vx: 0,
  vy: 0,
  still: 0,
  sink: 0,
  rot: 0,
  bounces: 0,
  warp: true,
})

/** Counts the edges that a ray to the right crosses. */
function inPoly(x: number, y: number, p: Polygon): boolean {
  let inside = false
  for (let i = 0, j = p.length - 1; i < p.length; j = i++) {
    const [ax, ay] = p[i]
    const [bx, by] = p[j]
    if (ay > y !== by > y && x < ax + ((bx - ax) * (y - ay)) / (by - ay)) inside = !inside
  }
  return inside
}

const inRect = (x: number, y: number, [left, top, w, h]: Box) => x > left && x < left + w && y > top && y < top + h

export function millSeg({ x, y, len, w }: Mill, t: number): Seg {
  const ux = len * Math.cos(t * w)
  const uy = len * Math.sin(t * w)
  return [x - ux, y - uy, x + ux, y + uy]
}

/** The point of the windmill's bar that is nearest to the ball, with the speed at which it turns there. */
function nearestOnMill(ball: Point, mill: Mill, t: number): Mover {
  const c = closest(ball.x, ball.y, ...millSeg(mill, t))
  return { ...c, vx: -mill.w * (c.y - mill.y), vy: mill.w * (c.x - mill.x) }
}

/** Does a windmill push against the ball? */
export function pushed(ball: Point, { hole }: Green, t: number): boolean {
  return (hole.mills ?? []).some(mill => apart(ball, nearestOnMill(ball, mill, t)) < BAR)
}

/**
 * Rolls the ball for `h` seconds, so few that it moves less than a rail is wide. `t` sets the windmills. Adds what it
 * touched to `contacts`, and tells when the roll is over.
 */
export function step(ball: Ball, green: Green, t: number, h: number, contacts: Contact[]): End | undefined {
  const onSlope = roll(ball, green.hole, h)
  hitBumpers(ball, green, contacts)
  hitMills(ball, green, t, contacts)
  hitRails(ball, green, contacts)
  enterMouths(ball, green, contacts)

  const { cup, water = [], bound, blocks = [] } = green.hole
  const dx = cup[0] - ball.x
  const dy = cup[1] - ball.y
  const away = Math.hypot(dx, dy)
  const speed = Math.hypot(ball.vx, ball.vy)
  if (away < CUP) {
    if (speed < LIP) return 'cup'
    contacts.push({ kind: 'lipped' })
  }
  if (away < 18 && speed < 600) {
    ball.vx += 8 * h * dx
    ball.vy += 8 * h * dy
  }
  if (water.some(pond => inRect(ball.x, ball.y, pond))) return 'water'
  if (!inPoly(ball.x, ball.y, bound) || blocks.some(block => inPoly(ball.x, ball.y, block))) return 'out'
  ball.still = speed < 12 ? ball.still + h : 0
  // On a slope a ball that turns round is slow for a moment, too.
  return ball.still > (onSlope ? 0.5 : 0.02) ? 'rest' : undefined
}

/** Moves the ball over the ground. Is it on a slope? */
function roll(ball: Ball, { slopes = [], sand = [], ice = [] }: Hole, h: number): boolean {
  const under = (r: Box) => inRect(ball.x, ball.y, r)
  const pulls = slopes.filter(({ r }) => under(r))
  const { d, k } = sand.some(under) ? SAND : ice.some(under) ? ICE : GRASS
  for (const { f } of pulls) {
    ball.vx += f[0] * h
    ball.vy += f[1] * h
  }
  const before = Math.hypot(ball.vx, ball.vy)
  const speed = Math.max(0, before * Math.exp(-k * h) - d * h)
  if (before) {
    ball.vx *= speed / before
    ball.vy *= speed / before
  }
  ball.x += ball.vx * h
  ball.y += ball.vy * h
  ball.rot += (speed * h) / BR
  return pulls.length > 0
}

function hitBumpers(ball: Ball, { bumpers }: Green, contacts: Contact[]) {
  for (const bumper of bumpers) {
    const speed = collide(ball, bumper, bumper.r + BR, 1) ?? 0
    if (speed <= 0) continue
    const kick = Math.min(1.25, 1 + 60 / Math.max(60, speed))
    ball.vx *= kick
    ball.vy *= kick
    ball.bounces++
    bumper.hit = 1
    const share = bumper.r / (bumper.r + BR)
    const at = { x: bumper.x + share * (ball.x - bumper.x), y: bumper.y + share * (ball.y - bumper.y) }
    contacts.push({ kind: 'bumper', at })
  }
}

function hitMills(ball: Ball, { hole }: Green, t: number, contacts: Contact[]) {
  for (const mill of hole.mills ?? []) {
    const across = { x: -Math.sin(t * mill.w), y: Math.cos(t * mill.w) }
    const speed = collide(ball, nearestOnMill(ball, mill, t), BAR, 0.7, across) ?? 0
    if (speed > 60) contacts.push({ kind: 'mill' })
  }
}

function hitRails(ball: Ball, { segs }: Green, contacts: Contact[]) {
  for (const seg of segs) {
    const at = closest(ball.x, ball.y, ...seg)
    const speed = collide(ball, at, RAIL, 0.75) ?? 0
    if (speed <= 60) continue
    ball.bounces++
    contacts.push({ kind: 'rail', at, speed })
  }
}

function enterMouths(ball: Ball, { hole }: Green, contacts: Contact[]) {
  if (!hole.portals) return
  let near = false
  for (const { a, b } of hole.portals) {
    for (const [[x, y], [outX, outY]] of [
      [a, b],
      [b, a],
    ]) {
      const away = Math.hypot(ball.x - x, ball.y - y)
      near ||= away < NEAR
      if (away >= MOUTH || ball.warp) continue
      Object.assign(ball, { x: outX, y: outY, warp: true })
      contacts.push({ kind: 'warp', from: { x, y }, to: { x: outX, y: outY } })
    }
  }
  if (!near) ball.warp = false
}

/** The way of a putt at that angle and power up to its second rail. Only rails and blocks are foreseen. */
export function preview({ x, y }: Point, { segs }: Green, angle: number, power: number): Point[] {
  const STEP = 4
  const ghost = { x, y, vx: Math.cos(angle), vy: Math.sin(angle) }
  const way = [{ x, y }]
  let bounces = 0
  for (let left = 50 + 230 * power; left > 0 && bounces < 2; left -= STEP) {
    ghost.x += STEP * ghost.vx
    ghost.y += STEP * ghost.vy
    for (const seg of segs) {
      const c = closest(ghost.x, ghost.y, ...seg)
      const away = apart(ghost, c)
      if (away >= RAIL || !away) continue
      const nx = (ghost.x - c.x) / away
      const ny = (ghost.y - c.y) / away
      if (bounce(ghost, nx, ny, 1) <= 0) continue
      ghost.x = c.x + RAIL * nx
      ghost.y = c.y + RAIL * ny
      way.push({ x: ghost.x, y: ghost.y })
      if (++bounces === 2) break
    }
  }
  if (bounces < 2) way.push({ x: ghost.x, y: ghost.y })
  return way
}
