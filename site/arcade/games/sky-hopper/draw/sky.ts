import { type Ctx, disc, wash } from '../../../kit/basics/draw'
import { clamp, TAU, wrap } from '../../../kit/basics/number'
import { H, W } from '../world'
import type { View } from './view'

/** From a summer's day to the edge of space, which the view reaches 3000 metres up. */
export function drawSky(ctx: Ctx, { stars, clouds, t }: View, camY: number) {
  const k = clamp(-camY / 30000, 0, 1)
  const top = `hsl(${215 + 35 * k} ${60 - 10 * k}% ${45 - 38 * k}%)`
  wash(ctx, top, `hsl(${195 + 25 * k} 65% ${70 - 50 * k}%)`)
  if (k > 0) {
    ctx.fillStyle = '#fff'
    stars.forEach(({ x, y, depth }, i) => {
      ctx.globalAlpha = Math.min(1, 2 * k) * (0.3 + 2 * depth) * (0.85 + 0.15 * Math.sin(3 * t + i))
      ctx.fillRect(x, wrap(y - camY * depth, H), 2, 2)
    })
  }
  ctx.globalAlpha = Math.max(0.1, 0.8 - k)
  for (const { x, y, depth, size } of clouds) {
    drawCloud(ctx, x, wrap(y - camY * depth + 50, H + 100) - 50, size)
  }
  ctx.globalAlpha = 1
}

/** One path, so that the circles don't show through each other. */
function drawCloud(ctx: Ctx, x: number, y: number, size: number) {
  ctx.fillStyle = '#fff'
  ctx.beginPath()
  for (const [dx, dy, r] of [
    [-24, 4, 20],
    [0, -4, 24],
    [25, 5, 18],
  ]) {
    ctx.moveTo(x + (dx + r) * size, y + dy * size)
    ctx.arc(x + dx * size, y + dy * size, r * size, 0, TAU)
  }
  ctx.fill()
}

/** The meadow on which the climb begins. */
export function drawGround(ctx: Ctx) {
  ctx.fillStyle = '#2f9e44'
  ctx.fillRect(0, 586, W, 60)
  ctx.fillStyle = '#7dff8a'
  ctx.fillRect(0, 586, W, 3)
  ctx.fillStyle = '#2f9e44'
  ctx.beginPath()
  for (let x = 5; x < W; x += 13) {
    const height = 5 + ((x * 7) % 6)
    ctx.moveTo(x - 3, 588)
    ctx.lineTo(x + ((x * 3) % 5) - 2, 586 - height)
    ctx.lineTo(x + 3, 588)
  }
  ctx.fill()
  for (let x = 40; x < W; x += 97) {
    disc(ctx, x, 592, 2.6, '#fff')
    disc(ctx, x, 592, 1.2, '#ffd36b')
  }
}
