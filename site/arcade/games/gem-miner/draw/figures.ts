/** What moves or shines, around the origin: the caller has moved the surface. */
import { type Ctx, disc, fillBox, line, oval, polygon, stops, stroke, upright } from '../../../kit/basics/draw'
import { TAU } from '../../../kit/basics/number'
import { hash } from '../../../kit/basics/random'
import { glow } from '../../../kit/paint/light'
import { stamp } from '../../../kit/paint/stamp'

const INK = '#20141c'

/** Light, middle and dark of the three kinds of gem. */
const GEMS = [
  ['#e3fcff', '#45c4ff', '#1466c4'],
  ['#ffe4fb', '#ff6fc8', '#a61f86'],
  ['#f0ffdc', '#6fe08a', '#167a55'],
]

/** Its colour goes by the column, so that it keeps it as it falls. */
export function drawGem(ctx: Ctx, c: number, r: number, t: number) {
  const kind = c % GEMS.length
  stamp(ctx, `gem ${kind}`, 40, 40, own => paintGem(own, GEMS[kind]))
  // Every gem twinkles in its own time.
  const beat = (0.45 * t + hash(20 * r + c)) % 1
  if (beat > 0.16) return
  const size = 9 * Math.sin((Math.PI * beat) / 0.16)
  ctx.fillStyle = '#fff'
  ctx.beginPath()
  for (let i = 0; i < 8; i++) {
    const reach = i % 2 ? 0.2 * size : size
    ctx.lineTo(6 + reach * Math.cos((i * TAU) / 8), -7 + reach * Math.sin((i * TAU) / 8))
  }
  ctx.fill()
}

function paintGem(ctx: Ctx, [light, middle, dark]: string[]) {
  glow(ctx, 0, 0, 20, middle)
  polygon(ctx, middle, -9, -12, 9, -12, 15, -4, 0, 15, -15, -4)
  polygon(ctx, light, -9, -12, -5, -4, -15, -4)
  polygon(ctx, 'rgba(255,255,255,0.55)', -9, -12, 9, -12, 5, -4, -5, -4)
  polygon(ctx, dark, 5, -4, 15, -4, 0, 15)
  polygon(ctx, 'rgba(255,255,255,0.25)', -15, -4, -5, -4, 0, 15)
  ctx.strokeStyle = 'rgba(255,255,255,0.85)'
  ctx.lineWidth = 1
  ctx.beginPath()
  for (const [x, y] of [
    [-9, -12],
    [9, -12],
    [15, -4],
    [0, 15],
    [-15, -4],
  ])
    ctx.lineTo(x, y)
  ctx.closePath()
  ctx.stroke()
}

/** `x`: its column, also between two; it turns a quarter from one to the next. */
export function drawBoulder(ctx: Ctx, x: number) {
  ctx.save()
  ctx.rotate((x * Math.PI) / 2)
  stamp(ctx, 'rock', 40, 40, paintRock)
  ctx.restore()
  stamp(ctx, 'rock light', 40, 40, paintRockLight)
}

function paintRock(ctx: Ctx) {
  ctx.fillStyle = '#8d8a94'
  ctx.strokeStyle = '#2c2a33'
  ctx.lineWidth = 1.6
  ctx.beginPath()
  for (let i = 0; i < 11; i++) {
    const reach = 17.2 + 1.9 * hash(i + 3)
    ctx.lineTo(reach * Math.cos((i * TAU) / 11), reach * Math.sin((i * TAU) / 11))
  }
  ctx.closePath()
  ctx.fill()
  ctx.stroke()
  ctx.fillStyle = 'rgba(30,28,40,0.25)'
  for (const [x, y, r] of [
    [-7, 5, 4],
    [8, -6, 3],
    [5, 9, 2.4],
    [-4, -9, 2.2],
  ])
    disc(ctx, x, y, r)
  ctx.strokeStyle = 'rgba(30,28,40,0.55)'
  ctx.lineWidth = 1.3
  ctx.beginPath()
  ctx.moveTo(-15, -4)
  ctx.lineTo(-8, -3)
  ctx.lineTo(-5, 1)
  ctx.moveTo(14, 6)
  ctx.lineTo(9, 3)
  ctx.lineTo(8, -1)
  ctx.stroke()
}

/** Stays above while the rock turns. */
function paintRockLight(ctx: Ctx) {
  ctx.fillStyle = stops(ctx.createRadialGradient(-6, -8, 1, 0, 0, 19), {
    0: 'rgba(255,255,255,0.55)',
    0.5: 'rgba(255,255,255,0.04)',
    1: 'rgba(10,8,25,0.5)',
  })
  disc(ctx, 0, 0, 18)
}

