import { type Ctx, disc, polygon, ring, stops, stroke, upright } from '../../../kit/basics/draw'
import { TAU } from '../../../kit/basics/number'
import { fillBelow, halo, PH, PW, type Rand } from './brush'

export function paintReef(ctx: Ctx, rand: Rand) {
  ctx.fillStyle = upright(ctx, 0, PH, '#2ec4e8', '#0a2f6b')
  ctx.fillRect(0, 0, PW, PH)
  halo(ctx, PW / 2, -40, 300, '#d8fff6', 0.5)
  ctx.fillStyle = upright(ctx, 0, PH, 'rgba(255,255,255,0.2)', 'rgba(255,255,255,0.02)')
  for (let i = 0; i < 6; i++) {
    const x = rand(0, PW)
    polygon(ctx, x, 0, x + 40, 0, x + 120, PH, x + 60, PH)
  }
  sand(ctx)
  ctx.lineCap = ctx.lineJoin = 'round'
  for (let i = 0; i < 10; i++) seaweed(ctx, rand)
  for (let i = 0; i < 8; i++) coral(ctx, rand(0, PW), PH - rand(20, 50), rand(10, 22), rand)
  for (let i = 0; i < 9; i++) fish(ctx, rand(30, 450), rand(40, 250), rand(10, 22), rand)
  for (let i = 0; i < 25; i++) {
    const [x, y, r] = [rand(0, PW), rand(0, 300), rand(2, 6)]
    ring(ctx, { x, y }, r, 'rgba(255,255,255,0.6)', 1.5)
    disc(ctx, x - 0.35 * r, y - 0.35 * r, 0.25 * r, 'rgba(255,255,255,0.5)')
  }
}

function sand(ctx: Ctx) {
  const dunes = (y: number) =>
    Array.from({ length: PW / 20 + 1 }, (_, i) => ({ x: 20 * i, y: y - 12 * Math.sin((20 * i) / 50) }))
  fillBelow(ctx, dunes(320), upright(ctx, 308, PH, '#f3e3ae', '#c9ae72'))
  ctx.strokeStyle = 'rgba(160,124,70,0.3)'
  ctx.lineWidth = 1.5
  for (const y of [330, 341, 353]) {
    ctx.beginPath()
    for (const { x, y: at } of dunes(y)) ctx.lineTo(x, at + 2 * Math.sin(x / 9))
    ctx.stroke()
  }
}

function seaweed(ctx: Ctx, rand: Rand) {
  const x = rand(0, PW)
  const hue = rand(90, 150)
  ctx.beginPath()
  for (let y = 330; y > PH - rand(100, 200); y -= 10) ctx.lineTo(x + 8 * Math.sin(y / 15), y)
  stroke(ctx, `hsl(${hue},60%,35%)`, 6)
  stroke(ctx, `hsla(${hue},70%,62%,0.55)`, 1.5)
}

function coral(ctx: Ctx, x: number, y: number, r: number, rand: Rand) {
  const hue = rand(0, 360)
  ctx.fillStyle = stops(ctx.createRadialGradient(x - 0.4 * r, y - 0.5 * r, 0, x, y, r), {
    0: `hsl(${hue},90%,76%)`,
    0.6: `hsl(${hue},80%,60%)`,
    1: `hsl(${hue},70%,42%)`,
  })
  disc(ctx, x, y, r)
  // Polyps in circles.
  ctx.fillStyle = `hsla(${hue},100%,88%,0.7)`
  for (let circle = 0; circle < 3; circle++) {
    for (let k = 0; k < 1 + 5 * circle; k++) {
      const angle = (TAU * k) / (1 + 5 * circle) + circle
      disc(ctx, x + 0.36 * r * circle * Math.cos(angle), y + 0.36 * r * circle * Math.sin(angle), 0.07 * r)
    }
  }
}

function fish(ctx: Ctx, x: number, y: number, s: number, rand: Rand) {
  const hue = rand(0, 360)
  ctx.save()
  ctx.translate(x, y)
  if (rand(0, 1) < 0.5) ctx.scale(-1, 1)
  polygon(ctx, `hsl(${hue},90%,58%)`, -0.8 * s, 0, -1.5 * s, -0.5 * s, -1.5 * s, 0.5 * s)
  polygon(ctx, `hsl(${hue},85%,44%)`, -0.45 * s, -0.42 * s, -0.1 * s, -0.85 * s, 0.35 * s, -0.45 * s)
  ctx.beginPath()
  ctx.ellipse(0, 0, s, 0.55 * s, 0, 0, TAU)
  ctx.fillStyle = upright(ctx, -0.55 * s, 0.55 * s, `hsl(${hue},90%,58%)`, `hsl(${hue + 25},95%,74%)`)
  ctx.fill()
  ctx.save()
  ctx.clip()
  ctx.fillStyle = 'rgba(255,255,255,0.65)'
  ctx.fillRect(-0.5 * s, -s, 0.17 * s, 2 * s)
  ctx.fillRect(-0.02 * s, -s, 0.2 * s, 2 * s)
  ctx.restore()
  disc(ctx, 0.5 * s, -0.12 * s, 0.16 * s, '#fff')
  disc(ctx, 0.55 * s, -0.12 * s, 0.08 * s, '#000')
  ctx.restore()
}
