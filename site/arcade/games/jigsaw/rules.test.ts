import { expect, it } from 'vitest'
import { dice } from '../../kit/basics/random'
import { BOARD, bonus, drop, isDone, lift, MODES, move, newPuzzle } from './rules'

it('cuts every seam into a knob and its hole, and the border straight', () => {
  MODES.forEach(({ columns, rows }, mode) => {
    const { pieces } = newPuzzle(mode, dice(mode + 1))
    const sidesAt = (column: number, row: number) =>
      pieces.find(piece => piece.column === column && piece.row === row)?.sides ?? [0, 0, 0, 0]
    expect(pieces).toHaveLength(columns * rows)
    for (const { column, row, sides } of pieces) {
      const [right, below] = [sidesAt(column + 1, row), sidesAt(column, row + 1)]
      expect([sides[1] + right[3], sides[2] + below[0]]).toEqual([0, 0])
      expect(sides.map(Math.abs)).toEqual([row > 0, column < columns - 1, row < rows - 1, column > 0].map(Number))
    }
  })
})

it.each([
  [0, 26, 27],
  [1, 17, 18],
  [2, 15, 16],
])('snaps size %i at %i pixels from home, not at %i', (mode, near, far) => {
  const puzzle = newPuzzle(mode, dice(1))
  const piece = puzzle.pieces[3]
  const { x, y } = piece.home
  move(puzzle, piece, x, y + far)
  expect(drop(puzzle, piece)).toBe(false)
  move(puzzle, piece, x + near, y)
  expect(drop(puzzle, piece)).toBe(true)
  expect(piece).toMatchObject({ x, y, locked: true })
  expect(puzzle.pieces[0]).toBe(piece)
})

it('lifts the topmost loose piece and leaves placed ones alone', () => {
  const puzzle = newPuzzle(1, dice(2))
  const [low, high, placed] = puzzle.pieces
  for (const piece of puzzle.pieces) move(puzzle, piece, 0, 0)
  const { x, y } = placed.home
  for (const piece of [low, high, placed]) move(puzzle, piece, x, y)
  drop(puzzle, placed)
  expect([lift(puzzle, x + 40, y + 40), puzzle.pieces.at(-1)]).toEqual([high, high])
  move(puzzle, high, 700, 500)
  move(puzzle, low, 700, 500)
  expect(lift(puzzle, x + 40, y + 40)).toBeUndefined()
})

it('is done when all pieces are home', () => {
  const puzzle = newPuzzle(2, dice(3))
  for (const piece of [...puzzle.pieces]) {
    expect(isDone(puzzle)).toBe(false)
    move(puzzle, piece, piece.home.x, piece.home.y)
    drop(puzzle, piece)
  }
  expect(isDone(puzzle)).toBe(true)
})

it('scatters small pieces beside the board', () => {
  const { pieces, w, h } = newPuzzle(2, dice(4))
  const over = pieces.filter(
    ({ x, y }) => x + w > BOARD.x && x < BOARD.x + BOARD.w && y + h > BOARD.y && y < BOARD.y + BOARD.h,
  )
  expect(over).toEqual([])
})

it('pays for speed, and more for more pieces', () => {
  const at = (mode: number, time: number) => bonus({ ...newPuzzle(mode, dice(1)), time })
  expect([at(0, 120), at(1, 120), at(2, 120), at(0, 900)]).toEqual([120, 568, 1016, 50])
})
