/** A moving circle against something that does not give way: a mallet, a rim, a wall's nearest point, a flipper. */
import { apart, type Point } from '../basics/geometry'

export type Mover = Point & { vx: number; vy: number }
type Speed = { vx: number; vy: number }

const STILL: Speed = { vx: 0, vy: 0 }

/**
 * Turns the ball's speed round at a surface with the normal (nx, ny), which points to the ball. `e` is what a bounce
 * keeps of the speed; the surface's own speed passes on. Gives the speed at which they met, below 0 when they were parting.
 */
export function bounce(ball: Speed, nx: number, ny: number, e: number, surface: Speed = STILL): number {
  const vn = (ball.vx - surface.vx) * nx + (ball.vy - surface.vy) * ny
  if (vn < 0) {
    ball.vx -= (1 + e) * vn * nx
    ball.vy -= (1 + e) * vn * ny
  }
  return -vn
}

/**
 * Keeps the ball `reach` away from a point, bouncing it off when they approach. Without a contact nothing happens and
 * the result is undefined; else it is that of `bounce`. `fallback` is the normal when both are in the same place.
 */
export function collide(
  ball: Mover,
  from: Point & Partial<Speed>,
  reach: number,
  e: number,
  fallback: Point = { x: 0, y: -1 },
): number | undefined {
  const dx = ball.x - from.x
  const dy = ball.y - from.y
  const d = Math.hypot(dx, dy)
  if (d >= reach) return undefined
  const n = d < 0.001 ? fallback : { x: dx / d, y: dy / d }
  ball.x = from.x + reach * n.x
  ball.y = from.y + reach * n.y
  return bounce(ball, n.x, n.y, e, { vx: from.vx ?? 0, vy: from.vy ?? 0 })
}

/**
 * Parts two moving circles that are closer than `reach`; the lighter one gives way more. Gives the speed at which they
 * met, 0 without a contact or when they were parting already.
 */
export function knock(a: Mover, b: Mover, reach: number, e: number, ma = 1, mb = 1): number {
  const d = apart(b, a)
  if (d >= reach || !d) return 0
  const nx = (b.x - a.x) / d
  const ny = (b.y - a.y) / d
  const share = mb / (ma + mb)
  a.x -= (reach - d) * share * nx
  a.y -= (reach - d) * share * ny
  b.x += (reach - d) * (1 - share) * nx
  b.y += (reach - d) * (1 - share) * ny
  const speed = (a.vx - b.vx) * nx + (a.vy - b.vy) * ny
  if (speed <= 0) return 0
  const impulse = (1 + e) * speed
  a.vx -= impulse * share * nx
  a.vy -= impulse * share * ny
  b.vx += impulse * (1 - share) * nx
  b.vy += impulse * (1 - share) * ny
  return speed
}
