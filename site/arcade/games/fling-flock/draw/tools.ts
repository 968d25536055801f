import { type Ctx, polygon, starPath, stroke } from '../../../kit/basics/draw'
import { TAU } from '../../../kit/basics/number'
import type { Body } from '../sim/body'

export const INK = '#3a2352'

const FONT = 'system-ui, -apple-system, "Segoe UI", Roboto, sans-serif'
/** Numbers are grouped as the player's language does it. */
const digits = new Intl.NumberFormat()
export const grouped = (n: number) => digits.format(n)

type Style = { align?: CanvasTextAlign; weight?: number; outline?: false }

/** One line of text around the height y. */
export function drawText(ctx: Ctx, s: string, x: number, y: number, size: number, col: string, style: Style = {}) {
  ctx.font = `${style.weight ?? 900} ${size}px ${FONT}`
  ctx.textAlign = style.align ?? 'center'
  ctx.textBaseline = 'middle'
  if (style.outline !== false) {
    ctx.lineJoin = 'round'
    ctx.lineWidth = Math.max(3, size / 6)
    ctx.strokeStyle = 'rgba(45,24,66,0.75)'
    ctx.strokeText(s, x, y)
  }
  ctx.fillStyle = col
  ctx.fillText(s, x, y)
}

/** Many ovals in one go: much cheaper, and translucent ones don't show where they overlap. */
export function ovals<T>(
  ctx: Ctx,
  list: T[],
  place: (item: T, i: number) => [x: number, y: number, rx: number, ry: number],
  col: string,
) {
  ctx.fillStyle = col
  ctx.beginPath()
  for (const [i, item] of list.entries()) {
    const [x, y, rx, ry] = place(item, i)
    ctx.moveTo(x + rx, y)
    ctx.ellipse(x, y, rx, ry, 0, 0, TAU)
  }
  ctx.fill()
}

/** A stroke from one point to another, bent towards the middle pair. */
export function curve(ctx: Ctx, [x0, y0, cx, cy, x1, y1]: number[], width: number, col: string) {
  ctx.beginPath()
  ctx.moveTo(x0, y0)
  ctx.quadraticCurveTo(cx, cy, x1, y1)
  stroke(ctx, col, width)
}

/** A polygon whose corners are given in shares of `size`. */
export function sized(ctx: Ctx, col: string, size: number, ...shares: number[]) {
  polygon(ctx, col, ...shares.map(share => share * size))
}

export function rimmedStar(ctx: Ctx, x: number, y: number, r: number, fill: string, rim?: string) {
  starPath(ctx, x, y, r)
  ctx.fillStyle = fill
  ctx.fill()
  if (!rim) return
  ctx.lineJoin = 'round'
  stroke(ctx, rim, Math.max(2, 0.14 * r))
}

/** White over the current path while the body is hurt. */
export function flashOver(ctx: Ctx, { flash }: Pick<Body, 'flash'>) {
  if (flash <= 0) return
  ctx.fillStyle = `rgba(255,255,255,${Math.min(0.7, 3 * flash)})`
  ctx.fill()
}
