/** The snow and what stands on it, in pixels of the slope. */
import type { Env } from '../../../contract'
import { type Ctx, centreText, disc, line, oval, polygon, stops, stroke, upright } from '../../../kit/basics/draw'
import type { Point } from '../../../kit/basics/geometry'
import { stamp } from '../../../kit/paint/stamp'
import { type Gate, type Mogul, RAMP, type Slope } from '../courses'

export const W = 800
export const H = 600
/** What is farther than this outside the canvas is not drawn. */
const MARGIN = 60
const TILE = 120
const FENCES = [12, 788]
const POLE = 36
const RED = '#e8394a'
const BLUE = '#2b7de9'
const GREY = '#8d99a8'
const ORANGE = '#ff8a1f'
const SHADOW = 'rgba(58,96,146,0.22)'

/** The things that show while the canvas begins at the height `top`. */
export const inView = <Thing extends Point>(things: readonly Thing[], top: number) =>
  things.filter(({ y }) => y > top - MARGIN && y < top + H + MARGIN)

/** Faint drifts, one a tile: each with its shade below. */
export function drawSnowfield(ctx: Ctx, top: number) {
  ctx.fillStyle = '#e6f0f9'
  ctx.fillRect(0, 0, W, H)
  for (const [shift, color] of [
    [3, 'rgba(120,160,205,0.14)'],
    [0, 'rgba(255,255,255,0.65)'],
  ] as const) {
    ctx.fillStyle = color
    ctx.beginPath()
    for (let row = Math.floor(top / TILE) - 1; row * TILE < top + H; row++) {
      for (let column = 0; column * TILE < W; column++) {
        const h = Math.abs(Math.sin(12.9898 * row + 78.233 * column) * 43758.5453) % 1
        const x = TILE * column + 90 * h
        const y = TILE * row + 60 * h - top + shift
        const r = 30 + 30 * h
        ctx.moveTo(x + r * Math.cos(0.2), y + r * Math.sin(0.2))
        ctx.ellipse(x, y, r, 5, 0.2, 0, 2 * Math.PI)
      }
    }
    ctx.fill()
  }
}

export function drawFences(ctx: Ctx, top: number) {
  ctx.save()
  ctx.lineDashOffset = top
  for (const x of FENCES) {
    ctx.setLineDash([26, 14])
    for (const [shift, width, color] of [
      [4, 6, SHADOW],
      [0, 6, ORANGE],
      [-1.5, 1.5, '#ffc890'],
    ] as const) {
      line(ctx, color, width, x + shift, top, x + shift, top + H)
    }
  }
  ctx.restore()
}

export function drawMogul(ctx: Ctx, { x, y, rx, ry }: Mogul) {
  ctx.save()
  ctx.translate(x, y)
  ctx.scale(rx / 40, ry / 17)
  stamp(ctx, 'mogul', 100, 50, own => {
    oval(own, 0, 3, 42, 18, 'rgba(70,112,165,0.4)')
    const snow = stops(own.createRadialGradient(-10, -9, 3, 0, 0, 40), { 0: '#ffffff', 0.5: '#edf5fc', 1: '#a9c6e2' })
    oval(own, 0, 0, 40, 17, snow)
  })
  ctx.restore()
}

/** The ramp ends at its lip. */
export function drawJump(ctx: Ctx, { x, y }: Point) {
  stamp(
    ctx,
    'jump',
    RAMP.w + 12,
    80,
    own => {
      const half = RAMP.w / 2
      polygon(own, 'rgba(58,96,146,0.32)', -half - 2, 0, half + 2, 0, half - 5, 13, -half + 5, 13)
      own.fillStyle = upright(own, -RAMP.h, 0, '#dbe8f4', '#ffffff')
      polygon(own, -half + 5, -RAMP.h, half - 5, -RAMP.h, half, 0, -half, 0)
      stroke(own, 'rgba(90,130,180,0.4)', 1.5)
      line(own, ORANGE, 5, -half, 0, half, 0)
      own.fillStyle = ORANGE
      centreText(own, 'bold 20px system-ui, sans-serif')
      own.fillText('▼', 0, -18)
    },
    x,
    y,
  )
}

/** The chequered line. The banner comes later: the skier passes under it. */
export function drawFinishLine(ctx: Ctx, { length }: Slope) {
  const size = 13
  ctx.fillStyle = '#ffffff'
  ctx.fillRect(20, length, 760, 2 * size)
  ctx.fillStyle = '#26303f'
  for (let i = 0; i * size < 760; i++)
    ctx.fillRect(20 + size * i, length + size * (i % 2), Math.min(size, 760 - size * i), size)
}

