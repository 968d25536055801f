import type { Env } from '../../contract'
import { boxPath, type Ctx, fillBox, stops, stroke } from '../../kit/basics/draw'
import { ease, lerp } from '../../kit/basics/ease'
import { cellAt, centre } from '../../kit/basics/grid'
import { TAU } from '../../kit/basics/number'
import type { Ui } from '../../kit/table/panel'
import { drawWall } from '../../kit/table/room'
import { paintSlab, type Slab } from '../../kit/table/textures'
import type { Board, Line, Mark } from './rules'

const CELL = 136
const SIZE = 3 * CELL
const BOARD = { x: (800 - SIZE) / 2, y: 84 }
const GRID = { w: 3, h: 3, size: CELL, left: BOARD.x, top: BOARD.y }
const RIM = 22
/** Room around the frame for its shadow. */
const MARGIN = 24
const PAPER_INSET = 14
const FRAME: Slab = { wood: '#8a5628', seed: 21, r: 16, shadow: [20, 8, 0.55], rim: ['rgba(255,225,170,0.35)', 3] }

export const INK: Record<Mark, string> = { X: '#3aa7e8', O: '#ff7a50' }
/** Seconds in which a new mark is drawn. */
const STROKE_TIME = 0.25

export const middle = (cell: number) => centre(GRID, cell)

/** The cell under a point, or −1. */
export const cellUnder = (x: number, y: number) => cellAt(GRID, x, y)

export const drawBackground = (env: Env, ui: Ui) => drawWall(env, ui, '#22304a', '#10151f')

export function drawSheet(ui: Ui) {
  const side = SIZE + 2 * (RIM + MARGIN)
  ui.blit('frame', BOARD.x - RIM - MARGIN, BOARD.y - RIM - MARGIN, side, side, c => {
    c.translate(MARGIN, MARGIN)
    paintFrame(c, SIZE + 2 * RIM)
    c.translate(RIM, RIM)
    paintGrid(c)
  })
}

function paintFrame(ctx: Ctx, outer: number) {
  paintSlab(ctx, { x: 0, y: 0, w: outer, h: outer }, FRAME)
  const sheet = outer - 2 * PAPER_INSET
  ctx.save()
  ctx.translate(PAPER_INSET, PAPER_INSET)
  fillBox(
    ctx,
    0,
    0,
    sheet,
    sheet,
    5,
    stops(ctx.createLinearGradient(0, 0, sheet, sheet), { 0: '#fdf8e9', 1: '#eee2c4' }),
  )
  ctx.clip()
  ctx.fillStyle = 'rgba(80,130,190,0.2)'
  for (let y = 22; y < sheet; y += 22) ctx.fillRect(0, y, sheet, 1)
  // The frame's edge throws its shadow on the sheet.
  ctx.strokeStyle = 'rgba(70,40,10,0.05)'
  for (let width = 2; width <= 20; width += 2) {
    ctx.lineWidth = width
    boxPath(ctx, 0, 0, sheet, sheet, 5)
    ctx.stroke()
  }
  ctx.restore()
}

function paintGrid(ctx: Ctx) {
  ctx.strokeStyle = '#4a5568'
  ctx.lineWidth = 7
  ctx.lineCap = 'round'
  for (const [i, slant] of [
    [1, 3],
    [2, -3],
  ]) {
    ctx.beginPath()
    ctx.moveTo(i * CELL - slant, 8)
    ctx.lineTo(i * CELL + slant, SIZE - 8)
    ctx.moveTo(8, i * CELL + slant)
    ctx.lineTo(SIZE - 8, i * CELL - slant)
    ctx.stroke()
  }
}

/** `drawn` from 0 to 1: how much of the mark is on the paper yet. */
export function drawMark(ctx: Ctx, mark: Mark, x: number, y: number, size = 1, drawn = 1) {
  const r = 0.28 * CELL * size
  const path = () => {
    ctx.beginPath()
    if (mark === 'O') ctx.arc(0, 0, r, -TAU / 4, -TAU / 4 + TAU * drawn)
    else {
      const first = Math.min(1, 2 * drawn)
      ctx.moveTo(-r, -r)
      ctx.lineTo(lerp(-r, r, first), lerp(-r, r, first))
      if (drawn > 0.5) {
        const second = 2 * drawn - 1
        ctx.moveTo(r, -r)
        ctx.lineTo(lerp(r, -r, second), lerp(-r, r, second))
      }
    }
    ctx.stroke()
  }
  ctx.save()
  ctx.lineWidth = 15 * size
  ctx.lineCap = 'round'
  ctx.translate(x + 3 * size, y + 5 * size)
  ctx.strokeStyle = 'rgba(0,0,0,0.35)'
  path()
  ctx.translate(-3 * size, -5 * size)
  ctx.strokeStyle = INK[mark]
  path()
  ctx.restore()
}

/** `ages`: seconds since each mark was placed. */
export function drawMarks(ctx: Ctx, board: Board, ages: number[]) {
  board.forEach((mark, cell) => {
    const { x, y } = middle(cell)
    if (mark) drawMark(ctx, mark, x, y, 1, Math.min(1, ages[cell] / STROKE_TIME))
  })
}

export function drawHint(ctx: Ctx, mark: Mark, cell: number) {
  const { x, y } = middle(cell)
  ctx.save()
  ctx.globalAlpha = 0.22
  drawMark(ctx, mark, x, y)
  ctx.restore()
}

/** The gold stroke through a finished row, `t` seconds after it was finished. */
export function drawWinLine(ctx: Ctx, line: Line, t: number) {
  const a = middle(line[0])
  const z = middle(line[2])
  const along = (f: number) => [lerp(a.x, z.x, f), lerp(a.y, z.y, f)] as const
  ctx.save()
  ctx.lineCap = 'round'
  ctx.beginPath()
  ctx.moveTo(...along(-0.2))
  ctx.lineTo(...along(-0.2 + 1.4 * ease(3 * t)))
  for (const [width, color] of [
    [30, 'rgba(255,200,60,0.14)'],
    [21, 'rgba(255,200,60,0.25)'],
    [12, '#ffc93c'],
    [4, 'rgba(255,255,255,0.55)'],
  ] as const) {
    stroke(ctx, color, width)
  }
  ctx.restore()
}
