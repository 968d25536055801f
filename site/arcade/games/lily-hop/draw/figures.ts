/** Pads and banks, painted once. */
import { type Ctx, disc, oval, painted, stops, stroke, upright } from '../../../kit/basics/draw'
import { TAU } from '../../../kit/basics/number'
import { hash } from '../../../kit/basics/random'
import { stamp } from '../../../kit/paint/stamp'
import { BANK_B, BANK_T, LANES, LH, W } from '../river'

const H = 600

/** The middle and the rim of a leaf. */
const LEAVES = {
  steady: ['#6fd36a', '#2f8f3a'],
  sinking: ['#a8d86a', '#5f8f2c'],
  bright: ['#b4ff9c', '#3fb34c'],
  locked: ['#7d8a88', '#47524f'],
} as const
export type Leaf = keyof typeof LEAVES

/** The leaf's own size; it is shown larger or smaller. */
const R = 30

/** A leaf around (0, 0). */
export function drawLeaf(ctx: Ctx, leaf: Leaf, r: number) {
  ctx.save()
  ctx.scale(r / R, r / R)
  stamp(ctx, `leaf ${leaf}`, 74, 74, c => paintLeaf(c, LEAVES[leaf]))
  ctx.restore()
}

/** A disc with a notch to the right. */
function leafPath(ctx: Ctx, r: number) {
  ctx.beginPath()
  ctx.moveTo(0.12 * r, 0)
  ctx.arc(0, 0, r, 0.2, TAU - 0.2)
  ctx.closePath()
}

function paintLeaf(ctx: Ctx, [middle, rim]: readonly [string, string]) {
  ctx.fillStyle = stops(ctx.createRadialGradient(0, 0, 0.8 * R, 0, 0, 1.2 * R), {
    0: 'rgba(4,34,52,0.5)',
    1: 'rgba(4,34,52,0)',
  })
  disc(ctx, 0, 0, 1.2 * R)
  const skin = stops(ctx.createRadialGradient(-5, -6, 2, 0, 0, R), { 0: middle, 1: rim })
  leafPath(ctx, R)
  ctx.fillStyle = skin
  ctx.fill()
  stroke(ctx, 'rgba(10,50,20,0.35)', 1.5)
  leafPath(ctx, R - 3)
  ctx.strokeStyle = 'rgba(235,255,200,0.4)'
  ctx.stroke()
  ctx.strokeStyle = 'rgba(225,255,190,0.42)'
  ctx.lineWidth = 1.3
  ctx.beginPath()
  for (let i = 1; i < 9; i++) {
    const angle = (i * TAU) / 9
    const [x, y] = [Math.cos(angle), Math.sin(angle)]
    ctx.moveTo(3 * x, 3 * y)
    ctx.lineTo(0.62 * R * x, 0.62 * R * y)
    for (const side of [-0.16, 0.16]) {
      ctx.moveTo(0.62 * R * x, 0.62 * R * y)
      ctx.lineTo(0.86 * R * Math.cos(angle + side), 0.86 * R * Math.sin(angle + side))
    }
  }
  ctx.stroke()
}

/** The pink flower of a pad that will sink. */
export function drawFlower(ctx: Ctx, x: number, y: number) {
  const paint = (ctx: Ctx) => {
    for (const [count, reach, size, color] of [
      [8, 6, 5.2, '#f06aa8'],
      [6, 3.4, 4.2, '#ffb3d6'],
    ] as const) {
      ctx.fillStyle = color
      for (let i = 0; i < count; i++) {
        const angle = (i * TAU) / count + size
        oval(ctx, reach * Math.cos(angle), reach * Math.sin(angle), size, 0.5 * size, ctx.fillStyle, angle)
      }
    }
    disc(ctx, 0, 0, 2.6, '#ffe27a')
  }
  stamp(ctx, 'flower', 28, 28, paint, x, y)
}

/** River bed and banks. */
export const field = painted(W, H, c => {
  c.fillStyle = upright(c, BANK_T, BANK_B, '#1c86b8', '#0f5c93')
  c.fillRect(0, BANK_T, W, BANK_B - BANK_T)
  for (let lane = 0; lane < LANES; lane += 2) {
    c.fillStyle = 'rgba(140,225,255,0.06)'
    c.fillRect(0, BANK_B - (lane + 1) * LH, W, LH)
  }
  // Stones on the ground of the river.
  for (let i = 0; i < 90; i++) {
    c.fillStyle = i % 3 ? 'rgba(3,40,70,0.13)' : 'rgba(170,235,255,0.06)'
    const size = 5 + 16 * hash(i + 50)
    oval(c, W * hash(i), BANK_T + 20 + (BANK_B - BANK_T - 40) * hash(i + 300), size, 0.6 * size)
  }
  drawBank(c, 0, BANK_T, true)
  drawBank(c, BANK_B, H, false)
})

/** `top` tells on which side the water lies: below the far bank, above the near one. */
function drawBank(ctx: Ctx, y0: number, y1: number, top: boolean) {
  const shore = top ? y1 : y0
  const land = top ? -1 : 1
  /** From the edge of the water, `from` to `to` pixels inland. */
  const strip = (from: number, to: number, color: string | CanvasGradient) => {
    ctx.fillStyle = color
    ctx.beginPath()
    for (let x = 0; x <= W; x += 20) ctx.lineTo(x, shore + land * (from + 2 * Math.sin(0.11 * x + from)))
    ctx.lineTo(W, shore + land * to)
    ctx.lineTo(0, shore + land * to)
    ctx.fill()
  }
  strip(-7, 10, 'rgba(210,245,255,0.28)')
  strip(-3, 20, '#cfae6c')
  strip(1, 20, '#ecd59a')
  strip(11, 80, upright(ctx, y0, y1, top ? '#2f8f3f' : '#64c25a', top ? '#5dbb55' : '#2f8a3d'))
  for (let i = 0; i < 70; i++) {
    ctx.fillStyle = i % 2 ? 'rgba(20,90,40,0.22)' : 'rgba(210,255,150,0.16)'
    oval(ctx, W * hash(i + 900), shore + land * (22 + 46 * hash(i + 970)), 12, 4)
  }
  for (let i = 0; i < 26; i++) {
    const x = (i + 0.2 + 0.6 * hash(i + (top ? 0 : 40))) * (W / 26)
    const y = shore + land * (26 + 34 * hash(i + (top ? 80 : 120)))
    ctx.lineWidth = 2
    ctx.lineCap = 'round'
    for (const [lean, tall, color] of [
      [-5, 9, '#1f7434'],
      [0, 13, '#9be06f'],
      [5, 9, '#2c8b40'],
    ] as const) {
      ctx.strokeStyle = color
      ctx.beginPath()
      ctx.moveTo(x + 0.3 * lean, y)
      ctx.quadraticCurveTo(x + 0.4 * lean, y - 0.6 * tall, x + lean, y - tall)
      ctx.stroke()
    }
    if (i % 4) continue
    ctx.fillStyle = i % 8 ? '#fff' : '#ffd1ea'
    for (let k = 0; k < 5; k++) disc(ctx, x + 9 + 3 * Math.cos((k * TAU) / 5), y - 4 + 3 * Math.sin((k * TAU) / 5), 2.1)
    disc(ctx, x + 9, y - 4, 1.8, '#ffc933')
  }
}
