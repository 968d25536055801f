/** What hangs and flies in the corridor. */
import type { Env } from '../../../contract'
import { type Ctx, disc, fillBox, line, polygon, upright } from '../../../kit/basics/draw'
import type { Point } from '../../../kit/basics/geometry'
import { clamp, TAU } from '../../../kit/basics/number'
import { hash } from '../../../kit/basics/random'
import { glow } from '../../../kit/paint/light'
import { stamp } from '../../../kit/paint/stamp'
import { ends, type Missile, type Zapper } from '../rules'
import { LIFE, type Puff } from './view'

const PINK = '#ff4fd8'

export function drawShield(ctx: Ctx, { x, y }: Point, t: number) {
  const bob = 4 * Math.sin(3 * t + x / 120)
  glow(ctx, x, y + bob, 38 + 3 * Math.sin(6 * t), '#4aa8ff')
  const outline = (own: Ctx, r: number) => {
    own.beginPath()
    own.moveTo(0, -r)
    own.quadraticCurveTo(0.5 * r, -0.7 * r, 0.85 * r, -0.7 * r)
    own.bezierCurveTo(0.95 * r, 0.3 * r, 0.5 * r, 0.8 * r, 0, 1.1 * r)
    own.bezierCurveTo(-0.5 * r, 0.8 * r, -0.95 * r, 0.3 * r, -0.85 * r, -0.7 * r)
    own.quadraticCurveTo(-0.5 * r, -0.7 * r, 0, -r)
    own.fill()
  }
  const paint = (own: Ctx) => {
    own.fillStyle = '#e4f4ff'
    outline(own, 17)
    own.fillStyle = upright(own, -14, 16, '#58b6ff', '#1d5fd0')
    outline(own, 14)
    own.fillStyle = 'rgba(255,255,255,0.35)'
    own.beginPath()
    own.moveTo(0, -14)
    own.quadraticCurveTo(-7, -10, -12, -10)
    own.bezierCurveTo(-13, 4, -7, 11, 0, 15)
    own.fill()
  }
  stamp(ctx, 'shield', 40, 44, paint, x, y + bob)
}

/** A beam that glows, a bolt that jumps along it thirty times a second, and an orb at each end. */
export function drawZapper(ctx: Ctx, zapper: Zapper, t: number) {
  const [ax, ay, bx, by] = ends(zapper)
  const beat = Math.floor(30 * t)
  ctx.save()
  ctx.globalCompositeOperation = 'lighter'
  ctx.lineCap = 'round'
  for (const [width, alpha] of [
    [26, 0.12],
    [15, 0.2],
    [7, 0.45],
  ]) {
    ctx.globalAlpha = alpha
    line(ctx, PINK, width + 2 * hash(beat), ax, ay, bx, by)
  }
  ctx.globalAlpha = 1
  ctx.lineJoin = 'round'
  const bends = Math.ceil(zapper.len / 16)
  const across = { x: (ay - by) / zapper.len, y: (bx - ax) / zapper.len }
  for (const [seed, color, width] of [
    [0, '#ff9df0', 2.5],
    [500, '#ffffff', 1.8],
  ] as const) {
    ctx.strokeStyle = color
    ctx.lineWidth = width
    ctx.beginPath()
    ctx.moveTo(ax, ay)
    for (let i = 1; i < bends; i++) {
      const out = 18 * (hash(beat + 31 * i + seed + Math.round(zapper.len)) - 0.5)
      const k = i / bends
      ctx.lineTo(ax + (bx - ax) * k + out * across.x, ay + (by - ay) * k + out * across.y)
    }
    ctx.lineTo(bx, by)
    ctx.stroke()
  }
  ctx.restore()
  for (const [x, y] of [
    [ax, ay],
    [bx, by],
  ]) {
    glow(ctx, x, y, 26, PINK)
    stamp(ctx, 'orb', 30, 30, paintOrb, x, y)
  }
}

function paintOrb(own: Ctx) {
  disc(own, 0, 0, 13, upright(own, -13, 13, '#cdd7ee', '#46557c'))
  disc(own, 0, 0, 8.5, '#232d4a')
  disc(own, 0, 0, 6, PINK)
  disc(own, -1.5, -1.5, 2.8, '#ffe3fa')
  disc(own, -5, -8.5, 2, '#eef3ff')
}

/** A missile that still waits outside shows at the edge how high it will come. */
export function drawWarning({ ctx, text, W }: Env, { y, warn }: Missile) {
  const color = Math.floor(8 * warn) % 2 ? '#ff3b3b' : '#ff9a2e'
  const x = W - 34
  glow(ctx, x, y, 42, color)
  disc(ctx, x, y, 20, color)
  ctx.strokeStyle = '#fff'
  ctx.lineWidth = 2.5
  ctx.beginPath()
  // The ring runs out with the warning.
  ctx.arc(x, y, 24, -Math.PI / 2, -Math.PI / 2 + TAU * clamp(warn, 0, 1))
  ctx.stroke()
  text('!', x, y + 1, 28)
}

export function drawRocket(ctx: Ctx, { x, y }: Point, t: number) {
  const flame = 18 + 5 * Math.sin(80 * t)
  glow(ctx, x + 30, y, 26, '#ffa030')
  polygon(ctx, '#ffb13d', x + 20, y - 5, x + 22 + flame, y, x + 20, y + 5)
  const paint = (own: Ctx) => {
    polygon(own, '#a3202a', 8, 0, 24, -13, 20, 0, 24, 13)
    fillBox(own, -14, -7.5, 35, 15, 4, upright(own, -8, 8, '#f6f8ff', '#8b97b8'))
    own.fillStyle = upright(own, -8, 8, '#ff6257', '#b3212c')
    own.beginPath()
    own.moveTo(-10, -7.5)
    own.quadraticCurveTo(-24, -5, -28, 0)
    own.quadraticCurveTo(-24, 5, -10, 7.5)
    own.fill()
    own.fillStyle = '#d2323a'
    own.fillRect(6, -7.5, 4, 15)
    disc(own, -3, -1, 3.2, '#2a3554')
  }
  stamp(ctx, 'rocket', 62, 32, paint, x, y)
}

export function drawPuff(ctx: Ctx, { x, y, life, kind }: Puff) {
  const k = life / LIFE[kind]
  if (kind === 'smoke') {
    ctx.globalAlpha = 0.45 * k
    disc(ctx, x, y, 4 + 9 * (1 - k), '#cdd5ea')
  } else {
    ctx.globalAlpha = k
    disc(ctx, x, y, kind === 'spark' ? 1.8 : 2 + 4 * k, k > 0.7 ? '#fff2b0' : k > 0.4 ? '#ffb03a' : '#ff5a2a')
  }
  ctx.globalAlpha = 1
}
