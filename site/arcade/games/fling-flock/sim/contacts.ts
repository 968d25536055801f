import { clamp } from '../../../kit/basics/number'
import type { Body } from './body'

/** Contacts are made up to this distance, in pixels, so that fast bodies meet instead of passing. */
export const MARGIN = 1.5

/** One point where two bodies meet. */
export type Contact = {
  x: number
  y: number
  /** Along the normal: negative inside each other, positive while still apart. */
  sep: number
  /** Impulses gathered by the solver: normal, tangent, and the push that undoes overlap. */
  Pn: number
  Pt: number
  Pb: number
  /** From the two centres to the point. */
  r1x: number
  r1y: number
  r2x: number
  r2y: number
  /** Effective masses along the normal and the tangent. */
  mN: number
  mT: number
  /** The speeds along the normal that the solver works towards: real, and for the overlap. */
  tgt: number
  bias: number
}

/** How two bodies touch; the unit normal points from `a` to `b`. */
export type Arbiter = { a: Body; b: Body; nx: number; ny: number; pts: Contact[]; fr: number; e: number }

export function collide(A: Body, B: Body): Arbiter | null {
  if (A.shape === 'box') return B.shape === 'box' ? boxBox(A, B) : circleBox(B, A, true)
  return B.shape === 'box' ? circleBox(A, B, false) : circleCircle(A, B)
}

/** Filled with NaN and -0, which are never stored as small integers: a plain 0 slows the engine by a third. */
function contact(x: number, y: number, sep: number): Contact {
  return {
    x,
    y,
    sep,
    Pn: -0,
    Pt: -0,
    Pb: -0,
    r1x: NaN,
    r1y: NaN,
    r2x: NaN,
    r2y: NaN,
    mN: NaN,
    mT: NaN,
    tgt: NaN,
    bias: NaN,
  }
}

function arbiter(a: Body, b: Body, nx: number, ny: number, pts: Contact[]): Arbiter {
  return { a, b, nx, ny, pts, fr: Math.sqrt(a.fr * b.fr), e: Math.max(a.rest, b.rest) }
}

function circleCircle(A: Body, B: Body): Arbiter | null {
  const dx = B.x - A.x
  const dy = B.y - A.y
  const d = Math.sqrt(dx * dx + dy * dy) || 1e-6
  const sep = d - A.r - B.r
  if (sep > MARGIN) return null
  const nx = dx / d
  const ny = dy / d
  const reach = A.r + sep / 2
  return arbiter(A, B, nx, ny, [contact(A.x + nx * reach, A.y + ny * reach, sep)])
}

/** Circle C against box B. `boxFirst`: the arbiter's first body is the box. */
function circleBox(C: Body, B: Body, boxFirst: boolean): Arbiter | null {
  const dx = C.x - B.x
  const dy = C.y - B.y
  // In the box's frame: the circle's centre l, and q, the point of the box nearest to it.
  const lx = dx * B.c + dy * B.s
  const ly = dy * B.c - dx * B.s
  let qx = clamp(lx, -B.hw, B.hw)
  let qy = clamp(ly, -B.hh, B.hh)
  let nx = 0
  let ny = 0
  let sep: number
  if (qx === lx && qy === ly) {
    // The centre is inside: out through the nearest face.
    const ex = B.hw - Math.abs(lx)
    const ey = B.hh - Math.abs(ly)
    if (ex < ey) {
      nx = lx < 0 ? -1 : 1
      qx = nx * B.hw
      sep = -ex - C.r
    } else {
      ny = ly < 0 ? -1 : 1
      qy = ny * B.hh
      sep = -ey - C.r
    }
  } else {
    const d = Math.sqrt((lx - qx) ** 2 + (ly - qy) ** 2)
    if (d > C.r + MARGIN) return null
    nx = (lx - qx) / d
    ny = (ly - qy) / d
    sep = d - C.r
  }
  // Back in the world; the normal points from the box to the circle.
  const wx = nx * B.c - ny * B.s
  const wy = nx * B.s + ny * B.c
  const x = (B.x + qx * B.c - qy * B.s + C.x - wx * C.r) / 2
  const y = (B.y + qx * B.s + qy * B.c + C.y - wy * C.r) / 2
  const pts = [contact(x, y, sep)]
  return boxFirst ? arbiter(B, C, wx, wy, pts) : arbiter(C, B, -wx, -wy, pts)
}

