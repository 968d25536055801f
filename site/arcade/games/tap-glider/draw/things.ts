/** Pillars, what rides between them, and the plane. */
import type { Env } from '../../../contract'
import {
  type Ctx,
  disc,
  fillBox,
  line,
  painted,
  pastePart,
  polygon,
  ring,
  roundLine,
  starPath,
  stroke,
  upright,
} from '../../../kit/basics/draw'
import type { Point } from '../../../kit/basics/geometry'
import { TAU } from '../../../kit/basics/number'
import { glow } from '../../../kit/paint/light'
import { stamp } from '../../../kit/paint/stamp'
import { type Game, GROUND, inGap, PILLAR, type Pillar, PX } from '../rules'
import { hover, RING_LIFE, type Ring, type View } from './view'

/** Height of a pillar's cap, and how far it stands out. */
const CAP = 24
const BRIM = 6

/** Light and shade of a pillar of stone blocks, laid over its colour. */
const paintStone = painted(PILLAR, GROUND, ctx => {
  const round = ctx.createLinearGradient(0, 0, PILLAR, 0)
  for (const [at, color] of [
    [0, 'rgba(0,0,0,0.3)'],
    [0.18, 'rgba(255,255,255,0.12)'],
    [0.32, 'rgba(255,255,255,0.34)'],
    [0.5, 'rgba(255,255,255,0)'],
    [1, 'rgba(0,0,0,0.5)'],
  ] as const) {
    round.addColorStop(at, color)
  }
  ctx.fillStyle = round
  ctx.fillRect(0, 0, PILLAR, GROUND)
  for (let y = 0, row = 0; y < GROUND; y += 32, row++) {
    ctx.fillStyle = 'rgba(0,0,0,0.22)'
    ctx.fillRect(0, y, PILLAR, 2)
    for (let x = row % 2 ? 12 : 35; x < PILLAR; x += 46) ctx.fillRect(x, y, 2, 32)
    ctx.fillStyle = 'rgba(255,255,255,0.1)'
    ctx.fillRect(0, y + 2, PILLAR, 1.5)
  }
})

export function makePillars(ctx: Ctx) {
  const stone = paintStone()

  /** Both parts are hung from the gap, so that the blocks move with it. */
  return (pillar: Pillar) => {
    const { x, top, g, hue, ghost, mover } = pillar
    const bottom = top + g
    ctx.globalAlpha = ghost ? 0.45 : 1
    ctx.fillStyle = `hsl(${hue} 52% 50%)`
    ctx.fillRect(x, 0, PILLAR, top)
    ctx.fillRect(x, bottom, PILLAR, GROUND - bottom)
    pastePart(ctx, stone, 0, GROUND - top, PILLAR, top, x, 0, PILLAR, top)
    pastePart(ctx, stone, 0, 0, PILLAR, GROUND - bottom, x, bottom, PILLAR, GROUND - bottom)
    for (const y of [top - CAP, bottom]) {
      fillBox(ctx, x - BRIM, y, PILLAR + 2 * BRIM, CAP, 5, `hsl(${hue} 58% 58%)`)
      pastePart(ctx, stone, 0, 4, PILLAR, 20, x - BRIM + 1, y + 2, PILLAR + 2 * BRIM - 2, CAP - 4)
      if (!mover) continue
      const tip = y === bottom ? 1 : -1
      const middle = y + CAP / 2
      roundLine(ctx, '#fff', 4, x + 27, middle - 3 * tip, x + 35, middle + 4 * tip, x + 43, middle - 3 * tip)
    }
    ctx.globalAlpha = 1
  }
}

export function drawStar(ctx: Ctx, pillar: Pillar, t: number) {
  const { x, y } = inGap(pillar)
  glow(ctx, x, y, 32 + 3 * Math.sin(5 * t), '#ffd84f')
  ctx.save()
  ctx.translate(x, y)
  ctx.rotate(1.6 * t)
  stamp(ctx, 'star', 40, 40, own => {
    own.lineWidth = 3
    own.strokeStyle = '#a86d00'
    starPath(own, 0, 0, 15)
    own.stroke()
    own.fillStyle = '#ffd84f'
    own.fill()
    own.fillStyle = '#fff3b8'
    starPath(own, -0.5, -1, 7)
    own.fill()
  })
  ctx.restore()
}

export function drawShieldPU({ ctx, text }: Env, { x, y }: Point, t: number) {
  glow(ctx, x, y, 36 + 3 * Math.sin(6 * t), '#4aa8ff')
  const paint = (own: Ctx) => {
    disc(own, 0, 0, 17, 'rgba(16,46,96,0.75)')
    stroke(own, '#8fd4ff', 4)
  }
  stamp(ctx, 'shield', 44, 44, paint, x, y)
  text('S', x, y + 1, 20, '#e2f4ff')
}

export function drawDblPU({ ctx, text }: Env, { x, y }: Point, t: number) {
  glow(ctx, x, y, 36 + 3 * Math.sin(6 * t), '#ffc02e')
  const paint = (own: Ctx) => {
    disc(own, 0, 0, 19, '#9c6200')
    disc(own, 0, 0, 16.5, upright(own, -17, 17, '#ffe27a', '#f2a51a'))
  }
  stamp(ctx, 'double', 44, 44, paint, x, y)
  text('x2', x, y + 1, 17, '#5b3600')
}

export function drawRing(ctx: Ctx, { x, y, r, life, close }: Ring) {
  const k = 1 - life / RING_LIFE
  ctx.globalAlpha = 1 - k
  ctx.strokeStyle = close ? '#ff7ac8' : '#ffffff'
  ctx.lineWidth = 5 - 3 * k
  ctx.beginPath()
  ctx.ellipse(x, y, 12 + 34 * k, r * (0.75 + 0.4 * k), 0, 0, TAU)
  ctx.stroke()
  ctx.globalAlpha = 1
}

/** Folded from one sheet: the far wing, the keel under it and the near wing. */
function paintPlane(own: Ctx) {
  for (const [color, points] of [
    ['#b9c6dd', [24, 1, -20, -12, -13, -1]],
    ['#8d9cba', [24, 1, -13, -1, -15, 12]],
    ['#ffffff', [24, 1, -24, -4, -13, 3]],
    ['#dbe4f2', [24, 1, -13, 3, -15, 12]],
  ] as const) {
    polygon(own, color, ...points)
  }
  line(own, 'rgba(70,90,130,0.55)', 1, 24, 1, -13, 3)
  polygon(own, '#ff5a5f', -24, -4, -16, -3.2, -8, 2.7, -13, 3)
}

export function drawPlane(ctx: Ctx, game: Game, view: View) {
  const { t, ang, squash } = view
  const y = game.started ? game.y : game.y + hover(view)
  ctx.save()
  ctx.translate(PX, y)
  if (game.shield) {
    glow(ctx, 0, 0, 42 + 2 * Math.sin(6 * t), '#4aa8ff')
    ring(ctx, { x: 0, y: 0 }, 29, '#8fd4ff', 2.5)
  }
  ctx.rotate(game.started ? ang : 0.08 * Math.sin(3 * t + 1))
  const k = squash / 0.12
  ctx.scale(1 + 0.18 * k, 1 - 0.28 * k)
  stamp(ctx, 'plane', 60, 34, paintPlane)
  ctx.restore()
}
