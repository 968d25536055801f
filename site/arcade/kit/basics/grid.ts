/** Where a board of square cells lies on the canvas. Cells are numbered row by row from the top left. */
import type { Point, Rect } from './geometry'
import { clamp } from './number'

export type Grid = {
  /** Columns and rows. */
  w: number
  h: number
  /** Side of a cell, and the corner of the board. */
  cs: number
  ox: number
  oy: number
}

/** The largest board of whole pixels a cell that fits the area, in its middle; a cell is at most `most` pixels wide. */
export function fitGrid(w: number, h: number, area: Rect, most = Infinity): Grid {
  const cs = Math.floor(Math.min(area.w / w, area.h / h, most))
  const margin = (room: number, cells: number) => Math.floor((room - cs * cells) / 2)
  return { w, h, cs, ox: area.x + margin(area.w, w), oy: area.y + margin(area.h, h) }
}

/** The top left corner of a cell. */
export function corner({ w, cs, ox, oy }: Grid, cell: number): Point {
  return { x: ox + (cell % w) * cs, y: oy + Math.floor(cell / w) * cs }
}

export function centre(grid: Grid, cell: number): Point {
  const { x, y } = corner(grid, cell)
  return { x: x + grid.cs / 2, y: y + grid.cs / 2 }
}

/** The cell under a point; −1 beside the board. */
export function cellAt({ w, h, cs, ox, oy }: Grid, x: number, y: number): number {
  const column = Math.floor((x - ox) / cs)
  const row = Math.floor((y - oy) / cs)
  return column >= 0 && column < w && row >= 0 && row < h ? row * w + column : -1
}

/** Moves a cursor by one step; it stops at the edges of the board. */
export function moveCursor({ w, h }: Pick<Grid, 'w' | 'h'>, cell: number, { x, y }: Point): number {
  return clamp((cell % w) + x, 0, w - 1) + w * clamp(Math.floor(cell / w) + y, 0, h - 1)
}
