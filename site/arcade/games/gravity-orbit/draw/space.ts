/** The sky behind everything: it moves less than the camera, the farther the less. */
import type { Env } from '../../../contract'
import { upright } from '../../../kit/basics/draw'
import { wrap } from '../../../kit/basics/number'
import { glow } from '../../../kit/paint/light'

/**
 * The share of the camera's movement that a star follows.
 */
const DEPTHS = [0.1, 0.25, 0.5]
const CLOUDS = [
  { x: 150, y: 160, r: 330, color: '#5a2a9c' },
  { x: 680, y: 480, r: 360, color: '#1f4aa0' },
  { x: 380, y: 860, r: 300, color: '#8a2a6e' },
]
const TINTS = ['#ffffff', '#cfd8ff', '#ffe9d0', '#ffffff']

/**
 * Gradient and stars are made once; the returned painter only reads them, so the stars keep their
 * places from frame to frame.
 */
export function makeSpace({ ctx, W, H, rand }: Env) {
  const night = upright(ctx, 0, H, '#05030f', '#120a2a')
  const stars = Array.from({ length: 140 }, (_, i) => ({ x: rand(0, W), y: rand(0, H), depth: DEPTHS[i % 3] }))

  return (camY: number, t: number) => {
    ctx.fillStyle = night
    ctx.fillRect(0, 0, W, H)
    ctx.globalAlpha = 0.42
    // The middle travels from −r to H + r before it starts over, so a cloud jumps only while it is
    // out of sight.
    for (const { x, y, r, color } of CLOUDS) glow(ctx, x, wrap(y - 0.05 * camY + r, H + 2 * r) - r, r, color)
    stars.forEach(({ x, y, depth }, i) => {
      // Nearer stars are bigger: 1.3 pixels at depth 0.1, 2.5 at 0.5.
      const size = 1 + 3 * depth
      ctx.globalAlpha = 0.35 + depth + 0.25 * Math.sin(2.5 * t + 5 * i)
      ctx.fillStyle = TINTS[i % TINTS.length]
      ctx.fillRect(x, wrap(y - depth * camY, H), size, size)
    })
    ctx.globalAlpha = 1
  }
}
