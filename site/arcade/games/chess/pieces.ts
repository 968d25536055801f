/** The pieces as turned wood: silhouettes in a box of 100 by 100, standing on the line y = 92. */
import { type Ctx, stops, stroke } from '../../kit/basics/draw'
import { TAU } from '../../kit/basics/number'
import type { Ui } from '../../kit/table/panel'
import { BISHOP, colorOf, KING, KNIGHT, kindOf, PAWN, QUEEN, ROOK, WHITE } from './rules'

type Part = (ctx: Ctx) => void

/** How much wider the pieces are drawn, so that they fill a square. */
const GIRTH = 1.15
const SETS = {
  white: {
    light: '#ffffff',
    deep: '#ecd9b0',
    edge: '#4a3420',
    line: 'rgba(96,66,34,0.75)',
    shade: 'rgba(120,78,30,0.34)',
  },
  black: {
    light: '#7d808a',
    deep: '#1b1b20',
    edge: '#08080a',
    line: 'rgba(225,228,238,0.5)',
    shade: 'rgba(0,0,0,0.5)',
  },
}

const ball =
  (x: number, y: number, r: number): Part =>
  c =>
    c.arc(x, y, r, 0, TAU)
/** A rounded ring around the middle, as wide as given. */
const ring =
  (y: number, w: number, h: number): Part =>
  c =>
    c.roundRect(50 - w / 2, y, w, h, h / 2)
/** The waist: from the half width `top` at y down to the foot. */
const stem =
  (y: number, top: number, foot: number): Part =>
  c => {
    c.moveTo(50 - top, y)
    c.bezierCurveTo(50 - top, y + 0.55 * (78 - y), 50 - foot + 5, 70, 50 - foot, 80)
    c.lineTo(50 + foot, 80)
    c.bezierCurveTo(50 + foot - 5, 70, 50 + top, y + 0.55 * (78 - y), 50 + top, y)
    c.closePath()
  }
const foot = (w: number): Part[] => [ring(76, w - 9, 8), c => c.roundRect(50 - w / 2, 82, w, 10, [4, 4, 3, 3])]

const mitre: Part = c => {
  c.moveTo(50, 15)
  c.bezierCurveTo(61, 22, 69, 33, 67, 42)
  c.bezierCurveTo(66, 48, 62, 51, 59, 53)
  c.lineTo(41, 53)
  c.bezierCurveTo(38, 51, 34, 48, 33, 42)
  c.bezierCurveTo(31, 33, 39, 22, 50, 15)
  c.closePath()
}

const battlements: Part = c => {
  c.moveTo(28, 16)
  for (const [x, y] of [
    [38, 16],
    [38, 23],
    [45, 23],
    [45, 16],
    [55, 16],
    [55, 23],
    [62, 23],
    [62, 16],
    [72, 16],
    [71, 33],
    [65, 39],
    [35, 39],
    [29, 33],
  ]) {
    c.lineTo(x, y)
  }
  c.closePath()
}

const coronet: Part = c => {
  c.moveTo(38, 50)
  c.lineTo(22, 24)
  c.lineTo(35, 33)
  c.lineTo(37, 17)
  c.lineTo(46, 31)
  c.lineTo(50, 14)
  c.lineTo(54, 31)
  c.lineTo(63, 17)
  c.lineTo(65, 33)
  c.lineTo(78, 24)
  c.lineTo(62, 50)
  c.closePath()
}

const crown: Part = c => {
  c.moveTo(39, 51)
  c.bezierCurveTo(34, 42, 28, 36, 30, 28)
  c.bezierCurveTo(33, 21, 44, 23, 50, 28)
  c.bezierCurveTo(56, 23, 67, 21, 70, 28)
  c.bezierCurveTo(72, 36, 66, 42, 61, 51)
  c.closePath()
}
const cross: Part = c => {
  c.roundRect(47, 4, 6, 23, 1.5)
  c.roundRect(41, 9, 18, 6, 1.5)
}

const horse: Part = c => {
  c.moveTo(30, 78)
  c.bezierCurveTo(30, 67, 46, 62, 48, 49)
  c.bezierCurveTo(43, 54, 37, 55, 33, 58)
  c.bezierCurveTo(30, 61, 28, 65, 23, 64)
  c.bezierCurveTo(17, 63, 15, 57, 18, 52)
  c.bezierCurveTo(22, 45, 25, 41, 27, 34)
  c.bezierCurveTo(29, 27, 34, 22, 40, 20)
  c.lineTo(41, 9)
  c.lineTo(50, 17)
  c.bezierCurveTo(68, 20, 80, 40, 74, 78)
  c.closePath()
}

