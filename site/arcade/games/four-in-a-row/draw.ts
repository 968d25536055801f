/*
 * Paints the four-in-a-row table on an 800-pixel-wide canvas and turns grid cells into pixels and
 * back. The constants fix the grid; `colX`, `rowY` and `middle` go from cell to point, and
 * `columnAt` from a point to its column. The order of drawing is the caller's: discs have to be
 * painted before the panel, whose holes are left unpainted, and marks such as rings after it.
 */
import type { Env } from '../../contract'
import { boxPath, type Ctx, disc, fillBox, ring, shadowed, stops, upright } from '../../kit/basics/draw'
import { TAU } from '../../kit/basics/number'
import type { Ui } from '../../kit/table/panel'
import { drawWall } from '../../kit/table/room'
import { type Board, COLS, RED, ROWS, type Side, YELLOW } from './rules'

const CELL = 70
const LEFT = (800 - COLS * CELL) / 2
const TOP = 128
/**
 * Just smaller than the hole (28.7 against 29.4 pixels), so the whole rim of a resting disc stays
 * visible.
 */
const DISC = 0.41 * CELL
const HOLE = 0.42 * CELL
/** The panel in which the holes are, and the room around it for its shadow. */
const PANEL = { x: LEFT - 12, y: TOP - 8, w: COLS * CELL + 24, h: ROWS * CELL + 20 }
/**
 * Has to hold what sticks out of the panel: the feet reach 8 pixels past its sides and 14 below
 * it, and the shadow goes further.
 */
const MARGIN = 24

/** A disc waits here before it falls. */
export const HAND_Y = TOP - 0.55 * CELL

const SHADES = {
  [RED]: { light: '#ff8f85', body: '#e53935', deep: '#a01714', ring: 'rgba(110,8,8,0.45)' },
  [YELLOW]: { light: '#fff2a0', body: '#fbc02d', deep: '#c98a06', ring: 'rgba(140,90,0,0.45)' },
}

export const colX = (col: number) => LEFT + (col + 0.5) * CELL
export const rowY = (row: number) => TOP + (row + 0.5) * CELL
/**
 * Cell 38 is column 3 of row 5, so its middle is at x = 155 + 3.5 · 70 = 400 and y = 128 + 5.5 ·
 * 70 = 513.
 */
export const middle = (cell: number) => ({ x: colX(cell % COLS), y: rowY(Math.floor(cell / COLS)) })

/** The column under a point, or −1. */
export function columnAt(x: number): number {
  const col = Math.floor((x - LEFT) / CELL)
  return col >= 0 && col < COLS ? col : -1
}

export function drawBackground(env: Env, ui: Ui) {
  drawWall(env, ui, '#1d2a48', '#0b101d', c => {
    c.fillStyle = 'rgba(255,255,255,0.4)'
    c.font = '700 13px system-ui, sans-serif'
    c.textAlign = 'center'
    for (let col = 0; col < COLS; col++) c.fillText(String(col + 1), colX(col), PANEL.y + PANEL.h + 13)
  })
}

export function drawDisc(ui: Ui, side: Side, x: number, y: number, r = DISC) {
  const half = Math.ceil(r) + 1
  // The name holds both side and radius, so discs of different looks never share one.
  ui.blit(`disc ${side} ${r}`, x - half, y - half, 2 * half, 2 * half, c => {
    c.translate(half, half)
    paintDisc(c, side, r)
  })
}

function paintDisc(ctx: Ctx, side: Side, r: number) {
  const { light, body, deep, ring } = SHADES[side]
  const fill = stops(ctx.createRadialGradient(-0.35 * r, -0.4 * r, 0.1 * r, 0, 0, r), { 0: light, 0.5: body, 1: deep })
  const circle = (radius: number, from = 0, to = TAU) => {
    ctx.beginPath()
    ctx.arc(0, 0, radius, from, to)
  }
  ctx.fillStyle = fill
  circle(r)
  ctx.fill()
  ctx.lineWidth = 0.09 * r
  ctx.strokeStyle = ring
  circle(0.68 * r)
  ctx.stroke()
  // The lower side of the groove catches the light.
  ctx.lineWidth = 0.05 * r
  ctx.strokeStyle = 'rgba(255,255,255,0.3)'
  // Canvas angles run clockwise from the right, so 0.05 to 0.45 of a turn is the lower arc; the
  // glint below, 0.56 to 0.7, lies at the upper left, where the gradient is lightest too.
  circle(0.75 * r, 0.05 * TAU, 0.45 * TAU)
  ctx.stroke()
  ctx.lineCap = 'round'
  ctx.lineWidth = 0.1 * r
  ctx.strokeStyle = 'rgba(255,255,255,0.65)'
  circle(0.84 * r, 0.56 * TAU, 0.7 * TAU)
  ctx.stroke()
}

