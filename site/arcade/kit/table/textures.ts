/**
 * Wood and felt. Both are slow: paint them inside `ui.blit`, never straight into a frame. The seed is the picture: the
 * number and order of the random draws must not change.
 */
import { boxPath, type Ctx, fillBox, shade, shadowed, stops, stroke } from '../basics/draw'
import type { Rect } from '../basics/geometry'
import { TAU } from '../basics/number'
import { seeded } from '../basics/random'

/** Only large areas have knots: a single board square has grain alone. */
export function woodGrain(ctx: Ctx, x: number, y: number, w: number, h: number, base: string, seed: number) {
  const rnd = seeded(seed)
  const knots = w * h > 20_000 ? 2 : 0
  ctx.fillStyle = stops(ctx.createLinearGradient(x, y, x + 0.35 * w, y + h), {
    0: shade(base, 20),
    0.5: base,
    1: shade(base, -24),
  })
  ctx.fillRect(x, y, w, h)

  ctx.save()
  ctx.beginPath()
  ctx.rect(x, y, w, h)
  ctx.clip()
  for (let k = -4; k < h + 4; k += 2.5 + 5 * rnd()) {
    ctx.strokeStyle =
      rnd() < 0.6
        ? `rgba(40,20,0,${(0.05 + 0.1 * rnd()).toFixed(3)})`
        : `rgba(255,235,200,${(0.03 + 0.06 * rnd()).toFixed(3)})`
    ctx.lineWidth = 0.6 + 1.8 * rnd()
    const amplitude = 1 + 4 * rnd()
    const frequency = 0.003 + 0.012 * rnd()
    const phase = 6 * rnd()
    ctx.beginPath()
    for (let u = 0; u <= w + 16; u += 16) {
      ctx.lineTo(x + u, y + k + amplitude * Math.sin(u * frequency + phase) + 0.7 * Math.sin(0.03 * u + k))
    }
    ctx.stroke()
  }
  ctx.strokeStyle = 'rgba(40,20,0,0.1)'
  ctx.lineWidth = 1
  for (let knot = 0; knot < knots; knot++) {
    const kx = x + w * rnd()
    const ky = y + h * rnd()
    for (let r = 3; r <= 15; r += 3) {
      ctx.beginPath()
      ctx.ellipse(kx, ky, 2.4 * r, 0.8 * r, 0, 0, TAU)
      ctx.stroke()
    }
  }
  ctx.restore()
}

export type Slab = {
  wood: string
  seed: number
  /** Corner radius. */
  r: number
  /** How far the shadow spreads, how far it falls, and how dark it is. */
  shadow: readonly [blur: number, drop: number, alpha: number]
  /** Light on the rim: colour and width. */
  rim?: readonly [color: string, width: number]
}

/** A piece of wood with its shadow: the frame of a board, or all of it. Leave room for the shadow around it. */
export function paintSlab(ctx: Ctx, { x, y, w, h }: Rect, { wood, seed, r, shadow, rim }: Slab) {
  const [blur, drop, alpha] = shadow
  shadowed(ctx, blur, drop, alpha, () => fillBox(ctx, x, y, w, h, r, shade(wood, -24)))
  ctx.save()
  boxPath(ctx, x, y, w, h, r)
  ctx.clip()
  woodGrain(ctx, x, y, w, h, wood, seed)
  ctx.restore()
  if (!rim) return
  const [color, width] = rim
  boxPath(ctx, x + width / 2, y + width / 2, w - width, h - width, r - width / 2)
  stroke(ctx, color, width)
}

/** The speckles may reach 1.5 pixels over the right and lower edges: clip first where that shows. */
export function feltTexture(ctx: Ctx, x: number, y: number, w: number, h: number, base: string, seed = 5) {
  const rnd = seeded(seed)
  const cx = x + w / 2
  ctx.fillStyle = stops(ctx.createRadialGradient(cx, y + 0.42 * h, 30, cx, y + h / 2, 0.75 * Math.max(w, h)), {
    0: shade(base, 28),
    1: shade(base, -38),
  })
  ctx.fillRect(x, y, w, h)
  for (let i = 0; i < (w * h) / 90; i++) {
    ctx.fillStyle = rnd() < 0.5 ? 'rgba(0,0,0,0.07)' : 'rgba(255,255,255,0.04)'
    ctx.fillRect(x + w * rnd(), y + h * rnd(), 1.5, 1.5)
  }
}
