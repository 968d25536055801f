/** Who lives on a river, and what drifts there: each painted once and copied from then on. */
import { type Ctx, disc, fillBox, oval, stops, upright } from '../basics/draw'
import { TAU } from '../basics/number'
import { hash } from '../basics/random'
import { stamp } from './stamp'

const INK = '#10301d'

/** Sits around (0, 0) and looks up the screen. */
export function drawFrog(ctx: Ctx, leaping: boolean) {
  stamp(ctx, `frog ${leaping}`, 44, 52, own => paintFrog(own, leaping))
}

function paintFrog(ctx: Ctx, leaping: boolean) {
  ctx.lineWidth = 5
  for (const side of [-1, 1]) {
    ctx.strokeStyle = '#1c9e50'
    ctx.beginPath()
    ctx.moveTo(5 * side, 5)
    if (leaping) ctx.lineTo(10 * side, 13)
    else ctx.quadraticCurveTo(17 * side, 2, 11 * side, 11)
    ctx.lineTo((leaping ? 8 : 13) * side, leaping ? 21 : 13)
    ctx.stroke()
    ctx.beginPath()
    ctx.moveTo(6 * side, -3)
    ctx.lineTo(12 * side, leaping ? -12 : -7)
    ctx.stroke()
    disc(ctx, (leaping ? 8 : 13) * side, leaping ? 21 : 13.5, 2.6, '#7dffa8')
    disc(ctx, 12 * side, leaping ? -13 : -8, 2.3)
  }
  ctx.fillStyle = stops(ctx.createRadialGradient(-3, -5, 1, 0, 0, 14), { 0: '#a8ffc2', 0.45: '#2ed573', 1: '#128244' })
  oval(ctx, 0, 0, 10, 12.5)
  ctx.fillStyle = 'rgba(12,90,45,0.45)'
  for (const [x, y, r] of [
    [-4, 4, 2],
    [4, 2, 1.6],
    [1, 8, 1.7],
  ])
    disc(ctx, x, y, r)
  for (const side of [-1, 1]) {
    disc(ctx, 5.5 * side, -8.5, 4.7, '#1c9e50')
    disc(ctx, 5.5 * side, -9, 3.6, '#fff')
    disc(ctx, 5.2 * side, -10, 1.9, INK)
  }
}

/** Lies around (0, 0), 29 pixels thick; its cut face is on the right. */
export function drawLog(ctx: Ctx, w: number) {
  stamp(ctx, `log ${w}`, w + 12, 44, own => paintLog(own, w))
}

function paintLog(ctx: Ctx, w: number) {
  const left = -w / 2
  fillBox(ctx, left + 1, -10, w, 29, 13, 'rgba(5,30,60,0.35)')
  fillBox(ctx, left, -15, w, 29, 13, upright(ctx, -15, 15, '#b67a45', '#5e3719'))
  ctx.lineWidth = 1.5
  for (let i = 0; i < w / 13; i++) {
    const x = left + 10 + (w - 52) * hash(i + w)
    const y = -10 + 20 * hash(i + 50)
    ctx.strokeStyle = i % 3 ? 'rgba(52,27,9,0.45)' : 'rgba(255,214,160,0.3)'
    ctx.beginPath()
    ctx.moveTo(x, y)
    ctx.lineTo(x + 8 + 14 * hash(i + 9), y)
    ctx.stroke()
  }
  oval(ctx, left + 0.3 * w, -13, 11, 2.6, 'rgba(108,176,72,0.8)')
  oval(ctx, left + 0.36 * w, -11.5, 6, 2.4)
  const end = w / 2 - 8
  oval(ctx, end, -0.5, 7, 13, '#e0b17a')
  ctx.strokeStyle = '#9b6533'
  for (const k of [0.35, 0.7, 1]) {
    ctx.beginPath()
    ctx.ellipse(end, -0.5, 7 * k, 13 * k, 0, 0, TAU)
    ctx.stroke()
  }
}

export function drawFly(ctx: Ctx, x: number, y: number, t: number) {
  const beat = 0.5 + 0.4 * Math.sin(45 * t)
  ctx.fillStyle = 'rgba(220,245,255,0.85)'
  for (const side of [-1, 1]) oval(ctx, x + 6 * side, y - 4, 7, 3.6, ctx.fillStyle, side * -beat)
  oval(ctx, x, y, 4.2, 6, '#30263f')
  ctx.fillStyle = '#ffd84f'
  ctx.fillRect(x - 4, y - 0.5, 8, 1.8)
  ctx.fillStyle = '#ff4757'
  for (const side of [-1, 1]) disc(ctx, x + 2.6 * side, y - 5, 2.2)
}