export function drawFinishBanner({ ctx, text }: Pick<Env, 'ctx' | 'text'>, { length }: Slope) {
  ctx.fillStyle = '#596579'
  for (const x of [150, 642]) ctx.fillRect(x, length - 92, 8, 98)
  ctx.fillStyle = RED
  ctx.fillRect(142, length - 98, 516, 42)
  ctx.fillStyle = 'rgba(255,255,255,0.22)'
  ctx.fillRect(142, length - 98, 516, 5)
  text('FINISH', W / 2, length - 76, 28)
}

/** `bend`: how far a touched pole leans, in radians; `side` tells which one. */
export function drawGate(ctx: Ctx, gate: Gate, t: number, bend = 0, side = 0) {
  const { x, y, w, red, state } = gate
  if (state === 'passed') {
    ctx.fillStyle = 'rgba(46,204,113,0.2)'
    ctx.fillRect(x - w / 2, y - 5, w, 10)
  }
  const color = state === 'missed' ? GREY : red ? RED : BLUE
  for (const end of [-1, 1]) {
    ctx.save()
    ctx.translate(x + (end * w) / 2, y)
    oval(ctx, 7, 2, 11, 3, SHADOW, 0.2)
    // Both flags wave towards the middle.
    ctx.scale(-end, 1)
    if (side === end) ctx.rotate(-end * bend)
    ctx.fillStyle = color
    ctx.fillRect(-2, -POLE, 4, POLE)
    ctx.fillStyle = 'rgba(255,255,255,0.7)'
    ctx.fillRect(-2, -13, 4, 5)
    const wave = 2.5 * Math.sin(6 * t + x + end)
    ctx.fillStyle = color
    ctx.beginPath()
    ctx.moveTo(2, -POLE)
    ctx.quadraticCurveTo(12, -POLE + wave, 25, -POLE + 2 - wave)
    ctx.lineTo(25, -POLE + 15 - wave)
    ctx.quadraticCurveTo(12, -POLE + 14 + wave, 2, -POLE + 15)
    ctx.fill()
    ctx.fillStyle = 'rgba(255,255,255,0.28)'
    ctx.fillRect(2, -POLE + 3, 8, 3)
    ctx.restore()
  }
}

/** (x, y) is the foot of the trunk. */
export function drawTree(ctx: Ctx, x: number, y: number, s: number) {
  ctx.save()
  ctx.translate(x, y)
  ctx.scale(s, s)
  stamp(ctx, 'pine', 80, 84, paintPine, 0, -24)
  ctx.restore()
}

function paintPine(ctx: Ctx) {
  ctx.translate(0, 24)
  oval(ctx, 12, 3, 25, 7, SHADOW, 0.15)
  ctx.fillStyle = upright(ctx, -12, 5, '#5a3b25', '#84593a')
  ctx.fillRect(-4, -12, 8, 16)
  for (const [top, foot, half] of [
    [-34, -6, 23],
    [-48, -21, 18],
    [-62, -37, 13],
  ]) {
    ctx.fillStyle = upright(ctx, top, foot, '#2f8062', '#174a3f')
    ctx.beginPath()
    ctx.moveTo(0, top)
    ctx.lineTo(half, foot)
    ctx.quadraticCurveTo(0.5 * half, foot + 1, 0.35 * half, foot + 4)
    ctx.quadraticCurveTo(0, foot, -0.35 * half, foot + 4)
    ctx.quadraticCurveTo(-0.5 * half, foot + 1, -half, foot)
    ctx.fill()
    // Snow on the side of the light, ragged at its lower edge.
    ctx.fillStyle = '#ffffff'
    ctx.beginPath()
    ctx.moveTo(0, top - 1)
    ctx.lineTo(0.55 * half, top + 0.6 * (foot - top))
    ctx.quadraticCurveTo(0.25 * half, top + 0.42 * (foot - top), 0.05 * half, top + 0.7 * (foot - top))
    ctx.quadraticCurveTo(-0.2 * half, top + 0.55 * (foot - top), -0.42 * half, foot - 5)
    ctx.quadraticCurveTo(-0.6 * half, foot - 7, -0.88 * half, foot - 2)
    ctx.fill()
  }
  disc(ctx, 0, -61, 2, '#ffffff')
}
