import { type Ctx, disc, pastePart, polygon, upright } from '../../../kit/basics/draw'
import { cloud, fillBelow, halo, PH, PW, type Rand, relief, ridge } from './brush'

/** Where the land ends. */
const WATER = 235

export function paintLake(ctx: Ctx, rand: Rand) {
  ctx.fillStyle = upright(ctx, 0, 216, `hsl(${rand(190, 215)},70%,62%)`, '#ffe3c2')
  ctx.fillRect(0, 0, PW, PH)
  const sunX = rand(60, 420)
  const sunY = rand(50, 90)
  halo(ctx, sunX, sunY, 150, '#fff4b0', 0.75)
  disc(ctx, sunX, sunY, 30, '#fff4b0')
  for (let i = 0; i < 5; i++) cloud(ctx, rand(0, PW), rand(20, 110), 0.8)

  const far = ridge(rand, 150, 50, 22)
  fillBelow(ctx, far, upright(ctx, 100, 215, '#7d8fb3', '#aeb9cf'))
  relief(ctx, far, sunX, 70, 0.5)
  const near = ridge(rand, 185, 35, 16)
  fillBelow(ctx, near, upright(ctx, 150, 235, '#55688f', '#7288a4'))
  relief(ctx, near, sunX, 50, 0.4)
  const shore = ridge(rand, 205, 10, 6)
  fillBelow(ctx, shore, upright(ctx, 195, WATER, '#4c9460', '#2f6a45'))

  const pines = Array.from({ length: 14 }, () => ({ x: rand(0, PW), y: rand(200, 232), s: rand(14, 30) }))
  ctx.fillStyle = upright(ctx, WATER, PH, '#4aa3d8', '#1b5f8c')
  ctx.fillRect(0, WATER, PW, PH - WATER)
  for (const { x, y, s } of pines.sort((a, b) => a.y - b.y)) pine(ctx, x, y, s, rand)
  mirror(ctx)
  ctx.fillStyle = 'rgba(255,255,255,0.35)'
  for (let i = 0; i < 30; i++) ctx.fillRect(rand(0, PW), rand(240, PH), rand(10, 40), 2)
}

function pine(ctx: Ctx, x: number, y: number, s: number, rand: Rand) {
  const hue = rand(100, 150)
  const light = rand(20, 35)
  const half = s / 2.5
  ctx.fillStyle = '#5a3b1f'
  ctx.fillRect(x - 2, y, 4, 8)
  polygon(ctx, `hsl(${hue},50%,${light}%)`, x, y - s, x + half, y + 2, x - half, y + 2)
  // Three rows of branches, each in the shade of the one above.
  for (const k of [0.35, 0.65, 1]) {
    const low = y - s + k * (s + 2)
    polygon(ctx, `hsla(${hue},50%,${light + 14}%,0.55)`, x, low - 0.36 * s, x, low, x - k * half, low)
    polygon(ctx, `hsla(${hue},55%,${light - 12}%,0.5)`, x, low - 0.36 * s, x + k * half, low, x, low)
  }
}

/** The land in the water, fainter and more broken the nearer it comes. */
function mirror(ctx: Ctx) {
  const deep = PH - WATER
  for (let k = 0; k < deep; k++) {
    const near = k / deep
    ctx.globalAlpha = 0.5 - 0.3 * near
    const shift = (1 + 5 * near) * Math.sin(k / (1.5 + 4 * near))
    // Wider than the picture: the waves must not show its edge.
    pastePart(ctx, ctx, 0, WATER - 1 - 1.4 * k, PW, 1, shift - 8, WATER + k, PW + 16, 1)
  }
  ctx.globalAlpha = 1
}
