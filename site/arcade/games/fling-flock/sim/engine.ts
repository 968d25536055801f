import { clamp } from '../../../kit/basics/number'
import { aabb, type Body, type Fields, makeBody, near, wake } from './body'
import { type Arbiter, type Contact, collide, MARGIN } from './contacts'

/** Gravity, pixels a second squared. */
export const G = 820
/** The one step length, in seconds: equal steps make equal shots equal. */
export const STEP = 1 / 240
const ITER = 8
/** Overlap that is left alone, in pixels, and the share of the rest that one step undoes. */
const SLOP = 0.35
const BETA = 0.22
/** Speeds of approach, in pixels a second, above which a contact does damage or bounces. */
const IMPACT_V = 190
const BOUNCE_V = 60
/** A fresh fort settles for this many seconds without harm. */
const SETTLING = 0.8
const ANGULAR_DAMPING = 0.15
/** Contacts within this distance of last step's take over its impulses, in pixels squared. */
const SAME_POINT = 16
const STILL_SPEED = 64
const STILL_SPIN = 0.08
const FALL_ASLEEP = 0.5
/** Sleepers that touch one another wake in a chain of at most this many waves a step. */
const WAKE_PASSES = 12

export type Impact = { a: Body; b: Body; imp: number; x: number; y: number }

export type World = {
  /** By rising id. All pairs are visited in this order, and the order decides how a fort falls. */
  bodies: Body[]
  /** The contacts of the last step, in the order of their pairs. */
  arbiters: Arbiter[]
  nextId: number
  /** Simulated seconds. */
  simT: number
  /** Hard blows of the last step. */
  impacts: Impact[]
}

export const newWorld = (): World => ({ bodies: [], arbiters: [], nextId: 1, simT: 0, impacts: [] })

export function mkBody(world: World, fields: Fields): Body {
  const body = makeBody(world.nextId++, fields)
  world.bodies.push(body)
  return body
}

const moves = (body: Body) => !body.static && !body.sleep

/** Moves the world by one STEP and notes its hard blows in `impacts`. */
export function physStep(world: World) {
  world.simT += STEP
  world.impacts = []
  for (const b of world.bodies) {
    b.touching = false
    if (!moves(b)) continue
    b.vy += G * STEP
    b.w *= 1 - ANGULAR_DAMPING * STEP
  }
  wakeNeighbours(world.bodies)
  world.arbiters = findContacts(world)
  for (const arbiter of world.arbiters) prepare(world, arbiter)
  for (let i = 0; i < ITER; i++) for (const arbiter of world.arbiters) solve(arbiter)
  for (const b of world.bodies) if (moves(b)) move(b)
  letSleep(world)
}

function wakeNeighbours(bodies: Body[]) {
  let asleep = bodies.some(b => b.sleep)
  for (let pass = 0; asleep && pass < WAKE_PASSES; pass++) {
    asleep = false
    for (const a of bodies) {
      if (!moves(a) || a.dead) continue
      for (const b of bodies) {
        if (!b.sleep || b.dead || !near(a, b, 2)) continue
        wake(b)
        asleep = true
      }
    }
  }
}

function findContacts({ bodies, arbiters: last }: World): Arbiter[] {
  const arbiters: Arbiter[] = []
  /** Both lists run by pair, so last step's arbiter of a pair is found by walking along. */
  let at = 0
  for (let i = 0; i < bodies.length; i++) {
    const a = bodies[i]
    if (a.dead) continue
    const aMoves = moves(a)
    for (let j = i + 1; j < bodies.length; j++) {
      const b = bodies[j]
      if (!near(a, b, MARGIN) || b.dead || !(aMoves || moves(b))) continue
      if (a.kind === 'puff' && b.kind === 'puff') continue
      const arbiter = collide(a, b)
      if (!arbiter) continue
      while (at < last.length && isBefore(last[at], arbiter)) at++
      if (at < last.length && last[at].a === a && last[at].b === b) inherit(arbiter.pts, last[at].pts)
      a.touching = b.touching = true
      arbiters.push(arbiter)
    }
  }
  return arbiters
}

const isBefore = (p: Arbiter, q: Arbiter) => p.a.id < q.a.id || (p.a.id === q.a.id && p.b.id < q.b.id)

/** Last step's impulses are the solver's first guess. */
function inherit(points: Contact[], last: Contact[]) {
  for (const p of points) {
    const same = last.find(old => (old.x - p.x) ** 2 + (old.y - p.y) ** 2 < SAME_POINT)
    if (!same) continue
    p.Pn = same.Pn
    p.Pt = same.Pt
  }
}

