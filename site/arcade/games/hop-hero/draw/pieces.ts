/** Small shapes that everything here is made of; all in the current fill colour. */
import { type Ctx, oval } from '../../../kit/basics/draw'

/** An oval that may shrink to nothing. */
export function ell(ctx: Ctx, x: number, y: number, rx: number, ry: number, rot = 0) {
  oval(ctx, x, y, Math.max(0.1, rx), Math.max(0.1, ry), ctx.fillStyle, rot)
}

export function line(ctx: Ctx, width: number, ...points: number[]) {
  ctx.lineWidth = width
  ctx.beginPath()
  for (let i = 0; i < points.length; i += 2) ctx.lineTo(points[i], points[i + 1])
  ctx.stroke()
}
