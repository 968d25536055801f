import { type Ctx, disc, stops, upright } from '../../../kit/basics/draw'
import type { Point } from '../../../kit/basics/geometry'
import { clamp, TAU } from '../../../kit/basics/number'

/** Size of every picture. */
export const PW = 480
export const PH = 360

/** A real number from a up to b: pictures are made of chance, and none comes twice. */
export type Rand = (a: number, b: number) => number

const STRIDE = 12

/** A skyline at most `amp` away from `base`. It turns back at the limit: cut off there, peaks would be flat. */
export function ridge(rand: Rand, base: number, amp: number, rough: number): Point[] {
  let y = base
  return Array.from({ length: PW / STRIDE + 1 }, (_, i) => {
    const next = y + rand(-rough, rough)
    y = 2 * clamp(next, base - amp, base + amp) - next
    return { x: STRIDE * i, y }
  })
}

/** Fills all that lies below a skyline. */
export function fillBelow(ctx: Ctx, line: readonly Point[], paint: string | CanvasGradient) {
  ctx.fillStyle = paint
  ctx.beginPath()
  ctx.moveTo(0, PH)
  for (const { x, y } of line) ctx.lineTo(x, y)
  ctx.lineTo(PW, PH)
  ctx.fill()
}

/** Lays light on the slopes that face the sun and shade on the others, fading out `depth` below the skyline. */
export function relief(ctx: Ctx, line: readonly Point[], sunX: number, depth: number, strength: number) {
  line.slice(1).forEach((to, i) => {
    const from = line[i]
    const slope = (to.y - from.y) / STRIDE
    const lit = slope * Math.sign(from.x - sunX) < 0
    const top = Math.min(from.y, to.y)
    const tone = lit ? '255,240,214' : '16,24,58'
    ctx.fillStyle = stops(ctx.createLinearGradient(0, top, 0, top + depth), {
      0: `rgba(${tone},${(strength * Math.min(1, 0.25 + Math.abs(slope))).toFixed(3)})`,
      1: `rgba(${tone},0)`,
    })
    // The folds of a mountain run down and outwards.
    const lean = Math.sign(slope) * depth * 0.35
    ctx.beginPath()
    ctx.moveTo(from.x, from.y)
    ctx.lineTo(to.x, to.y)
    ctx.lineTo(to.x + lean, top + depth)
    ctx.lineTo(from.x + lean, top + depth)
    ctx.fill()
  })
}

/** Fills a circle with a light that fades towards its rim. The colour has six hex digits. */
export function halo(ctx: Ctx, x: number, y: number, r: number, color: string, opacity: number) {
  const light = (share: number) => {
    const alpha = Math.round(255 * opacity * share)
    return color + alpha.toString(16).padStart(2, '0')
  }
  const fading = stops(ctx.createRadialGradient(x, y, 0, x, y, r), { 0: light(1), 0.35: light(0.45), 1: light(0) })
  disc(ctx, x, y, r, fading)
}

/** A cloud that reaches from (x, y) to the right. One path, so that its discs don't show through each other. */
export function cloud(ctx: Ctx, x: number, y: number, opacity: number) {
  ctx.fillStyle = upright(
    ctx,
    y - 14,
    y + 20,
    `rgba(255,255,255,${opacity + 0.1})`,
    `rgba(255,255,255,${0.6 * opacity})`,
  )
  ctx.beginPath()
  for (let j = 0; j < 4; j++) {
    ctx.moveTo(x + 16 * j, y)
    ctx.arc(x + 16 * j, y + 5 * Math.sin(j), 14, 0, TAU)
  }
  ctx.fill()
}