/** Looks for a separating axis among the four face directions; without one, the two nearest faces touch. */
function boxBox(A: Body, B: Body): Arbiter | null {
  const dx = B.x - A.x
  const dy = B.y - A.y
  const cos = Math.abs(A.c * B.c + A.s * B.s)
  const sin = Math.abs(A.s * B.c - A.c * B.s)
  // The other's centre, seen along each box's own axes.
  const ax = dx * A.c + dy * A.s
  const ay = dy * A.c - dx * A.s
  const bx = -(dx * B.c + dy * B.s)
  const by = dx * B.s - dy * B.c
  const sepAx = Math.abs(ax) - A.hw - (B.hw * cos + B.hh * sin)
  const sepAy = Math.abs(ay) - A.hh - (B.hw * sin + B.hh * cos)
  const sepBx = Math.abs(bx) - B.hw - (A.hw * cos + A.hh * sin)
  const sepBy = Math.abs(by) - B.hh - (A.hw * sin + A.hh * cos)
  if (sepAx > MARGIN || sepAy > MARGIN || sepBx > MARGIN || sepBy > MARGIN) return null
  // The first box's face is kept unless the second's is clearly better: the choice must not flicker.
  const ofB = Math.max(sepBx, sepBy) > 0.95 * Math.max(sepAx, sepAy) + 0.15
  if (ofB) return sepBx >= sepBy ? clip(B, A, true, bx, true) : clip(B, A, false, by, true)
  return sepAx >= sepAy ? clip(A, B, true, ax, false) : clip(A, B, false, ay, false)
}

/**
 * Cuts the face of I that looks at R to the width of R's face. `alongX`: R's face is one on its x axis; `towards`: on
 * which side of it I lies. `flipped`: the arbiter's first body is I.
 */
function clip(R: Body, I: Body, alongX: boolean, towards: number, flipped: boolean): Arbiter | null {
  const sign = towards < 0 ? -1 : 1
  const nx = sign * (alongX ? R.c : -R.s)
  const ny = sign * (alongX ? R.s : R.c)
  const tx = alongX ? -R.s : R.c
  const ty = alongX ? R.c : R.s
  const reach = alongX ? R.hw : R.hh
  const side = alongX ? R.hh : R.hw

  // The incident face, from p to q.
  const d0 = I.c * nx + I.s * ny
  const d1 = I.c * ny - I.s * nx
  const incidentX = Math.abs(d0) > Math.abs(d1)
  const out = (incidentX ? d0 : d1) > 0 ? -1 : 1
  const outward = out * (incidentX ? I.hw : I.hh)
  const half = incidentX ? I.hh : I.hw
  const middleX = I.x + outward * (incidentX ? I.c : -I.s)
  const middleY = I.y + outward * (incidentX ? I.s : I.c)
  const alongFaceX = half * (incidentX ? -I.s : I.c)
  const alongFaceY = half * (incidentX ? I.c : I.s)
  let px = middleX + alongFaceX
  let py = middleY + alongFaceY
  let qx = middleX - alongFaceX
  let qy = middleY - alongFaceY

  for (let end = 1; end >= -1; end -= 2) {
    // How far the two ends stand out beyond this side of R's face.
    const p = end * ((px - R.x) * tx + (py - R.y) * ty) - side
    const q = end * ((qx - R.x) * tx + (qy - R.y) * ty) - side
    if (p > 0 && q > 0) return null
    const share = p / (p - q)
    if (p > 0) {
      px += (qx - px) * share
      py += (qy - py) * share
    } else if (q > 0) {
      qx = px + (qx - px) * share
      qy = py + (qy - py) * share
    }
  }

  const pts: Contact[] = []
  const pDepth = (px - R.x) * nx + (py - R.y) * ny - reach
  const qDepth = (qx - R.x) * nx + (qy - R.y) * ny - reach
  if (pDepth <= MARGIN) pts.push(contact(px - (nx * pDepth) / 2, py - (ny * pDepth) / 2, pDepth))
  if (qDepth <= MARGIN) pts.push(contact(qx - (nx * qDepth) / 2, qy - (ny * qDepth) / 2, qDepth))
  if (!pts.length) return null
  return flipped ? arbiter(I, R, -nx, -ny, pts) : arbiter(R, I, nx, ny, pts)
}
