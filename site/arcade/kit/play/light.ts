/** What glows and what it leaves behind in the air. */
import { disc, makeCanvas } from '../basics/draw'
import type { Point } from '../basics/geometry'

const SPRITE = 64
const sprites = new Map<string, HTMLCanvasElement>()

/** A soft light around a point. Each colour, six hex digits, is painted once. */
export function glow(ctx: CanvasRenderingContext2D, x: number, y: number, r: number, color: string) {
  let sprite = sprites.get(color)
  if (!sprite) {
    sprite = makeCanvas(SPRITE, SPRITE)
    const c = sprite.getContext('2d')!
    const half = SPRITE / 2
    const light = c.createRadialGradient(half, half, 0, half, half, half)
    light.addColorStop(0, `${color}cc`)
    light.addColorStop(0.4, `${color}55`)
    light.addColorStop(1, `${color}00`)
    c.fillStyle = light
    disc(c, half, half, half)
    sprites.set(color, sprite)
  }
  ctx.drawImage(sprite, x - r, y - r, 2 * r, 2 * r)
}

/** Where something has been, oldest first, each place with its time in seconds. */
export type Trail = (Point & { t: number })[]

/** Adds a place and forgets those older than `seconds`: a trail is equally long at any frame rate. */
export function follow(trail: Trail, { x, y }: Point, t: number, seconds: number) {
  trail.push({ x, y, t })
  while (trail[0].t < t - seconds) trail.shift()
}

/** A ribbon that grows thin and faint towards its oldest end. */
export function drawTrail(ctx: CanvasRenderingContext2D, trail: Trail, width: number, color: string) {
  ctx.save()
  ctx.strokeStyle = color
  for (let i = 1; i < trail.length; i++) {
    const nearness = i / trail.length
    ctx.globalAlpha = 0.5 * nearness
    ctx.lineWidth = width * nearness
    ctx.beginPath()
    ctx.moveTo(trail[i - 1].x, trail[i - 1].y)
    ctx.lineTo(trail[i].x, trail[i].y)
    ctx.stroke()
  }
  ctx.restore()
}
