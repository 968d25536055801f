/** One die seen from above; (x, y) is the corner of the unturned die. `used` darkens a die already played. */
import { boxPath, type Ctx, disc, shade, stops, stroke } from '../basics/draw'

export type DieLook = { col?: string; pip?: string; rot?: number; used?: boolean }

/** Pips of each value, right and down from the middle. */
export const PIPS: Record<number, readonly (readonly [number, number])[]> = {
  1: [[0, 0]],
  2: [
    [-1, -1],
    [1, 1],
  ],
  3: [
    [-1, -1],
    [0, 0],
    [1, 1],
  ],
  4: [
    [-1, -1],
    [1, -1],
    [-1, 1],
    [1, 1],
  ],
  5: [
    [-1, -1],
    [1, -1],
    [0, 0],
    [-1, 1],
    [1, 1],
  ],
  6: [
    [-1, -1],
    [1, -1],
    [-1, 0],
    [1, 0],
    [-1, 1],
    [1, 1],
  ],
}

export function drawDie(
  ctx: Ctx,
  x: number,
  y: number,
  size: number,
  v: number,
  { col = '#fbfbf5', pip = '#1d1d24', rot = 0, used = false }: DieLook = {},
) {
  const half = size / 2
  const square = (dx = 0, dy = 0) => boxPath(ctx, dx - half, dy - half, size, size, 0.2 * size)
  ctx.save()
  ctx.translate(x + half, y + half)
  ctx.rotate(rot)
  ctx.fillStyle = 'rgba(0,0,0,0.3)'
  square(2, 3)
  ctx.fill()
  ctx.fillStyle = stops(ctx.createLinearGradient(-half, -half, half, half), { 0: shade(col, 10), 1: shade(col, -35) })
  square()
  ctx.fill()
  stroke(ctx, 'rgba(0,0,0,0.3)', 1)
  if (used) {
    ctx.fillStyle = 'rgba(0,0,0,0.45)'
    ctx.fill()
  }
  ctx.fillStyle = pip
  for (const [a, b] of PIPS[v] ?? []) {
    disc(ctx, 0.26 * size * a, 0.26 * size * b, 0.09 * size)
  }
  ctx.restore()
}
