/** The grid on which bikes leave their walls. */
import type { Helpers } from '../../contract'
import type { Point } from '../../kit/basics/geometry'
import { type Dir, DOWN, LEFT, RIGHT, UP } from '../../kit/play/steer'

export const COLS = 80
export const ROWS = 60
export const OBSTACLE = 9

export type Chance = Pick<Helpers, 'rand' | 'randInt'>

/** A byte for each cell, row by row: 0 is empty, 1 to 4 the wall of that bike, 9 an obstacle. */
export type Grid = Uint8Array
export const newGrid = (): Grid => new Uint8Array(COLS * ROWS)

export const cellAt = (x: number, y: number) => y * COLS + x
export const inside = (x: number, y: number) => x >= 0 && x < COLS && y >= 0 && y < ROWS
export const free = (grid: Grid, x: number, y: number) => inside(x, y) && !grid[cellAt(x, y)]

export const ahead = ({ x, y }: Point, dir: Dir): Point => ({ x: x + dir.x, y: y + dir.y })

const WAYS = [UP, RIGHT, DOWN, LEFT]
/** The direction after that many quarter turns to the right. */
export const turned = (dir: Dir, quarters: number): Dir => WAYS[(WAYS.indexOf(dir) + quarters + 4) % 4]

/** Which cells the running fill has visited: those that carry its number. */
const seen = new Uint32Array(COLS * ROWS)
let fill = 0

/** How many free cells are connected to this one, itself included; counts no further than `limit`. */
export function flood(grid: Grid, { x, y }: Point, limit: number): number {
  if (!free(grid, x, y)) return 0
  fill++
  const open = [cellAt(x, y)]
  seen[open[0]] = fill
  let count = 0
  const visit = (cell: number) => {
    if (grid[cell] || seen[cell] === fill) return
    seen[cell] = fill
    open.push(cell)
  }
  while (open.length && count < limit) {
    const cell = open.pop()!
    count++
    const column = cell % COLS
    if (column < COLS - 1) visit(cell + 1)
    if (column > 0) visit(cell - 1)
    if (cell < COLS * (ROWS - 1)) visit(cell + COLS)
    if (cell >= COLS) visit(cell - COLS)
  }
  return count
}