/** The column under the pointer, the disc waiting above it and the place where it would land. */
export function drawAim(ctx: Ctx, ui: Ui, side: Side, col: number, row: number, clock: number) {
  const x = colX(col)
  ctx.save()
  ctx.fillStyle = 'rgba(255,255,255,0.09)'
  ctx.fillRect(x - CELL / 2, TOP, CELL, ROWS * CELL)
  ctx.globalAlpha = 0.85
  // The waiting disc bobs 3 pixels up and down around `HAND_Y`.
  drawDisc(ui, side, x, HAND_Y + 3 * Math.sin(5 * clock), 0.4 * CELL)
  ctx.globalAlpha = 1
  ctx.setLineDash([5, 5])
  ring(ctx, { x, y: rowY(row) }, 0.36 * CELL, SHADES[side].light, 3)
  ctx.restore()
}

export function drawDiscs(ui: Ui, board: Board) {
  board.forEach((side, cell) => {
    const { x, y } = middle(cell)
    if (side) drawDisc(ui, side as Side, x, y)
  })
}

/** The panel stands in front of the discs: they show through its holes. */
export function drawPanel(ui: Ui) {
  const { x, y, w, h } = PANEL
  ui.blit('panel', x - MARGIN, y - MARGIN, w + 2 * MARGIN, h + 2 * MARGIN, c => {
    c.translate(MARGIN, MARGIN)
    paintPanel(c, w, h)
  })
}

function paintPanel(ctx: Ctx, w: number, h: number) {
  const blue = upright(ctx, 0, h, '#3d82f2', '#1746a6')
  // `middle` counts from the canvas corner, but the panel is painted from its own: cell 0 at (190,
  // 163) becomes (47, 43).
  const holes = Array.from({ length: COLS * ROWS }, (_, cell) => {
    const { x, y } = middle(cell)
    return [x - PANEL.x, y - PANEL.y]
  })

  // Two feet, half under the panel.
  ctx.fillStyle = '#123780'
  for (const x of [-8, w - 34]) {
    fillBox(ctx, x, h - 24, 42, 38, 8)
  }

  const body = () => {
    boxPath(ctx, 0, 0, w, h, 14)
    for (const [x, y] of holes) {
      // Without this move, a straight line would join each hole to the outline before it.
      ctx.moveTo(x + HOLE, y)
      ctx.arc(x, y, HOLE, 0, TAU, true)
    }
  }
  shadowed(ctx, 16, 6, 0.5, () => {
    ctx.fillStyle = blue
    body()
    // By the even-odd rule a point inside both the outline and a circle stays unfilled, which
    // makes the holes.
    ctx.fill('evenodd')
  })

  ctx.lineWidth = 3
  for (const [x, y] of holes) {
    ctx.strokeStyle = 'rgba(4,16,54,0.6)'
    ctx.beginPath()
    // Dark upper and light lower edges make the holes look sunken.
    ctx.arc(x, y, HOLE + 1, TAU / 2, TAU)
    ctx.stroke()
    ctx.strokeStyle = 'rgba(170,205,255,0.5)'
    ctx.beginPath()
    ctx.arc(x, y, HOLE + 1, 0, TAU / 2)
    ctx.stroke()
  }
  fillBox(ctx, 10, 2.5, w - 20, 3, 1.5, 'rgba(255,255,255,0.28)')
}

export function drawLast(ctx: Ctx, cell: number) {
  const { x, y } = middle(cell)
  disc(ctx, x, y, 5, '#fff')
}

/** Pulsing rings around the winning discs, `t` seconds after the last of them landed. */
export function drawWin(ctx: Ctx, line: readonly number[], t: number) {
  // Swings between 0 and 1, so the rings grow from 21 to 24 pixels as they brighten.
  const pulse = 0.5 + 0.5 * Math.sin(8 * t)
  const white = `rgba(255,255,255,${0.6 + 0.4 * pulse})`
  for (const cell of line) ring(ctx, middle(cell), 0.3 * CELL + 3 * pulse, white, 5)
}
