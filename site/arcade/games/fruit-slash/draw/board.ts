import { type Ctx, disc, line, oval, painted, paste, stops } from '../../../kit/basics/draw'
import { hash } from '../../../kit/basics/random'
import { stamp } from '../../../kit/paint/stamp'
import { SPLAT_LIFE, type Splat, W } from '../rules'

const H = 600
const PLANKS = 6

/** Six upright planks, worn by many blades. */
const board = painted(W, H, ctx => {
  const w = W / PLANKS
  for (let i = 0; i < PLANKS; i++) {
    const x = w * i
    const tone = 8 * hash(i + 5)
    ctx.fillStyle = stops(ctx.createLinearGradient(x, 0, x + w, 0), {
      0: `hsl(24 42% ${20 + tone}%)`,
      0.5: `hsl(26 44% ${26 + tone}%)`,
      1: `hsl(23 42% ${19 + tone}%)`,
    })
    ctx.fillRect(x, 0, w, H)
    ctx.save()
    ctx.beginPath()
    ctx.rect(x + 2, 0, w - 4, H)
    ctx.clip()
    paintGrain(ctx, x, w, i)
    ctx.restore()
    ctx.fillStyle = 'rgba(15,6,2,0.75)'
    ctx.fillRect(x - 1.5, 0, 3, H)
    ctx.fillStyle = 'rgba(255,215,160,0.12)'
    ctx.fillRect(x + 1.5, 0, 1.5, H)
  }
  ctx.lineCap = 'round'
  for (let i = 0; i < 16; i++) {
    const x = W * hash(i + 60)
    const y = H * hash(i + 90)
    const way = 60 + 120 * hash(i + 30)
    const angle = 2.6 * hash(i + 10) - 0.3
    for (const [off, color] of [
      [0, 'rgba(15,6,2,0.28)'],
      [1.5, 'rgba(255,215,160,0.1)'],
    ] as const) {
      line(ctx, color, 1.5, x, y + off, x + way * Math.cos(angle), y + way * Math.sin(angle) + off)
    }
  }
  ctx.fillStyle = stops(ctx.createRadialGradient(W / 2, 260, 160, W / 2, 300, 560), {
    0: 'rgba(255,200,130,0.12)',
    0.5: 'rgba(20,8,4,0)',
    1: 'rgba(20,8,4,0.6)',
  })
  ctx.fillRect(0, 0, W, H)
})

function paintGrain(ctx: Ctx, x: number, w: number, plank: number) {
  const knot = { x: x + w * (0.3 + 0.4 * hash(plank)), y: 80 + 440 * hash(plank + 21) }
  for (let i = 0; i < 15; i++) {
    const gx = x + (w * (i + hash(i + 40 * plank))) / 15
    ctx.strokeStyle = i % 3 ? 'rgba(25,10,4,0.2)' : 'rgba(255,205,150,0.09)'
    ctx.lineWidth = 1 + hash(i + plank)
    ctx.beginPath()
    for (let y = 0; y <= H; y += 12) {
      // The grain parts around the knot.
      const near = Math.exp(-(((y - knot.y) / 42) ** 2))
      const off = gx - knot.x
      const push = near * (off < 0 ? -1 : 1) * 16 * Math.exp(-Math.abs(off) / 24)
      ctx.lineTo(gx + push + 2.5 * Math.sin(y / 70 + plank + i / 5), y)
    }
    ctx.stroke()
  }
  for (const [r, color] of [
    [11, 'rgba(25,10,4,0.35)'],
    [7, 'rgba(25,10,4,0.4)'],
    [3, 'rgba(10,4,2,0.6)'],
  ] as const) {
    oval(ctx, knot.x, knot.y, 0.6 * r, 1.3 * r, color)
  }
}

export function drawBoard(ctx: Ctx) {
  paste(ctx, board(), 0, 0)
}

export function drawSplat(ctx: Ctx, { x, y, r, color, life, a }: Splat) {
  ctx.save()
  ctx.globalAlpha = (0.5 * life) / SPLAT_LIFE
  ctx.translate(x, y)
  ctx.rotate(a)
  ctx.scale(r / 40, r / 40)
  stamp(ctx, `splat ${color}`, 130, 130, own => paintSplat(own, color))
  ctx.restore()
}

/** A stain with ten points, and the drops that flew on along the cut. */
function paintSplat(ctx: Ctx, color: string) {
  ctx.fillStyle = ctx.strokeStyle = color
  ctx.lineWidth = 5
  ctx.beginPath()
  for (let i = 0; i < 10; i++) {
    const reach = i % 2 ? 24 : 40
    ctx.lineTo(reach * Math.cos((Math.PI * i) / 5), reach * Math.sin((Math.PI * i) / 5))
  }
  ctx.closePath()
  ctx.fill()
  ctx.stroke()
  for (let i = 0; i < 7; i++) {
    disc(ctx, (44 + 16 * hash(i)) * (i % 2 ? 1 : -1), 26 * hash(i + 9) - 13, 1.5 + 3 * hash(i + 4))
  }
}
