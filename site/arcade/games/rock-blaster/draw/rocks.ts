import { type Ctx, stroke } from '../../../kit/basics/draw'
import { TAU } from '../../../kit/basics/number'
import type { Rock } from '../field'

/** Light and dark of each colour; the levels go through them in turn. */
export const COLORS = [
  ['#c8b6ff', '#5a4a9a'],
  ['#ffb8a0', '#8a4a3a'],
  ['#a0e8ff', '#2a6a8a'],
  ['#d6ffa0', '#5a7a2a'],
] as const
const GOLDEN = ['#fff3b0', '#a8740a'] as const

/** The top of a rock is flat up to this share of its outline; from there on it slopes down. */
const TOP = 0.62
/**
 * The light comes from the upper left. A slope is bright when the cosine between its direction and the light's is at
 * least this, and dark when it faces away as much.
 */
const LIT = 0.45

const skins = new Map<string, CanvasGradient>()

/** Lit from the upper left, dark at the rim; made once for each look. */
function skin(ctx: Ctx, { r, hue, gold }: Rock): CanvasGradient {
  const name = `${r} ${gold || hue}`
  let paint = skins.get(name)
  if (!paint) {
    const [light, dark] = gold ? GOLDEN : COLORS[hue]
    paint = ctx.createRadialGradient(-0.4 * r, -0.45 * r, 0.1 * r, -0.1 * r, -0.1 * r, 1.15 * r)
    paint.addColorStop(0, light)
    paint.addColorStop(1, dark)
    skins.set(name, paint)
  }
  return paint
}

/** The rock turns under a light that stands still. */
export function drawRock(ctx: Ctx, rock: Rock, x: number, y: number) {
  const { r, rot, pts, craters, hue, gold } = rock
  const corners = pts.map((reach, i) => {
    const a = rot + (i * TAU) / pts.length
    return { x: r * reach * Math.cos(a), y: r * reach * Math.sin(a) }
  })
  ctx.save()
  ctx.translate(x, y)
  ctx.beginPath()
  for (const corner of corners) ctx.lineTo(corner.x, corner.y)
  ctx.closePath()
  ctx.fillStyle = skin(ctx, rock)
  ctx.fill()
  stroke(ctx, gold ? '#ffd84f' : COLORS[hue][0], 1.8)

  for (const [side, shade] of [
    [1, 'rgba(255,255,255,0.2)'],
    [-1, 'rgba(8,4,30,0.3)'],
  ] as const) {
    ctx.beginPath()
    for (const [i, from] of corners.entries()) {
      const to = corners[(i + 1) % corners.length]
      const middle = Math.hypot(from.x + to.x, from.y + to.y)
      if ((-side * (0.6 * (from.x + to.x) + 0.8 * (from.y + to.y))) / middle < LIT) continue
      ctx.moveTo(from.x, from.y)
      ctx.lineTo(to.x, to.y)
      ctx.lineTo(TOP * to.x, TOP * to.y)
      ctx.lineTo(TOP * from.x, TOP * from.y)
    }
    ctx.fillStyle = shade
    ctx.fill()
  }
  drawCraters(ctx, craters, r, rot)
  ctx.restore()
}

function drawCraters(ctx: Ctx, craters: Rock['craters'], r: number, rot: number) {
  const holes = craters.map(({ a, d, r: share }) => ({
    x: r * d * Math.cos(rot + a),
    y: r * d * Math.sin(rot + a),
    r: r * share,
  }))
  ctx.fillStyle = 'rgba(10,6,34,0.38)'
  ctx.beginPath()
  for (const { x, y, r } of holes) {
    ctx.moveTo(x + r, y)
    ctx.arc(x, y, r, 0, TAU)
  }
  ctx.fill()
  // The far wall of a hole catches the light.
  ctx.strokeStyle = 'rgba(255,255,255,0.35)'
  ctx.lineWidth = 1.2
  ctx.beginPath()
  for (const { x, y, r } of holes) {
    ctx.moveTo(x + r * Math.cos(-0.5), y + r * Math.sin(-0.5))
    ctx.arc(x, y, r, -0.5, 2.1)
  }
  ctx.stroke()
}
