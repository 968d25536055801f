/** Where everything stands. The board is the same from every side: each seat's part is the first one's, turned. */
import type { Point } from '../../kit/basics/geometry'
import { absOf, HOME, LAST } from './rules'

/** The side of a cell; the board has 15 by 15 of them. */
export const CELL = 36
export const MIDDLE = 300
export const EDGE = MIDDLE - 7.5 * CELL

/** The middle of the cell in that column and row, after a quarter turn clockwise for every seat before this one. */
export function cellAt(column: number, row: number, seat = 0): Point {
  let [x, y] = [column - 7, row - 7]
  for (let turns = 0; turns < seat; turns++) [x, y] = [-y, x]
  return { x: MIDDLE + CELL * x, y: MIDDLE + CELL * y }
}

/** From seat 0's start square to the one before seat 1's. */
const QUARTER = [
  [1, 6],
  [2, 6],
  [3, 6],
  [4, 6],
  [5, 6],
  [6, 5],
  [6, 4],
  [6, 3],
  [6, 2],
  [6, 1],
  [6, 0],
  [7, 0],
  [8, 0],
]
export const TRACK = [0, 1, 2, 3].flatMap(seat => QUARTER.map(([column, row]) => cellAt(column, row, seat)))

/** Two by two around a point, `gap` pixels apart: token 0 upper left, 1 upper right. */
const inSquare = ({ x, y }: Point, i: number, gap: number): Point => ({
  x: x + ((i % 2) - 0.5) * gap,
  y: y + (Math.floor(i / 2) - 0.5) * gap,
})

export const yardAt = (seat: number) => cellAt(2.5, 2.5, seat)
export const slotAt = (seat: number, i: number) => inSquare(yardAt(seat), i, 2.2 * CELL)

/** Where token i of the seat stands when it is at that place. */
export function tokenAt(seat: number, place: number, i: number): Point {
  if (place < 0) return slotAt(seat, i)
  if (place <= LAST) return TRACK[absOf(seat, place)]
  if (place < HOME) return cellAt(place - LAST, 7, seat)
  return inSquare(cellAt(6.1, 7, seat), i, 12)
}
