import type { Env } from '../../contract'
import { type Ctx, centreText, disc, fillBox, ring, stops, stroke } from '../../kit/basics/draw'
import { ease, lerp } from '../../kit/basics/ease'
import { cellAt, centre } from '../../kit/basics/grid'
import { GOLD } from '../../kit/table/colors'
import type { Ui } from '../../kit/table/panel'
import { drawLamplight } from '../../kit/table/room'
import { paintSlab, type Slab, woodGrain } from '../../kit/table/textures'
import { drawPiece } from './pieces'
import {
  BISHOP,
  captured,
  colOf,
  from,
  inCheck,
  KNIGHT,
  type Move,
  type Position,
  QUEEN,
  ROOK,
  rowOf,
  SQUARES,
  squareAt,
  to,
} from './rules'

const CELL = 64
const SIZE = 8 * CELL
const BOARD = { x: 144, y: 66 }
const GRID = { w: 8, h: 8, size: CELL, left: BOARD.x, top: BOARD.y }
const RIM = 14
/** Room around the frame for its shadow. */
const MARGIN = 24
const PIECE = 0.86 * CELL
const FRAME: Slab = { wood: '#5d3519', seed: 41, r: 8, shadow: [20, 6, 0.6], rim: ['rgba(255,220,170,0.3)', 2] }

export const PROMO_BOX = { x: 230, y: 240, w: 340, h: 120 }
/** The kinds on offer, as they stand in the box. */
export const PROMO_KINDS = [QUEEN, ROOK, BISHOP, KNIGHT]

/** A piece on its way; `t` from 0 to 1. */
export type Glide = { piece: number; from: number; to: number; t: number }

/** What is on show. Squares are 0 when there is none. */
type View = {
  position: Position
  legal: readonly Move[]
  last: Move | undefined
  glides: readonly Glide[]
  sel: number
  /** The board is seen from Black's side. */
  flip: boolean
  /** May the player move now? */
  active: boolean
}

export function middle(sq: number, flip: boolean) {
  const cell = 8 * rowOf(sq) + colOf(sq)
  return centre(GRID, flip ? 63 - cell : cell)
}

/** The square under a point, or 0. */
export function squareUnder(x: number, y: number, flip: boolean): number {
  const cell = cellAt(GRID, x, y)
  if (cell < 0) return 0
  const seen = flip ? 63 - cell : cell
  return squareAt(Math.floor(seen / 8), seen % 8)
}

export const drawBackground = (env: Env, ui: Ui) => drawLamplight(env, ui, '#3b3029', '#120e0c')

export function drawBoard(ui: Ui, flip: boolean) {
  const side = SIZE + 2 * (RIM + MARGIN)
  ui.blit(`board ${flip}`, BOARD.x - RIM - MARGIN, BOARD.y - RIM - MARGIN, side, side, c => {
    c.translate(MARGIN, MARGIN)
    paintFrame(c, SIZE + 2 * RIM)
    c.translate(RIM, RIM)
    paintSquares(c)
    paintNames(c, flip)
  })
}

function paintFrame(ctx: Ctx, outer: number) {
  paintSlab(ctx, { x: 0, y: 0, w: outer, h: outer }, FRAME)
  ctx.strokeStyle = 'rgba(0,0,0,0.55)'
  ctx.lineWidth = 3
  ctx.strokeRect(RIM - 1, RIM - 1, SIZE + 2, SIZE + 2)
}

function paintSquares(ctx: Ctx) {
  for (let row = 0; row < 8; row++) {
    for (let col = 0; col < 8; col++) {
      const light = (row + col) % 2 === 0
      woodGrain(ctx, col * CELL, row * CELL, CELL, CELL, light ? '#e6c797' : '#a26a3e', 200 + 9 * row + col)
    }
  }
}

function paintNames(ctx: Ctx, flip: boolean) {
  ctx.fillStyle = '#e9cfa4'
  centreText(ctx, '700 10px system-ui, sans-serif')
  for (let i = 0; i < 8; i++) {
    const at = (i + 0.5) * CELL
    ctx.fillText('abcdefgh'[flip ? 7 - i : i], at, SIZE + RIM / 2 + 0.5)
    ctx.fillText(String(flip ? i + 1 : 8 - i), -RIM / 2, at)
  }
}

