/** What the frog meets on its way up. */
import { type Ctx, disc, fillBox, polygon, stroke, upright } from '../../../kit/basics/draw'
import { glow } from '../../../kit/paint/light'
import { stamp } from '../../../kit/paint/stamp'
import type { Blob, Platform, PlatformKind, Power, PowerKind } from '../world'

const THICK = 14
const GRASS = ['#7dff8a', '#2f9e44'] as const
export const COLORS: Record<PlatformKind, readonly [string, string]> = {
  normal: GRASS,
  spring: GRASS,
  moving: ['#74c0fc', '#1c7ed6'],
  vanish: ['#e5dbff', '#9775fa'],
  break: ['#c99a6b', '#7a5230'],
}
export const GLOW: Record<PowerKind, string> = { jet: '#ff9f43', magnet: '#ff7ac8', shield: '#48dbfb' }

export function drawPlatform(ctx: Ctx, platform: Platform) {
  const { x, y, w, kind, used, fall, sprung } = platform
  ctx.save()
  ctx.translate(x, y)
  if (kind === 'vanish') ctx.globalAlpha = used ? 0.4 : 0.85
  if (fall === undefined) {
    if (kind === 'spring') drawSpring(ctx, w / 2, sprung > 0 ? 22 : 12)
    slab(ctx, 0, w, kind)
    if (kind === 'break') crack(ctx, w / 2)
  } else {
    // Both halves tip inwards.
    for (const side of [-1, 1]) {
      ctx.save()
      ctx.translate(w / 2 + (side * w) / 2, 0)
      ctx.rotate((-side * fall) / 700)
      slab(ctx, side < 0 ? 0 : -w / 2, w / 2 - 1, kind)
      ctx.restore()
    }
  }
  ctx.restore()
}

function slab(ctx: Ctx, x: number, w: number, kind: PlatformKind) {
  fillBox(ctx, x + 3, 4, w, THICK, 7, 'rgba(10,20,50,0.22)')
  fillBox(ctx, x, 0, w, THICK, 7, upright(ctx, 0, THICK, ...COLORS[kind]))
  fillBox(ctx, x + 5, 2, w - 10, 3, 1.5, 'rgba(255,255,255,0.5)')
  if (kind !== 'moving' || w < 40) return
  ctx.fillStyle = 'rgba(255,255,255,0.75)'
  ctx.beginPath()
  for (const side of [-1, 1]) {
    const at = x + w / 2 + 5 * side
    ctx.moveTo(at, 6)
    ctx.lineTo(at + 5 * side, 9)
    ctx.lineTo(at, 12)
  }
  ctx.fill()
}

function crack(ctx: Ctx, x: number) {
  ctx.strokeStyle = '#3f2814'
  ctx.lineWidth = 2
  ctx.beginPath()
  ctx.moveTo(x - 2, 0)
  ctx.lineTo(x + 3, 5)
  ctx.lineTo(x - 3, 9)
  ctx.lineTo(x + 2, THICK)
  ctx.moveTo(x + 3, 5)
  ctx.lineTo(x + 11, 7)
  ctx.moveTo(x - 3, 9)
  ctx.lineTo(x - 10, 7)
  ctx.stroke()
}

function drawSpring(ctx: Ctx, x: number, height: number) {
  ctx.strokeStyle = '#dfe6ee'
  ctx.lineWidth = 2.5
  ctx.lineJoin = 'round'
  ctx.beginPath()
  for (let i = 0; i <= 6; i++) ctx.lineTo(x + (i % 2 ? 8 : -8), 1 - (i * (height - 3)) / 6)
  ctx.stroke()
  fillBox(ctx, x - 13, -height - 3, 26, 6, 3, '#ff4757')
  ctx.fillStyle = '#ff9aa3'
  ctx.fillRect(x - 9, -height - 2, 18, 1.5)
}

export function drawPower(ctx: Ctx, { x, y: at, kind }: Power, t: number) {
  const y = at + 3 * Math.sin(4 * t)
  glow(ctx, x, y, 32, GLOW[kind])
  const paint = (own: Ctx) => {
    disc(own, 0, 0, 18, `${GLOW[kind]}66`)
    stroke(own, GLOW[kind], 2)
    ICONS[kind](own)
  }
  stamp(ctx, `power ${kind}`, 42, 42, paint, x, y)
}

const ICONS: Record<PowerKind, (own: Ctx) => void> = {
  jet(own) {
    for (const x of [-5, 5]) {
      polygon(own, '#ffe27a', x - 2.5, 6, x, 13, x + 2.5, 6)
      fillBox(own, x - 4, -9, 8, 16, 4, upright(own, -10, 7, '#ffffff', '#b9c3d4'))
      own.fillStyle = '#ff4757'
      own.beginPath()
      own.arc(x, -5, 4, Math.PI, 0)
      own.fill()
    }
  },
  magnet(own) {
    own.lineCap = 'butt'
    for (const [color, from, to] of [
      ['#ff4757', -3, 5],
      ['#ffffff', 5, 9],
    ] as const) {
      own.strokeStyle = color
      own.lineWidth = 5.5
      own.beginPath()
      own.moveTo(-6, to)
      own.lineTo(-6, from)
      if (from < 0) own.arc(0, from, 6, Math.PI, 0)
      else own.moveTo(6, from)
      own.lineTo(6, to)
      own.stroke()
    }
  },
  shield(own) {
    own.fillStyle = upright(own, -10, 11, '#ffffff', '#8be9ff')
    own.beginPath()
    own.moveTo(0, -11)
    own.quadraticCurveTo(5, -7, 9, -7.5)
    own.quadraticCurveTo(10, 5, 0, 11)
    own.quadraticCurveTo(-10, 5, -9, -7.5)
    own.quadraticCurveTo(-5, -7, 0, -11)
    own.fill()
    own.fillStyle = '#1890b8'
    own.fillRect(-1.5, -5, 3, 10)
    own.fillRect(-5, -1.5, 10, 3)
  },
}

/** A drop of bad mood, 18 pixels in radius. */
export function drawBlob(ctx: Ctx, { x, y, t, dx, dy, dead }: Blob, now: number) {
  ctx.save()
  ctx.translate(x + dx, y + dy)
  if (dead) ctx.rotate(9 * now)
  else glow(ctx, 0, 0, 34, '#a55eea')
  ctx.fillStyle = '#5f27a8'
  ctx.beginPath()
  for (let i = 0; i <= 32; i++) {
    const a = (i * Math.PI) / 16
    const r = 18 + 1.8 * Math.sin(5 * a + 6 * t)
    ctx.lineTo(r * Math.cos(a), r * Math.sin(a))
  }
  ctx.fill()
  disc(ctx, -1, -2, 14.5, '#a55eea')
  disc(ctx, -7, -10, 3.5, 'rgba(255,255,255,0.35)')
  for (const side of [-1, 1]) {
    disc(ctx, 6.5 * side, -2, 5, '#fff')
    disc(ctx, 6.5 * side + (dead ? 0 : 1.5 * Math.cos(1.5 * t)), -1, 2.4, '#1f0b36')
  }
  ctx.strokeStyle = '#2b0f4a'
  ctx.lineWidth = 2.2
  ctx.lineCap = 'round'
  ctx.beginPath()
  for (const side of [-1, 1]) {
    ctx.moveTo(11 * side, -9.5)
    ctx.lineTo(3.5 * side, -6.5)
  }
  ctx.moveTo(-4.5, 9)
  ctx.quadraticCurveTo(0, 5.5, 4.5, 9)
  ctx.stroke()
  ctx.restore()
}
