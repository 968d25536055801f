/** Where a board of square cells lies on the canvas. Cells are numbered row by row from the top left. */
import type { Point, Rect } from './geometry'
import { clamp } from './number'

export type Grid = {
  /** Columns and rows. */
  w: number
  h: number
  /** Side of a cell, and the corner of the board. */
  size: number
  left: number
  top: number
}

/** The largest board of whole pixels a cell that fits the area, in its middle; a cell is at most `most` pixels wide. */
export function fitGrid(w: number, h: number, area: Rect, most = Infinity): Grid {
  const size = Math.floor(Math.min(area.w / w, area.h / h, most))
  const margin = (room: number, cells: number) => Math.floor((room - size * cells) / 2)
  return { w, h, size, left: area.x + margin(area.w, w), top: area.y + margin(area.h, h) }
}

/** The top left corner of a cell. */
export function corner({ w, size, left, top }: Grid, cell: number): Point {
  return { x: left + (cell % w) * size, y: top + Math.floor(cell / w) * size }
}

export function centre(grid: Grid, cell: number): Point {
  const { x, y } = corner(grid, cell)
  return { x: x + grid.size / 2, y: y + grid.size / 2 }
}

/** The cell under a point; −1 beside the board. */
export function cellAt({ w, h, size, left, top }: Grid, x: number, y: number): number {
  const column = Math.floor((x - left) / size)
  const row = Math.floor((y - top) / size)
  return column >= 0 && column < w && row >= 0 && row < h ? row * w + column : -1
}

/** Moves a cursor by one step; it stops at the edges of the board. */
export function moveCursor({ w, h }: Pick<Grid, 'w' | 'h'>, cell: number, { x, y }: Point): number {
  return clamp((cell % w) + x, 0, w - 1) + w * clamp(Math.floor(cell / w) + y, 0, h - 1)
}
