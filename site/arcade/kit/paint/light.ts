/** What glows, what it leaves behind in the air, and soft shadows. */
import { type Ctx, disc, kept, makeCanvas, paste, stops } from '../basics/draw'
import { apart, type Point } from '../basics/geometry'

const SPRITE = 64

/** A soft light around a point. Each colour, six hex digits, is painted once. */
export function glow(ctx: Ctx, x: number, y: number, r: number, color: string) {
  const paint = (c: Ctx) => {
    const half = SPRITE / 2
    c.fillStyle = stops(c.createRadialGradient(half, half, 0, half, half, half), {
      0: `${color}cc`,
      0.4: `${color}55`,
      1: `${color}00`,
    })
    disc(c, half, half, half)
  }
  const sprite = kept(`glow ${color}`, () => makeCanvas(SPRITE, SPRITE, paint))
  paste(ctx, sprite, x - r, y - r, 2 * r, 2 * r)
}

/**
 * The flame of an engine, with a bright core: where the nozzle is, which way it blows (a step of length 1), and how long
 * it is.
 */
export function drawFlame(ctx: Ctx, nozzle: Point, way: Point, length: number, color = '#ff9f43') {
  for (const [half, reach, tint] of [
    [5, length, color],
    [2.5, 0.6 * length, '#fff3b0'],
  ] as const) {
    const aside = { x: half * way.y, y: -half * way.x }
    ctx.fillStyle = tint
    ctx.beginPath()
    ctx.moveTo(nozzle.x - aside.x, nozzle.y - aside.y)
    // A curve comes half as far as the point that bends it.
    ctx.quadraticCurveTo(
      nozzle.x + 2 * reach * way.x,
      nozzle.y + 2 * reach * way.y,
      nozzle.x + aside.x,
      nozzle.y + aside.y,
    )
    ctx.fill()
  }
}

/** The shadow of something round at (0, 0), fading from `core` out to `r`. Both colours are one, the second without strength. */
export function softShadow(ctx: Ctx, core: number, r: number, dark: string, clear: string) {
  disc(ctx, 0, 0, r, stops(ctx.createRadialGradient(0, 0, core, 0, 0, r), { 0: dark, 1: clear }))
}

/** Where something has been, oldest first, each place with its time in seconds. */
export type Trail = (Point & { t: number })[]

/** Adds a place and forgets those older than `seconds`: a trail is equally long at any frame rate. */
export function follow(trail: Trail, { x, y }: Point, t: number, seconds: number) {
  trail.push({ x, y, t })
  while (trail[0].t < t - seconds) trail.shift()
}

/** A ribbon that grows thin and faint towards its oldest end. The colour has six hex digits. */
export function drawTrail(ctx: Ctx, trail: Trail, width: number, color: string) {
  if (trail.length < 2) return
  const { x, y } = trail[trail.length - 1]
  const length = Math.max(1, ...trail.map(place => Math.hypot(place.x - x, place.y - y)))
  ctx.fillStyle = stops(ctx.createRadialGradient(x, y, 0, x, y, length), { 0: `${color}90`, 1: `${color}00` })
  ctx.beginPath()
  // Along one edge to the newest place, back along the other.
  for (const side of [1, -1]) {
    for (let n = 0; n < trail.length; n++) {
      const i = side > 0 ? n : trail.length - 1 - n
      const from = trail[Math.max(0, i - 1)]
      const to = trail[Math.min(trail.length - 1, i + 1)]
      const way = apart(to, from) || 1
      const reach = (side * width * i) / (2 * (trail.length - 1) * way)
      ctx.lineTo(trail[i].x - reach * (to.y - from.y), trail[i].y + reach * (to.x - from.x))
    }
  }
  ctx.fill()
}

/** Fading dots behind a ball of that radius: for flights with sharp turns. */
export function drawDots(ctx: Ctx, trail: Trail, r: number, color: string) {
  const { globalAlpha } = ctx
  ctx.fillStyle = color
  trail.forEach(({ x, y }, i) => {
    const share = i / trail.length
    ctx.globalAlpha = 0.35 * share * globalAlpha
    disc(ctx, x, y, r * (0.4 + 0.5 * share))
  })
  ctx.globalAlpha = globalAlpha
}