/** Sets what the solver works towards and applies the first guess at once: later arbiters see the changed speeds. */
function prepare(world: World, { a, b, nx, ny, pts, e }: Arbiter) {
  let worst = 0
  let worstAt: Contact | null = null
  for (const p of pts) {
    p.r1x = p.x - a.x
    p.r1y = p.y - a.y
    p.r2x = p.x - b.x
    p.r2y = p.y - b.y
    const r1n = p.r1x * ny - p.r1y * nx
    const r2n = p.r2x * ny - p.r2y * nx
    const r1t = p.r1x * nx + p.r1y * ny
    const r2t = p.r2x * nx + p.r2y * ny
    p.mN = 1 / (a.invM + b.invM + a.invI * r1n * r1n + b.invI * r2n * r2n)
    p.mT = 1 / (a.invM + b.invM + a.invI * r1t * r1t + b.invI * r2t * r2t)
    const vn = (b.vx - b.w * p.r2y - a.vx + a.w * p.r1y) * nx + (b.vy + b.w * p.r2x - a.vy - a.w * p.r1x) * ny
    // Bodies still apart may close the gap within the step, no more.
    p.tgt = p.sep > 0 ? -p.sep / STEP : vn < -BOUNCE_V ? -e * vn : 0
    p.bias = p.sep < -SLOP ? (BETA / STEP) * (-p.sep - SLOP) : 0
    const blow = p.mN * (-vn - IMPACT_V)
    if (blow > worst && p.sep < 1 && world.simT > SETTLING) {
      worst = blow
      worstAt = p
    }
  }
  if (worstAt) world.impacts.push({ a, b, imp: worst, x: worstAt.x, y: worstAt.y })
  for (const p of pts) {
    const x = p.Pn * nx - p.Pt * ny
    const y = p.Pn * ny + p.Pt * nx
    a.vx -= x * a.invM
    a.vy -= y * a.invM
    a.w -= a.invI * (p.r1x * y - p.r1y * x)
    b.vx += x * b.invM
    b.vy += y * b.invM
    b.w += b.invI * (p.r2x * y - p.r2y * x)
  }
}

/** One round of impulses: for each point the normal, then the friction, then the push out of overlap. */
function solve({ a, b, nx, ny, pts, fr }: Arbiter) {
  const aM = a.invM
  const aI = a.invI
  const bM = b.invM
  const bI = b.invI
  let avx = a.vx
  let avy = a.vy
  let aw = a.w
  let bvx = b.vx
  let bvy = b.vy
  let bw = b.w
  for (let i = 0; i < pts.length; i++) {
    const p = pts[i]
    const { r1x, r1y, r2x, r2y } = p

    const vn = (bvx - bw * r2y - avx + aw * r1y) * nx + (bvy + bw * r2x - avy - aw * r1x) * ny
    const Pn = Math.max(p.Pn + p.mN * (p.tgt - vn), 0)
    const push = Pn - p.Pn
    p.Pn = Pn
    let x = push * nx
    let y = push * ny
    avx -= x * aM
    avy -= y * aM
    aw -= aI * (r1x * y - r1y * x)
    bvx += x * bM
    bvy += y * bM
    bw += bI * (r2x * y - r2y * x)

    const vt = (bvy + bw * r2x - avy - aw * r1x) * nx - (bvx - bw * r2y - avx + aw * r1y) * ny
    const grip = fr * Pn
    const Pt = clamp(p.Pt - p.mT * vt, -grip, grip)
    const rub = Pt - p.Pt
    p.Pt = Pt
    x = -rub * ny
    y = rub * nx
    avx -= x * aM
    avy -= y * aM
    aw -= aI * (r1x * y - r1y * x)
    bvx += x * bM
    bvy += y * bM
    bw += bI * (r2x * y - r2y * x)

    if (p.bias > 0) separate(a, b, p, nx, ny)
  }
  a.vx = avx
  a.vy = avy
  a.w = aw
  b.vx = bvx
  b.vy = bvy
  b.w = bw
}

function separate(a: Body, b: Body, p: Contact, nx: number, ny: number) {
  const vn = (b.bvx - b.bw * p.r2y - a.bvx + a.bw * p.r1y) * nx + (b.bvy + b.bw * p.r2x - a.bvy - a.bw * p.r1x) * ny
  const Pb = Math.max(p.Pb + p.mN * (p.bias - vn), 0)
  const x = (Pb - p.Pb) * nx
  const y = (Pb - p.Pb) * ny
  p.Pb = Pb
  a.bvx -= x * a.invM
  a.bvy -= y * a.invM
  a.bw -= a.invI * (p.r1x * y - p.r1y * x)
  b.bvx += x * b.invM
  b.bvy += y * b.invM
  b.bw += b.invI * (p.r2x * y - p.r2y * x)
}

function move(body: Body) {
  if (body.touching && body.roll > 0) body.w = Math.sign(body.w) * Math.max(0, Math.abs(body.w) - body.roll * STEP)
  body.x += (body.vx + body.bvx) * STEP
  body.y += (body.vy + body.bvy) * STEP
  body.a += (body.w + body.bw) * STEP
  body.bvx = body.bvy = body.bw = 0
  body.c = Math.cos(body.a)
  body.s = Math.sin(body.a)
  aabb(body)
  const still = body.vx * body.vx + body.vy * body.vy < STILL_SPEED && Math.abs(body.w) < STILL_SPIN
  body.sleepT = still ? body.sleepT + STEP : 0
}

/** Touching bodies fall asleep together, once the last of them has been still for long enough. */
function letSleep({ bodies, arbiters }: World) {
  for (const b of bodies) {
    b.parent = b
    b.islandT = Infinity
  }
  for (const { a, b } of arbiters) if (moves(a) && moves(b)) find(a).parent = find(b)
  for (const b of bodies) {
    if (!moves(b)) continue
    const root = find(b)
    root.islandT = Math.min(root.islandT, b.restful ? b.sleepT : 0)
  }
  for (const b of bodies) {
    if (!moves(b) || find(b).islandT < FALL_ASLEEP) continue
    b.sleep = true
    b.vx = b.vy = b.w = 0
  }
}

/** The one body that stands for the island; shortens the way to it. */
function find(body: Body): Body {
  let at = body
  while (at.parent !== at) at = at.parent = at.parent!.parent!
  return at
}
