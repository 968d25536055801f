import { type Ctx, disc, oval, upright } from '../../../kit/basics/draw'
import { TAU } from '../../../kit/basics/number'
import { hash } from '../../../kit/basics/random'
import { glowFill, stamp } from '../../../kit/paint/stamp'
import type { Pattern, Species } from '../fish'

/** Fish are painted this long and shown at any length. */
const LONG = 200
const SHADOW = '#030a14'
const INK = 'rgba(0,0,0,0.24)'

/**
 * A fish around (x, y) that looks right, or left when `facing` is -1. `wig` is the phase of its tail; a `hidden` fish
 * is only a dark shape.
 */
export function drawFish(
  ctx: Ctx,
  x: number,
  y: number,
  len: number,
  fish: Species,
  facing: 1 | -1,
  wig: number,
  hidden = false,
) {
  const h = LONG * fish.h
  ctx.save()
  ctx.translate(x, y)
  ctx.scale((facing * len) / LONG, len / LONG)
  tail(ctx, h, Math.sin(wig) * 0.35 * h, hidden ? SHADOW : fish.fin)
  stamp(ctx, `fish ${fish.name} ${hidden}`, LONG + 90, 2 * h + 100, own => {
    paintBody(own, fish, h)
    if (!hidden) return
    own.globalCompositeOperation = 'source-atop'
    own.fillStyle = SHADOW
    own.fillRect(-LONG, -LONG, 2 * LONG, 2 * LONG)
  })
  ctx.restore()
}

function tail(ctx: Ctx, h: number, swing: number, color: string) {
  const reach = Math.max(0.55 * h, 20)
  ctx.fillStyle = color
  ctx.beginPath()
  ctx.moveTo(-72, -0.12 * h)
  ctx.quadraticCurveTo(-96, -0.2 * h, -122, swing - reach)
  ctx.quadraticCurveTo(-108, 0.5 * swing, -122, swing + reach)
  ctx.quadraticCurveTo(-96, 0.2 * h, -72, 0.12 * h)
  ctx.fill()
}

function paintBody(ctx: Ctx, { body, belly, fin, pattern, tier }: Species, h: number) {
  const half = 0.46 * LONG
  ctx.fillStyle = fin
  ctx.beginPath()
  ctx.moveTo(-52, -0.36 * h)
  ctx.quadraticCurveTo(-30, -0.5 * h - 26, 2, -0.5 * h - 12)
  ctx.quadraticCurveTo(30, -0.5 * h - 2, 44, -0.36 * h)
  ctx.moveTo(-46, 0.34 * h)
  ctx.quadraticCurveTo(-46, 0.5 * h + 14, -62, 0.5 * h + 12)
  ctx.lineTo(-16, 0.42 * h)
  ctx.fill()

  const skin = upright(ctx, -h / 2, h / 2, body, belly)
  skin.addColorStop(0.6, body)
  ctx.beginPath()
  ctx.ellipse(0, 0, half, h / 2, 0, 0, TAU)
  if (pattern === 'glow' || tier > 2) glowFill(ctx, skin, fin, 18)
  ctx.fillStyle = skin
  ctx.fill()

  ctx.save()
  ctx.clip()
  markings(ctx, pattern, h)
  oval(ctx, 6, -0.33 * h, 0.72 * half, 0.1 * h, 'rgba(255,255,255,0.22)')
  ctx.strokeStyle = INK
  ctx.lineWidth = 3
  ctx.beginPath()
  ctx.arc(28, 0, 0.42 * h, -0.9, 0.9)
  ctx.stroke()
  ctx.restore()

  ctx.fillStyle = fin
  ctx.beginPath()
  ctx.moveTo(22, 0.1 * h)
  ctx.quadraticCurveTo(-6, 0.16 * h, -14, 0.34 * h)
  ctx.quadraticCurveTo(12, 0.36 * h, 22, 0.1 * h)
  ctx.fill()

  const eye = Math.max(5, 0.1 * h)
  disc(ctx, 66, -0.1 * h, eye, '#fff')
  disc(ctx, 67.5, -0.1 * h, 0.58 * eye, '#10131a')
  disc(ctx, 69, -0.1 * h - 0.25 * eye, 0.2 * eye, '#fff')
  ctx.strokeStyle = 'rgba(0,0,0,0.45)'
  ctx.lineWidth = 2.5
  ctx.beginPath()
  ctx.moveTo(90, 0.06 * h)
  ctx.quadraticCurveTo(82, 0.14 * h, 75, 0.13 * h)
  ctx.stroke()
  if (pattern === 'whisk') barbels(ctx, h, fin)
}

function markings(ctx: Ctx, pattern: Pattern, h: number) {
  ctx.fillStyle = INK
  if (pattern === 'stripes') {
    for (let i = 0; i < 5; i++) ctx.fillRect(-68 + 25 * i, -h / 2, 10, h)
  } else if (pattern === 'spots') {
    for (let i = 0; i < 9; i++) disc(ctx, -70 + 14 * i, h * (0.62 * hash(i) - 0.4), 4 + 3 * hash(i + 40))
  } else if (pattern === 'scales') {
    ctx.strokeStyle = 'rgba(255,255,255,0.45)'
    ctx.lineWidth = 2.5
    for (let i = 0; i < 21; i++) {
      const row = Math.floor(i / 7)
      ctx.beginPath()
      ctx.arc(-72 + 17 * (i % 7) + 8 * (row % 2), (row - 1) * 0.27 * h, 10, -1.2, 1.2)
      ctx.stroke()
    }
  } else if (pattern === 'glow') {
    ctx.fillStyle = 'rgba(255,255,255,0.4)'
    ctx.fillRect(-92, -0.09 * h, 184, 0.18 * h)
  }
}

function barbels(ctx: Ctx, h: number, color: string) {
  ctx.strokeStyle = color
  ctx.lineWidth = 3.5
  for (const way of [0, 14]) {
    ctx.beginPath()
    ctx.moveTo(86 - way, 0.14 * h)
    ctx.quadraticCurveTo(100 - way, 0.3 * h, 88 - way, 0.3 * h + 26)
    ctx.stroke()
  }
}
