import { type Ctx, disc, fillBox, oval, ring, starPath, stops, stroke } from '../../../kit/basics/draw'
import { TAU } from '../../../kit/basics/number'
import { glow } from '../../../kit/paint/light'
import { stamp } from '../../../kit/paint/stamp'
import { radius, type Target } from '../rules'
import type { View } from './view'

const GOLD = '#ffd36b'

export function drawTarget(target: Target, view: View) {
  const { ctx } = view.env
  const { x, y, kind } = target
  const r = Math.max(2, radius(target))
  oval(ctx, x + 4, y + 0.35 * r + 7, r, 0.85 * r, 'rgba(0,0,0,0.35)')
  if (kind === 'bomb') drawBomb(ctx, x, y, r * (1 + 0.04 * Math.sin(8 * view.t)), view.t)
  else if (kind === 'clock') drawClock(view, x, y, r)
  else if (kind === 'star') drawStar(view, x, y, r)
  else drawRings(ctx, target, r, view.t)
}

function drawRings(ctx: Ctx, target: Target, r: number, t: number) {
  const { x, y, vx, vy, hue, kind } = target
  // Where a moving target comes from.
  ctx.fillStyle = `hsla(${hue},90%,62%,0.14)`
  if (vx || vy) for (const ago of [0.16, 0.08]) disc(ctx, x - vx * ago, y - vy * ago, r * (1 - ago))
  ctx.fillStyle = stops(ctx.createRadialGradient(x, y, 0.7 * r, x, y, 1.45 * r), {
    0: `hsla(${hue},95%,62%,0.6)`,
    1: `hsla(${hue},95%,62%,0)`,
  })
  disc(ctx, x, y, 1.45 * r)
  const tint = `hsl(${hue},85%,56%)`
  ;[1, 0.75, 0.5, 0.25].forEach((share, i) => {
    disc(ctx, x, y, share * r, i % 2 ? '#fff' : tint)
  })
  oval(ctx, x - 0.28 * r, y - 0.48 * r, 0.42 * r, 0.22 * r, 'rgba(255,255,255,0.22)', -0.5)
  if (kind === 'split') {
    ctx.setLineDash([10, 7])
    ctx.lineDashOffset = -40 * t
    ring(ctx, target, r + 4, '#9be8ff', 3)
    ctx.setLineDash([])
  }
  drawLife(ctx, target)
}

function drawLife(ctx: Ctx, { x, y, r0, t, life }: Target) {
  const left = 1 - t / life
  ctx.strokeStyle = left < 0.3 ? '#ff4d4d' : `rgba(255,255,255,${0.2 + 0.6 * left})`
  ctx.lineWidth = 3
  ctx.lineCap = 'round'
  ctx.beginPath()
  ctx.arc(x, y, r0 + 7, -Math.PI / 2, -Math.PI / 2 + TAU * left)
  ctx.stroke()
}

function drawClock({ env, t }: View, x: number, y: number, r: number) {
  const { ctx } = env
  glow(ctx, x, y, 2 * r, GOLD)
  ctx.save()
  ctx.translate(x, y)
  ctx.scale(r / 26, r / 26)
  stamp(ctx, 'clock', 60, 60, own => {
    disc(own, 0, 0, 26, '#a8690c')
    disc(own, 0, 0, 23.5, GOLD)
    disc(own, 0, 0, 18, '#fff6d8')
    own.fillStyle = '#a8690c'
    for (let i = 0; i < 12; i++) disc(own, 14.5 * Math.sin((i * Math.PI) / 6), 14.5 * Math.cos((i * Math.PI) / 6), 1.2)
  })
  ctx.strokeStyle = '#5c3606'
  ctx.lineWidth = 3.5
  ctx.lineCap = 'round'
  ctx.beginPath()
  ctx.moveTo(8, 0)
  ctx.lineTo(0, 0)
  ctx.lineTo(13 * Math.sin(6 * t), -13 * Math.cos(6 * t))
  ctx.stroke()
  ctx.restore()
  env.text('+3s', x, y + r + 14, 15, '#fff3c8')
}

function drawStar({ env, t }: View, x: number, y: number, r: number) {
  const { ctx } = env
  glow(ctx, x, y, 2.2 * r, GOLD)
  ctx.save()
  ctx.translate(x, y)
  ctx.rotate(2 * t)
  ctx.scale(r / 26, r / 26)
  stamp(ctx, 'star', 66, 66, own => {
    starPath(own, 0, 0, 26)
    stroke(own, '#b3700b', 5)
    own.fillStyle = GOLD
    own.fill()
    starPath(own, 0, 0, 15)
    own.fillStyle = '#fff5cf'
    own.fill()
  })
  ctx.restore()
  env.text('x2', x, y + r + 14, 15, '#fff3c8')
}

function drawBomb(ctx: Ctx, x: number, y: number, r: number, t: number) {
  glow(ctx, x, y, 1.5 * r, '#ff3b3b')
  ctx.save()
  ctx.translate(x, y)
  ctx.scale(r / 34, r / 34)
  stamp(ctx, 'bomb', 110, 110, paintBomb)
  const flicker = 4 + 2 * Math.sin(41 * t) + 1.5 * Math.sin(67 * t)
  disc(ctx, 26, -42, flicker + 4, 'rgba(255,150,40,0.5)')
  disc(ctx, 26, -42, flicker, '#fff0b0')
  ctx.restore()
}

function paintBomb(ctx: Ctx) {
  ctx.strokeStyle = '#c9ad7c'
  ctx.lineWidth = 4
  ctx.beginPath()
  ctx.moveTo(13, -32)
  ctx.quadraticCurveTo(15, -45, 26, -42)
  ctx.stroke()
  ctx.save()
  ctx.rotate(0.4)
  fillBox(ctx, -9, -40, 18, 12, 3, '#4b4f5e')
  ctx.restore()
  ctx.fillStyle = stops(ctx.createRadialGradient(-12, -14, 2, 0, 0, 36), { 0: '#777d90', 0.4: '#2a2c37', 1: '#0a0a10' })
  disc(ctx, 0, 0, 33)
  ring(ctx, { x: 0, y: 0 }, 32.5, '#ff3b3b', 3)
  ctx.lineWidth = 6
  ctx.beginPath()
  for (const side of [-1, 1]) {
    ctx.moveTo(-10 * side, -10)
    ctx.lineTo(10 * side, 10)
  }
  ctx.stroke()
}
