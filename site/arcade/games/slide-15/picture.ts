import { type Ctx, disc, polygon, stops } from '../../kit/basics/draw'

const RIDGES = [
  { color: '#5b2a5e', base: 0.55, height: 0.18 },
  { color: '#3a1d48', base: 0.66, height: 0.2 },
  { color: '#24122f', base: 0.78, height: 0.14 },
]

/** Dusk over the hills, on a square of side `sz`. The seed, 0 to 1000, moves the sun, the stars and the ridges. */
export function drawPicture(ctx: Ctx, sz: number, seed: number) {
  ctx.fillStyle = stops(ctx.createLinearGradient(0, 0, 0, sz), {
    0: '#1b1446',
    0.45: '#e2577a',
    0.62: '#ffc66b',
    1: '#2a1a3a',
  })
  ctx.fillRect(0, 0, sz, sz)

  disc(ctx, sz * (0.3 + (seed % 0.4)), 0.5 * sz, 0.13 * sz, '#ffe9a8')
  ctx.fillStyle = 'rgba(255,255,255,0.8)'
  for (let i = 0; i < 25; i++) ctx.fillRect((137 * i + 7 * seed) % sz, (71 * i) % (0.35 * sz), 2, 2)

  RIDGES.forEach(({ color, base, height }, k) => {
    ctx.fillStyle = color
    ctx.beginPath()
    ctx.moveTo(0, sz)
    for (let i = 0; i <= 20; i++) {
      ctx.lineTo((sz * i) / 20, sz * (base - height * Math.abs(Math.sin(i * (0.7 + 0.3 * k) + seed + k))))
    }
    ctx.lineTo(sz, sz)
    ctx.fill()
  })

  ctx.fillStyle = stops(ctx.createLinearGradient(0, 0, sz, 0), {
    0: 'rgba(26,188,156,0.28)',
    0.5: 'rgba(128,128,128,0)',
    1: 'rgba(255,140,60,0.3)',
  })
  ctx.fillRect(0, 0, sz, sz)

  drawTree(ctx, 0.78 * sz, 0.92 * sz, sz)
  ctx.strokeStyle = 'rgba(255,198,107,0.35)'
  ctx.lineWidth = 3
  ctx.beginPath()
  for (let i = 0; i < 6; i++) {
    const y = sz * (0.86 + 0.02 * i)
    ctx.moveTo(0.1 * sz + 20 * i, y)
    ctx.lineTo(0.9 * sz - 20 * i, y)
  }
  ctx.stroke()
}

/** A fir that stands on the point. */
function drawTree(ctx: Ctx, x: number, y: number, sz: number) {
  ctx.fillStyle = '#120a1a'
  ctx.fillRect(x - 0.012 * sz, y - 0.28 * sz, 0.024 * sz, 0.28 * sz)
  for (let k = 0; k < 4; k++) {
    const half = (0.06 + 0.025 * k) * sz
    const foot = y - (0.25 - 0.07 * k) * sz
    polygon(ctx, x, y - (0.5 - 0.07 * k) * sz, x + half, foot, x - half, foot)
  }
}
