/** What the ball meets, and the ball. */
import { type Ctx, disc, fillBox, line, oval, ring, stops } from '../../../kit/basics/draw'
import { lerp } from '../../../kit/basics/ease'
import type { Point } from '../../../kit/basics/geometry'
import { TAU } from '../../../kit/basics/number'
import { glow } from '../../../kit/paint/light'
import { stamp } from '../../../kit/paint/stamp'
import { FLOOR, R, RIM, RIM_R } from '../rules'

const STRINGS = 7
const NET = 46

export function drawStand(ctx: Ctx, { x, y }: Point, rattle: number) {
  const pole = x + 92
  const face = x + 48
  oval(ctx, pole, FLOOR + 10, 62, 7, 'rgba(40,16,4,0.3)')
  // The stand has wheels: in later rounds the hoop moves.
  fillBox(ctx, pole - 44, FLOOR - 26, 96, 26, 7, '#232a4d')
  ctx.fillStyle = '#ff8c1a'
  ctx.fillRect(pole - 44, FLOOR - 18, 96, 5)
  for (const wheel of [pole - 28, pole + 36]) {
    disc(ctx, wheel, FLOOR + 1, 9, '#10142b')
    disc(ctx, wheel, FLOOR + 1, 3.5, '#8f9bc9')
  }
  ctx.fillStyle = '#39436f'
  ctx.fillRect(pole - 8, y - 60, 16, FLOOR - 26 - y + 60)
  ctx.fillStyle = '#6f7db3'
  ctx.fillRect(pole - 8, y - 60, 5, FLOOR - 26 - y + 60)

  ctx.lineCap = 'round'
  line(ctx, '#4b568a', 9, pole, y - 52, face + 8, y - 74)
  line(ctx, '#4b568a', 9, pole, y + 22, face + 8, y - 14)

  const shake = 2.5 * rattle * Math.sin(70 * rattle)
  fillBox(ctx, face + shake, y - 110, 11, 130, 3, '#aebbe6')
  fillBox(ctx, face + shake, y - 110, 5, 130, 2, '#fff')
  ctx.strokeStyle = '#e8352b'
  ctx.lineWidth = 2.5
  ctx.strokeRect(face + shake, y - 50, 6, 44)
  ctx.fillStyle = '#c8431c'
  ctx.fillRect(x + RIM, y - 3, 48 - RIM + shake, 7)
}

/** `stir` falls from 1 to 0 after a ball has gone through: the net swells and whips up again. */
export function drawNet(ctx: Ctx, { x, y }: Point, t: number, stir: number) {
  const swell = 9 * stir
  const whip = 16 * stir * Math.sin(11 * (1 - stir))
  /** A string's place across the net, from -1 to 1, at `k` of the way down. */
  const at = (side: number, k: number) => {
    const half = lerp(RIM - 1, 20, k) + swell * Math.sin(Math.PI * k)
    return x + side * half + 1.5 * k * Math.sin(2.2 * t + 2 * side) + 0.4 * whip * k * k
  }
  const deep = NET - whip
  ctx.strokeStyle = 'rgba(255,255,255,0.88)'
  ctx.lineWidth = 1.8
  ctx.lineJoin = 'round'
  ctx.beginPath()
  for (let i = 0; i < STRINGS; i++) {
    const side = (2 * i) / (STRINGS - 1) - 1
    ctx.moveTo(at(side, 0), y)
    ctx.quadraticCurveTo(at(side, 0.5), y + deep / 2, at(side, 1), y + deep)
  }
  for (const row of [1, 2, 3]) {
    const k = (14 * row) / NET
    ctx.moveTo(at(-1, k), y + deep * k)
    ctx.quadraticCurveTo(x, y + deep * k + 5, at(1, k), y + deep * k)
  }
  ctx.stroke()
}

export function drawRim(ctx: Ctx, { x, y }: Point, rattle: number) {
  const dip = 3 * rattle * Math.sin(60 * rattle)
  ctx.lineCap = 'round'
  for (const [color, width, up] of [
    ['#b2340f', 8, 0],
    ['#ff6a2b', 5, -1],
  ] as const) {
    line(ctx, color, width, x - RIM, y + dip + up, x + RIM, y + up)
  }
  disc(ctx, x - RIM, y + dip, RIM_R, '#ffb07a')
}

export function drawShadow(ctx: Ctx, { x, y }: Point) {
  oval(ctx, x, FLOOR + 4, R * (1 - Math.min(0.6, (FLOOR - y) / 800)), 4, 'rgba(40,16,4,0.35)')
}

export function drawBall(ctx: Ctx, x: number, y: number, rot: number, hot: boolean, size = 1) {
  if (hot) glow(ctx, x, y, 2.5 * R, '#ff8c1a')
  ctx.save()
  ctx.translate(x, y)
  ctx.scale(size, size)
  ctx.save()
  ctx.rotate(rot)
  stamp(ctx, 'basketball', 2 * R + 4, 2 * R + 4, paintBall)
  ctx.restore()
  // The light stays above while the ball turns under it.
  stamp(ctx, 'basketball light', 2 * R + 4, 2 * R + 4, paintLight)
  ctx.restore()
}

function paintBall(ctx: Ctx) {
  disc(ctx, 0, 0, R, '#f5852a')
  ctx.save()
  ctx.beginPath()
  ctx.arc(0, 0, R, 0, TAU)
  ctx.clip()
  ctx.strokeStyle = '#5a2608'
  ctx.lineWidth = 1.8
  ctx.beginPath()
  ctx.moveTo(-R, 0)
  ctx.lineTo(R, 0)
  ctx.moveTo(0, -R)
  ctx.lineTo(0, R)
  for (const side of [-1, 1]) {
    ctx.moveTo(side * 0.8 * R, -R)
    ctx.quadraticCurveTo(side * 0.15 * R, 0, side * 0.8 * R, R)
  }
  ctx.stroke()
  ctx.restore()
  ring(ctx, { x: 0, y: 0 }, R - 0.5, '#6e2f0a', 1.6)
}

function paintLight(ctx: Ctx) {
  ctx.fillStyle = stops(ctx.createRadialGradient(-5, -7, 1, 0, 0, R), {
    0: 'rgba(255,255,230,0.6)',
    0.45: 'rgba(255,230,180,0.05)',
    1: 'rgba(90,20,0,0.4)',
  })
  disc(ctx, 0, 0, R)
}