const SHAPES: Record<number, Part[]> = {
  [PAWN]: [stem(46, 7, 20), ...foot(50), ball(50, 34, 13.5), ring(45, 27, 6)],
  [KNIGHT]: [horse, ...foot(58)],
  [BISHOP]: [stem(54, 8, 21), ...foot(54), mitre, ball(50, 12.5, 5), ring(52, 31, 6.5)],
  [ROOK]: [stem(38, 14, 21), ...foot(56), battlements],
  [QUEEN]: [
    stem(50, 10, 23),
    ...foot(58),
    coronet,
    ...[ball(21, 22, 4), ball(36.5, 14, 4), ball(50, 11, 4.5), ball(63.5, 14, 4), ball(79, 22, 4)],
    ring(48, 33, 6.5),
  ],
  [KING]: [stem(51, 10, 23), ...foot(58), cross, crown, ring(49, 33, 6.5)],
}

/** Lines cut into the wood. */
const CUTS: Partial<Record<number, Part>> = {
  [KNIGHT]: c => {
    c.moveTo(52, 24)
    c.bezierCurveTo(65, 31, 69, 48, 66, 70)
    c.moveTo(23, 58)
    c.lineTo(29, 55.5)
    c.moveTo(46, 49)
    c.bezierCurveTo(48, 46, 49, 43, 49, 40)
  },
  [BISHOP]: c => {
    c.moveTo(57, 25)
    c.lineTo(50, 37)
  },
  [ROOK]: c => {
    c.moveTo(31, 31)
    c.lineTo(69, 31)
  },
  [QUEEN]: c => {
    c.moveTo(37, 43)
    c.quadraticCurveTo(50, 39, 63, 43)
  },
  [KING]: c => {
    c.moveTo(50, 34)
    c.lineTo(50, 45)
  },
}

function paintPiece(ctx: Ctx, piece: number) {
  const kind = kindOf(piece)
  const set = colorOf(piece) === WHITE ? SETS.white : SETS.black
  const each = (act: () => void) => {
    for (const part of SHAPES[kind]) {
      ctx.beginPath()
      part(ctx)
      act()
    }
  }
  ctx.lineJoin = ctx.lineCap = 'round'
  ctx.strokeStyle = set.edge
  ctx.lineWidth = 5.5
  each(() => ctx.stroke())
  ctx.fillStyle = stops(ctx.createLinearGradient(30, 10, 68, 95), { 0: set.light, 1: set.deep })
  each(() => ctx.fill())

  // The side away from the light, on the wood only.
  ctx.globalCompositeOperation = 'source-atop'
  ctx.fillStyle = stops(ctx.createLinearGradient(24, 0, 78, 0), { 0.45: 'rgba(0,0,0,0)', 1: set.shade })
  ctx.fillRect(0, 0, 100, 100)

  ctx.beginPath()
  ctx.moveTo(30, 83)
  ctx.lineTo(70, 83)
  ctx.moveTo(35, 77.5)
  ctx.lineTo(65, 77.5)
  stroke(ctx, set.line, 1.6)
  ctx.beginPath()
  CUTS[kind]?.(ctx)
  stroke(ctx, set.line, 2.6)
  if (kind === KNIGHT) {
    ctx.fillStyle = set.line
    ctx.beginPath()
    ctx.arc(36, 34, 2.8, 0, TAU)
    ctx.arc(21.5, 54, 1.4, 0, TAU)
    ctx.fill()
  }

  ctx.globalCompositeOperation = 'destination-over'
  ctx.translate(53, 91)
  ctx.scale(1, 0.22)
  ctx.fillStyle = stops(ctx.createRadialGradient(0, 0, 12, 0, 0, 40), { 0: 'rgba(0,0,0,0.5)', 1: 'rgba(0,0,0,0)' })
  ctx.fillRect(-45, -45, 90, 90)
}

/** A piece in a box of `size` pixels around the point. */
export function drawPiece(ui: Ui, piece: number, x: number, y: number, size: number) {
  ui.blit(`piece ${piece} ${size}`, x - size / 2, y - size / 2, size, size, c => {
    c.scale(size / 100, size / 100)
    c.transform(GIRTH, 0, 0, 1, 50 - 50 * GIRTH, 0)
    paintPiece(c, piece)
  })
}
