/** Snowflakes over the whole canvas. Each game lets them fall in its own wind. */
import type { Env } from '../../contract'
import type { Ctx } from '../basics/draw'
import type { Point } from '../basics/geometry'

export type Flake = Point & { size: number; speed: number }

export const makeSnow = ({ W, H, rand }: Env, count: number, biggest: number): Flake[] =>
  Array.from({ length: count }, () => ({ x: rand(0, W), y: rand(0, H), size: rand(1, biggest), speed: rand(20, 60) }))

export function drawSnow(ctx: Ctx, snow: Flake[]) {
  ctx.fillStyle = 'rgba(255,255,255,0.85)'
  ctx.beginPath()
  for (const { x, y, size } of snow) {
    ctx.moveTo(x + size, y)
    ctx.arc(x, y, size, 0, 7)
  }
  ctx.fill()
}
