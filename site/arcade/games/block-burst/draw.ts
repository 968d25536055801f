import type { Env } from '../../contract'
import { boxPath, type Ctx, fillBox, painted, paste, stroke, upright, wash } from '../../kit/basics/draw'
import { lerp } from '../../kit/basics/ease'
import type { Point } from '../../kit/basics/geometry'
import { textIn } from '../../kit/basics/text'
import { stamp } from '../../kit/paint/stamp'
import { closing } from '../../kit/play/pace'
import { type Block, type Board, COLS, type Game, ROWS, worthOf } from './rules'

/** The main and the dark shade of each colour. */
export const PAL: readonly (readonly [main: string, dark: string])[] = [
  ['#ff6b6b', '#c0392b'],
  ['#4dabf7', '#1c6fb8'],
  ['#51cf66', '#2b8a3e'],
  ['#ffd43b', '#d4a20b'],
  ['#cc5de8', '#862e9c'],
]
export const PINK = '#fd79a8'
export const YELLOW = '#ffe066'

/** Pixels a cell, and the board's corner. */
const CELL = 44
const BX = 70
const BY = 92

/** Column and row, counted from the bottom, under a point. */
export function cellAt(x: number, y: number): Point {
  return { x: Math.floor((x - BX) / CELL), y: ROWS - 1 - Math.floor((y - BY) / CELL) }
}

/** The middle of a place on the board. */
export function centre({ x, y }: Point): Point {
  return { x: BX + (x + 0.5) * CELL, y: BY + (ROWS - 0.5 - y) * CELL }
}

/** Lets the blocks slide and fall to their places. */
export function settle(board: Board, dt: number) {
  const near = closing(12, dt)
  board.forEach((column, x) => {
    column.forEach((block, row) => {
      const above = block.y - row
      block.x = lerp(block.x, x, near)
      block.y = above > 0 ? Math.max(row, block.y - (6 + 6 * above) * dt) : lerp(block.y, row, near)
      block.size = Math.min(1, block.size + 3 * dt)
    })
  })
}

export function drawBackground(ctx: Ctx) {
  paste(ctx, backdrop(), 0, 0)
}

export function drawBoard(ctx: Ctx, { board }: Game, hovered: readonly Block[], t: number) {
  fillBox(ctx, BX - 8, BY - 8, COLS * CELL + 16, ROWS * CELL + 16, 12, 'rgba(12,4,12,0.6)')
  for (const column of board) for (const block of column) if (!hovered.includes(block)) drawBlock(ctx, block, 0)
  // On top, so that no neighbour covers an outline.
  for (const block of hovered) {
    const lift = 2 + Math.sin(10 * t)
    drawBlock(ctx, block, lift)
    const { x, y } = centre(block)
    boxPath(ctx, x - CELL / 2 + 2, y - lift - CELL / 2 + 2, CELL - 4, CELL - 4, 8)
    stroke(ctx, '#fff', 3)
  }
}

function drawBlock(ctx: Ctx, block: Block, lift: number) {
  const { x, y } = centre(block)
  const paint = (at: Point) =>
    stamp(ctx, `block ${block.color}`, CELL, CELL, c => paintBlock(c, block.color), at.x, at.y)
  if (block.size === 1) return paint({ x, y: y - lift })
  ctx.save()
  ctx.translate(x, y - lift)
  ctx.scale(block.size, block.size)
  paint({ x: 0, y: 0 })
  ctx.restore()
}

function paintBlock(ctx: Ctx, color: number) {
  const edge = CELL / 2 - 2
  fillBox(ctx, -edge, -edge, 2 * edge, 2 * edge, 8, upright(ctx, -edge, edge, ...PAL[color]))
  fillBox(ctx, 5 - edge, 4 - edge, 2 * edge - 10, 7, 3.5, 'rgba(255,255,255,0.34)')
  boxPath(ctx, 0.75 - edge, 0.75 - edge, 2 * edge - 1.5, 2 * edge - 1.5, 7.5)
  stroke(ctx, 'rgba(0,0,0,0.18)', 1.5)
}

export function drawBar(env: Env, mode: string, score: number, group: number) {
  const { ctx, text } = env
  fillBox(ctx, 70, 18, 660, 50, 12, 'rgba(12,4,12,0.6)')
  text(mode, 88, 43, 18, PINK, 'left')
  textIn(env, 104, `Score ${score}`, 220, 43, 18, '#fff', 'left')
  if (group) textIn(env, 172, `${group} blocks → +${worthOf(group)}`, 330, 43, 15, YELLOW, 'left')
}

/** The colours of a difficulty, centred on the point. */
export function drawSwatches(ctx: Ctx, count: number, x: number, y: number) {
  for (let i = 0; i < count; i++) fillBox(ctx, x - 8 * count + 16 * i + 2, y - 4, 12, 8, 3, PAL[i][0])
}

const backdrop = painted(800, 600, ctx => {
  wash(ctx, '#3a1a33', '#150812')
})
