/** The meadow, and what the wind does to it. */
import { type Ctx, disc, oval, painted, paste, polygon, upright } from '../../../kit/basics/draw'
import { TAU, wrap } from '../../../kit/basics/number'
import { hash } from '../../../kit/basics/random'
import { glow } from '../../../kit/paint/light'
import { stamp } from '../../../kit/paint/stamp'
import { BOW, GROUND } from '../rules'
import type { View } from './view'

const W = 800
const H = 600
const LEAVES = ['#e8a33d', '#d9623b', '#b9c94a']

const sky = painted(W, H, ctx => {
  const air = upright(ctx, 0, GROUND, '#4fa6e6', '#fdf0cf')
  air.addColorStop(0.6, '#a9dcf4')
  ctx.fillStyle = air
  ctx.fillRect(0, 0, W, H)
  glow(ctx, 560, 150, 130, '#fff1a8')
  disc(ctx, 560, 150, 30, '#fffbe0')
})

const land = painted(W, H, ctx => {
  const ridge = (base: number, height: (x: number) => number, from: string, to: string) => {
    ctx.fillStyle = upright(ctx, base - 110, GROUND, from, to)
    ctx.beginPath()
    ctx.moveTo(0, GROUND)
    for (let x = 0; x <= W; x += 4) ctx.lineTo(x, base - height(x))
    ctx.lineTo(W, GROUND)
    ctx.fill()
  }
  ridge(400, x => 46 * Math.sin(0.007 * x + 0.6) + 20 * Math.sin(0.019 * x), '#a3c8d8', '#cfe3d4')
  ridge(440, x => 34 * Math.sin(0.009 * x + 2.4) + 6 * Math.sin(0.04 * x), '#8fc07c', '#a9cf80')
  for (let i = 0; i < 46; i++) {
    const x = W * hash(i + 11)
    const tall = 18 + 22 * hash(i + 200)
    const foot = 478 + 14 * Math.sin(0.012 * x)
    polygon(ctx, i % 3 ? '#4f8f54' : '#62a05a', x - 0.34 * tall, foot, x, foot - tall, x + 0.34 * tall, foot)
  }
  ridge(482, x => 12 * Math.sin(0.012 * x + Math.PI), '#7dbb55', '#8cc95c')

  ctx.fillStyle = upright(ctx, GROUND, H, '#6cb944', '#3d8a34')
  ctx.fillRect(0, GROUND, W, H - GROUND)
  ctx.fillStyle = 'rgba(255,255,255,0.07)'
  for (let x = BOW.x - 200; x < W; x += 200) {
    polygon(ctx, x, GROUND, x + 100, GROUND, x + 70, H, x - 50, H)
  }
  ctx.strokeStyle = '#a5e070'
  ctx.lineWidth = 2
  ctx.beginPath()
  for (let i = 0; i < 150; i++) {
    const x = W * hash(i + 400)
    const y = GROUND + 4 + (i < 90 ? 0 : 70 * hash(i + 700))
    ctx.moveTo(x - 3, y)
    ctx.lineTo(x - 4, y - 6)
    ctx.moveTo(x, y)
    ctx.lineTo(x + 1, y - 9)
  }
  ctx.stroke()
  for (let i = 0; i < 26; i++) {
    disc(ctx, W * hash(i + 61), GROUND + 16 + 60 * hash(i + 99), 2.4, ['#fff', '#ffd84f', '#ff9ab8'][i % 3])
  }
  // Marks of distance from the bow.
  ctx.fillStyle = '#fff'
  for (let x = BOW.x; x < W; x += 100) ctx.fillRect(x - 1.5, GROUND - 1, 3, 12)
})

function paintCloud(ctx: Ctx) {
  for (const [color, down] of [
    ['#cfe2ee', 4],
    ['#ffffff', 0],
  ] as const) {
    ctx.fillStyle = color
    ctx.beginPath()
    for (const [x, y, r] of [
      [-40, 8, 15],
      [-17, -3, 22],
      [14, -8, 25],
      [40, 7, 17],
    ]) {
      ctx.moveTo(x + r, y + down)
      ctx.arc(x, y + down, r, 0, TAU)
    }
    ctx.fill()
  }
}

export function drawField(ctx: Ctx, { clouds, blown }: View) {
  paste(ctx, sky(), 0, 0)
  ctx.globalAlpha = 0.9
  for (const { x, y, s } of clouds) {
    ctx.save()
    ctx.translate(wrap(x + 0.08 * s * blown + 120, W + 240) - 120, y)
    ctx.scale(s, s)
    stamp(ctx, 'meadow cloud', 130, 80, paintCloud)
    ctx.restore()
  }
  ctx.globalAlpha = 1
  paste(ctx, land(), 0, 0)
}

/** Leaves in the air show the wind as well as the gauge does. */
export function drawLeaves(ctx: Ctx, { t, blown }: View) {
  for (let i = 0; i < 9; i++) {
    const speed = 0.7 + 0.7 * hash(i + 5)
    const x = wrap(W * hash(i) + speed * blown, W + 40) - 20
    const y = wrap(500 * hash(i + 30) + 14 * speed * t, GROUND - 100) + 100 + 9 * Math.sin(1.4 * t + i)
    oval(ctx, x, y, 6, 1 + 2 * Math.abs(Math.sin(2 * t + i)), LEAVES[i % 3], 0.9 * Math.sin(1.7 * t + 2 * i))
  }
}