/** A yellow wheel of claws around one eye. */
export function drawCrawler(ctx: Ctx, x: number, y: number, t: number) {
  glow(ctx, 0, 0, 26 + 2 * Math.sin(6 * t), '#ffc62e')
  ctx.save()
  ctx.rotate(4.5 * t)
  stamp(ctx, 'claws', 40, 40, own => {
    own.fillStyle = '#ffd21f'
    own.strokeStyle = '#7a4a00'
    own.lineWidth = 1.4
    own.beginPath()
    for (let i = 0; i < 7; i++) {
      const a = (i * TAU) / 7
      own.lineTo(10 * Math.cos(a), 10 * Math.sin(a))
      own.quadraticCurveTo(
        17 * Math.cos(a + 0.2),
        17 * Math.sin(a + 0.2),
        18 * Math.cos(a + 0.75),
        18 * Math.sin(a + 0.75),
      )
    }
    own.closePath()
    own.fill()
    own.stroke()
  })
  ctx.restore()
  stamp(ctx, 'crawler', 40, 40, own => {
    disc(own, 0, 0, 10, upright(own, -10, 10, '#fff09a', '#f0a80c'))
    stroke(own, '#7a4a00', 1.2)
    disc(own, 0, 0, 6, '#fff')
  })
  disc(ctx, 2.4 * x, 2.4 * y, 3, '#8a1420')
  disc(ctx, 2.8 * x, 2.8 * y, 1.5, INK)
}

/** `step`: from 1 to 0 while he takes a step, 0 when he stands. */
export function drawMiner(ctx: Ctx, facing: number, step: number, t: number) {
  const stride = Math.sin(TAU * step)
  ctx.save()
  ctx.scale(facing, 1)
  oval(ctx, 0, 18, 11, 3, 'rgba(0,0,0,0.4)')
  ctx.fillStyle = '#5b3a22'
  for (const foot of [-1, 1]) {
    fillBox(ctx, 4.5 * foot - 4 + 4 * foot * stride, 13 - 2 * Math.max(0, foot * stride), 9, 5.5, 2.5)
  }
  ctx.translate(0, step ? -2.5 * Math.abs(stride) : 0.5 * Math.sin(3 * t))
  ctx.save()
  ctx.translate(7, 6)
  ctx.rotate(step ? 0.9 * stride : -0.15)
  stamp(ctx, 'pick', 40, 40, paintPick)
  ctx.restore()
  stamp(ctx, 'miner', 44, 44, paintMiner)
  glow(ctx, 10, -13, 9, '#fff2b0')
  ctx.restore()
}

function paintPick(ctx: Ctx) {
  line(ctx, '#a8703c', 3, 0, 4, 6, -11)
  ctx.strokeStyle = '#dfe6ee'
  ctx.lineWidth = 3.4
  ctx.beginPath()
  ctx.moveTo(-2.5, -14)
  ctx.quadraticCurveTo(8, -15.5, 13, -5)
  ctx.stroke()
}

function paintMiner(ctx: Ctx) {
  ctx.strokeStyle = INK
  ctx.lineWidth = 1.2
  fillBox(ctx, -9, -1, 18, 12, 5, '#e8553a')
  ctx.stroke()
  fillBox(ctx, -8.5, 4, 17, 11, 4, upright(ctx, 3, 15, '#3f78d8', '#2450a0'))
  ctx.stroke()
  ctx.fillRect(-5.5, 0, 3, 6)
  ctx.fillRect(2.5, 0, 3, 6)
  disc(ctx, 1, -5, 9.4, upright(ctx, -14, 4, '#ffdcb8', '#eeb384'))
  ctx.stroke()
  // A beard around the chin, and a nose that shows which way he looks.
  ctx.fillStyle = '#a4582c'
  ctx.beginPath()
  ctx.arc(1, -5, 9.4, 0.15, Math.PI - 0.3)
  ctx.quadraticCurveTo(-2, -1.5, 3, -1.8)
  ctx.closePath()
  ctx.fill()
  disc(ctx, 8.6, -4.4, 2.7, '#f3a77d')
  disc(ctx, 4.6, -6.6, 1.6, INK)
  ctx.fillStyle = upright(ctx, -17, -8, '#ffe25e', '#f0a31a')
  ctx.beginPath()
  ctx.arc(0.5, -9, 9.8, Math.PI, 0)
  ctx.lineTo(13.5, -8)
  ctx.lineTo(-9.5, -8)
  ctx.closePath()
  ctx.fill()
  ctx.stroke()
  disc(ctx, 9, -13, 2.9, '#fffbe0')
  ctx.stroke()
}

/** A door in the rock: shut, or green and pulsing. */
export function drawExit(ctx: Ctx, open: boolean, t: number) {
  if (open) glow(ctx, 0, 0, 40 + 7 * Math.sin(5 * t), '#5dff8a')
  stamp(ctx, open ? 'way out' : 'door', 40, 40, own => {
    fillBox(own, -19, -19, 38, 39, 9, open ? '#d9ffd9' : '#8f7a5c')
    own.fillStyle = open ? upright(own, -16, 18, '#1fae58', '#0b5a32') : upright(own, -16, 18, '#57483a', '#33291f')
    fillBox(own, -15, -15, 30, 35, 6)
    own.fillStyle = 'rgba(0,0,0,0.3)'
    if (!open) for (const x of [-5.5, 4.5]) own.fillRect(x, -15, 1.6, 35)
  })
}
