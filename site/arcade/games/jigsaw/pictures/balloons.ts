import { type Ctx, disc, oval, stops, upright } from '../../../kit/basics/draw'
import type { Point } from '../../../kit/basics/geometry'
import { cloud, fillBelow, halo, PH, PW, type Rand, ridge } from './brush'

export function paintBalloons(ctx: Ctx, rand: Rand) {
  ctx.fillStyle = upright(ctx, 0, PH, `hsl(${rand(200, 230)},70%,55%)`, '#ffd9a8')
  ctx.fillRect(0, 0, PW, PH)
  const sunX = rand(60, 420)
  halo(ctx, sunX, 270, 260, '#fff0c0', 0.8)
  for (let i = 0; i < 6; i++) cloud(ctx, rand(-20, PW), rand(30, 250), 0.35)
  const far = ridge(rand, 290, 25, 8)
  fillBelow(ctx, far, upright(ctx, 265, 340, '#7cc25c', '#5aa040'))
  trees(ctx, far, 3, '#3f7f35', rand)
  const near = ridge(rand, 320, 15, 6)
  fillBelow(ctx, near, upright(ctx, 305, PH, '#4f9438', '#2f6a24'))
  trees(ctx, near, 5, '#25561d', rand)
  const balloons = Array.from({ length: 6 }, () => ({ x: rand(40, 440), y: rand(50, 230), s: rand(22, 44) }))
  // The small ones are far away.
  for (const { x, y, s } of balloons.sort((a, b) => a.s - b.s)) balloon(ctx, x, y, s, rand)
}

/** Groves on the crest of a hill and meadows below it. */
function trees(ctx: Ctx, hill: readonly Point[], size: number, color: string, rand: Rand) {
  ctx.strokeStyle = 'rgba(255,255,190,0.16)'
  ctx.lineWidth = 2
  for (let dy = 10; dy < 60; dy += 11) {
    ctx.beginPath()
    for (const { x, y } of hill) ctx.lineTo(x, y + dy + 3 * Math.sin(x / 40 + dy))
    ctx.stroke()
  }
  for (const { x, y } of hill) {
    if (rand(0, 1) < 0.45) continue
    const r = size * rand(0.7, 1.3)
    disc(ctx, x, y - 0.4 * r, r, color)
    disc(ctx, x - 0.3 * r, y - 0.7 * r, 0.5 * r, 'rgba(255,255,170,0.25)')
  }
}

function balloon(ctx: Ctx, x: number, y: number, s: number, rand: Rand) {
  const colors = [0, 1].map(() => `hsl(${rand(0, 360)},85%,58%)`)
  const bottom = y + 1.1 * s
  for (let k = 0; k < 6; k++) {
    ctx.fillStyle = colors[k % 2]
    ctx.beginPath()
    ctx.moveTo(x, bottom)
    ctx.ellipse(x, y, s, 1.1 * s, 0, Math.PI * (0.5 + k / 3), Math.PI * (0.5 + (k + 1) / 3))
    ctx.fill()
  }
  ctx.fillStyle = stops(ctx.createRadialGradient(x - 0.35 * s, y - 0.45 * s, 0, x, y, 1.15 * s), {
    0: 'rgba(255,255,255,0.5)',
    0.45: 'rgba(255,255,255,0)',
    1: 'rgba(40,10,60,0.45)',
  })
  oval(ctx, x, y, s, 1.1 * s)

  ctx.strokeStyle = '#5a3b1f'
  ctx.lineWidth = 1
  ctx.beginPath()
  for (const side of [-1, 1]) {
    ctx.moveTo(x + 0.4 * s * side, y + s)
    ctx.lineTo(x + 0.25 * s * side, y + 1.5 * s)
  }
  ctx.stroke()
  ctx.fillStyle = upright(ctx, y + 1.5 * s, y + 1.85 * s, '#a56d3a', '#6f4520')
  ctx.fillRect(x - 0.25 * s, y + 1.5 * s, 0.5 * s, 0.35 * s)
  ctx.fillStyle = '#d9a066'
  ctx.fillRect(x - 0.29 * s, y + 1.47 * s, 0.58 * s, 0.08 * s)
}