export function drawPosition(ctx: Ctx, ui: Ui, view: View) {
  const { position, last, glides, sel, flip, legal, active } = view
  const tint = (sq: number, color: string) => {
    const { x, y } = middle(sq, flip)
    ctx.fillStyle = color
    ctx.fillRect(x - CELL / 2, y - CELL / 2, CELL, CELL)
  }
  if (last !== undefined) {
    tint(from(last), 'rgba(255,205,60,0.3)')
    tint(to(last), 'rgba(255,205,60,0.44)')
  }
  if (sel) tint(sel, 'rgba(70,150,255,0.5)')
  if (inCheck(position)) drawGlow(ui, middle(position.king[position.turn], flip))
  const hover = squareUnder(ui.pointerX, ui.pointerY, flip)
  if (active && !sel && legal.some(m => from(m) === hover)) {
    const { x, y } = middle(hover, flip)
    ctx.strokeStyle = 'rgba(90,170,255,0.9)'
    ctx.lineWidth = 3
    ctx.strokeRect(x - CELL / 2 + 1.5, y - CELL / 2 + 1.5, CELL - 3, CELL - 3)
  }

  for (const sq of SQUARES) {
    if (!position.b[sq] || glides.some(glide => glide.to === sq)) continue
    const { x, y } = middle(sq, flip)
    drawPiece(ui, position.b[sq], x, y - (sq === sel ? 4 : 0), PIECE)
  }
  if (active && sel) drawTargets(ctx, view)
  for (const { piece, t, ...path } of glides) {
    const a = middle(path.from, flip)
    const z = middle(path.to, flip)
    const lift = 8 * Math.sin(Math.PI * t)
    drawPiece(ui, piece, lerp(a.x, z.x, ease(t)), lerp(a.y, z.y, ease(t)) - lift, PIECE)
  }
}

function drawGlow(ui: Ui, { x, y }: { x: number; y: number }) {
  ui.blit('check', x - CELL / 2, y - CELL / 2, CELL, CELL, c => {
    c.fillStyle = stops(c.createRadialGradient(CELL / 2, CELL / 2, 6, CELL / 2, CELL / 2, 0.62 * CELL), {
      0: 'rgba(255,30,20,0.95)',
      1: 'rgba(255,30,20,0.08)',
    })
    c.fillRect(0, 0, CELL, CELL)
  })
}

/** One mark for each square, however many promotions lead there. */
function drawTargets(ctx: Ctx, { legal, sel, flip }: View) {
  const marks = new Map(legal.filter(m => from(m) === sel).map(m => [to(m), captured(m) > 0]))
  for (const [sq, takes] of marks) {
    const at = middle(sq, flip)
    if (takes) ring(ctx, at, 27, 'rgba(25,105,215,0.8)', 5)
    else disc(ctx, at.x, at.y, 9, 'rgba(25,105,215,0.7)')
  }
}

export function drawPromotion(env: Env, ui: Ui, color: number) {
  const { ctx, W, H } = env
  const { x, y, w, h } = PROMO_BOX
  ctx.fillStyle = 'rgba(0,0,0,0.55)'
  ctx.fillRect(0, 0, W, H)
  fillBox(ctx, x, y, w, h, 14, '#6d5039')
  stroke(ctx, GOLD, 2.5)
  env.text('Promote to', W / 2, y + 18, 15, '#ffe9c4')
  const pointed = ui.segHit(PROMO_BOX, 4, ui.pointerX, ui.pointerY)
  PROMO_KINDS.forEach((kind, i) => {
    const cell = w / 4
    if (i === pointed) fillBox(ctx, x + i * cell + 5, y + 32, cell - 10, h - 39, 10, 'rgba(255,213,79,0.35)')
    drawPiece(ui, color | kind, x + (i + 0.5) * cell, y + 72, 70)
  })
}
