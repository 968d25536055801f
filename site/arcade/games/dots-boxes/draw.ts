import type { Env } from '../../contract'
import { type Ctx, centreText, fillBox, line, shade, shadowed } from '../../kit/basics/draw'
import { ease } from '../../kit/basics/ease'
import { TAU } from '../../kit/basics/number'
import type { Ui } from '../../kit/table/panel'
import { drawWall } from '../../kit/table/room'
import { allMoves, BLUE, closes, type Grid, ORANGE, type Sheet } from './rules'

export const COLORS = { [BLUE]: '#4fc3f7', [ORANGE]: '#ff8a65' }
/** The grid lies in the middle of this band, its boxes as large as fit, up to a limit. */
const BAND = { y: 70, h: 470 }
const WIDEST = 440
const LARGEST = 86
/** The paper reaches so far beyond the outer dots. */
const PAPER = 30
/** From one ruled line of the paper to the next. */
const RULED = 18
/** Room around the paper for its shadow. */
const MARGIN = 20
/** A line is hit within this share of a box. */
const REACH = 0.38
/** Seconds in which a line is drawn and a box is filled. */
const LINE_TIME = 1 / 6
const BOX_TIME = 0.25
const HAND = '"Comic Sans MS", "Segoe Print", "Bradley Hand", cursive'

export function place({ n }: Grid) {
  const size = Math.min(LARGEST, Math.floor(WIDEST / n))
  return { size, x: (800 - n * size) / 2, y: BAND.y + (BAND.h - n * size) / 2 }
}

/** The middle of a box. */
export function middle(grid: Grid, box: number) {
  const { size, x, y } = place(grid)
  return { x: x + ((box % grid.n) + 0.5) * size, y: y + (Math.floor(box / grid.n) + 0.5) * size }
}

/** The middle of a line, and whether it is a horizontal one. */
function lineMiddle(grid: Grid, line: number) {
  const { size } = place(grid)
  const level = line < grid.lines / 2
  const box = grid.boxes[line][0]
  const side = grid.edges[box].indexOf(line)
  const { x, y } = middle(grid, box)
  return level ? { level, x, y: y + (side - 0.5) * size } : { level, x: x + (side - 2.5) * size, y }
}

/** The open line that a press here draws. */
export function lineAt(sheet: Sheet, px: number, py: number): number | undefined {
  const { size } = place(sheet.grid)
  let nearest = REACH * size
  let found: number | undefined
  for (const line of allMoves(sheet)) {
    const { level, x, y } = lineMiddle(sheet.grid, line)
    const [along, off] = level ? [px - x, py - y] : [py - y, px - x]
    if (Math.abs(along) > size / 2 || Math.abs(off) >= nearest) continue
    nearest = Math.abs(off)
    found = line
  }
  return found
}

export const drawBackground = (env: Env, ui: Ui) => drawWall(env, ui, '#2a3044', '#10131d')

/** The paper with a guide for every line; the dots lie over the lines. */
export function drawPaper(ui: Ui, grid: Grid) {
  const { size, x, y } = place(grid)
  const side = grid.n * size + 2 * PAPER
  const outer = side + 2 * MARGIN
  ui.blit(`paper ${grid.n}`, x - PAPER - MARGIN, y - PAPER - MARGIN, outer, outer, c => {
    c.translate(MARGIN, MARGIN)
    paintPaper(c, side)
    c.translate(PAPER, PAPER)
    c.strokeStyle = 'rgba(70,80,110,0.2)'
    c.lineWidth = 2
    c.beginPath()
    for (let i = 0; i <= grid.n; i++) {
      c.moveTo(0, i * size)
      c.lineTo(grid.n * size, i * size)
      c.moveTo(i * size, 0)
      c.lineTo(i * size, grid.n * size)
    }
    c.stroke()
  })
}

function paintPaper(ctx: Ctx, side: number) {
  shadowed(ctx, 14, 4, 0.5, () => {
    fillBox(ctx, 0, 0, side, side, 6, '#fbf7ea')
  })
  ctx.lineWidth = 1
  ctx.strokeStyle = 'rgba(90,140,200,0.24)'
  ctx.beginPath()
  for (let y = RULED; y < side; y += RULED) {
    ctx.moveTo(0, y + 0.5)
    ctx.lineTo(side, y + 0.5)
  }
  ctx.stroke()
  line(ctx, 'rgba(225,70,80,0.5)', 1, 20.5, 0, 20.5, side)
}

type View = {
  sheet: Sheet
  last: number | undefined
  /** The clock times at which lines were drawn and boxes taken. */
  lineT: readonly number[]
  boxT: readonly number[]
  clock: number
  labels: Record<number, string>
  /** The line that a press would draw now, and its colour. */
  hover: number | undefined
  ink: string
}

export function drawSheet(ctx: Ctx, view: View) {
  const { sheet, last, lineT, clock, hover, ink } = view
  const { grid, drawn } = sheet
  const { size } = place(grid)
  drawBoxes(ctx, view)
  ctx.save()
  ctx.lineCap = 'round'
  const drawLine = (edge: number, width: number, color: string, part = 1) => {
    const { level, x, y } = lineMiddle(grid, edge)
    const dx = level ? (part * size) / 2 : 0
    const dy = level ? 0 : (part * size) / 2
    line(ctx, color, width, x - dx, y - dy, x + dx, y + dy)
  }
  drawn.forEach((side, edge) => {
    const part = Math.min(1, (clock - lineT[edge]) / LINE_TIME)
    if (side) drawLine(edge, 6, COLORS[side as 1 | 2], part)
    if (edge === last) drawLine(edge, 1.5, '#fff', part)
  })
  if (hover !== undefined) {
    ctx.globalAlpha = 0.55
    drawLine(hover, 6, ink)
  }
  ctx.restore()
  drawDots(ctx, grid)
}

function drawBoxes(ctx: Ctx, { sheet, boxT, clock, labels, hover }: View) {
  const { grid, owner } = sheet
  const { size } = place(grid)
  const square = (box: number, side: number, color: string) => {
    const { x, y } = middle(grid, box)
    fillBox(ctx, x - side / 2, y - side / 2, side, side, 6, color)
  }
  if (hover !== undefined) for (const box of closes(sheet, hover)) square(box, size - 10, 'rgba(70,200,90,0.35)')
  owner.forEach((side, box) => {
    if (!side) return
    const color = COLORS[side as 1 | 2]
    const k = ease((clock - boxT[box]) / BOX_TIME)
    const { x, y } = middle(grid, box)
    ctx.save()
    ctx.globalAlpha = 0.45
    square(box, k * (size - 10), color)
    ctx.globalAlpha = 1
    ctx.translate(x, y)
    ctx.rotate(0.6 * (1 - k))
    ctx.scale(0.5 + 0.5 * k, 0.5 + 0.5 * k)
    ctx.fillStyle = shade(color, -95)
    centreText(ctx, `700 ${labels[side].length > 1 ? 0.3 * size : 0.5 * size}px ${HAND}`)
    ctx.fillText(labels[side], 0, 2)
    ctx.restore()
  })
}

function drawDots(ctx: Ctx, grid: Grid) {
  const { size, x, y } = place(grid)
  ctx.fillStyle = '#2b3144'
  ctx.beginPath()
  for (let row = 0; row <= grid.n; row++) {
    for (let col = 0; col <= grid.n; col++) {
      ctx.moveTo(x + col * size + 6, y + row * size)
      ctx.arc(x + col * size, y + row * size, 6, 0, TAU)
    }
  }
  ctx.fill()
}
