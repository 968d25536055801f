import type { Helpers } from '../../contract'
import { apart, inside, type Point, type Rect } from '../../kit/basics/geometry'
import { clamp } from '../../kit/basics/number'

export const MODES = [
  { name: 'Easy', columns: 4, rows: 3 },
  { name: 'Medium', columns: 6, rows: 4 },
  { name: 'Hard', columns: 8, rows: 6 },
]
export const piecesOf = (mode: number) => MODES[mode].columns * MODES[mode].rows

const TABLE = { w: 800, h: 600 }
/** Where the picture belongs on the table. */
export const BOARD: Rect = { x: 160, y: 120, w: 480, h: 360 }

/** How a side of a piece is cut: straight, with a knob, or with the hole for its neighbour's. */
export type Side = 0 | 1 | -1

export type Piece = {
  column: number
  row: number
  /** Clockwise from the top. */
  sides: [top: Side, right: Side, bottom: Side, left: Side]
  /** The corner of its cell, without the knobs: where it lies and where it belongs. */
  x: number
  y: number
  home: Point
  locked: boolean
}

export type Puzzle = {
  mode: number
  /** Size of a cell, and the room that a knob needs around it. */
  w: number
  h: number
  m: number
  /** In the order in which they lie on each other, the lowest first. */
  pieces: Piece[]
  placed: number
  time: number
}

type Chance = Pick<Helpers, 'rand' | 'shuffle'>

export function newPuzzle(mode: number, chance: Chance): Puzzle {
  const { columns, rows } = MODES[mode]
  const w = BOARD.w / columns
  const h = BOARD.h / rows
  const cells = Array.from({ length: columns * rows }, (_, i) => ({
    column: i % columns,
    row: Math.floor(i / columns),
  }))
  const coin = (): Side => (chance.rand(0, 1) < 0.5 ? 1 : -1)
  /** Of each cell, the seams to its right and below it. */
  const seams = cells.map(({ column, row }): [Side, Side] => [
    column < columns - 1 ? coin() : 0,
    row < rows - 1 ? coin() : 0,
  ])
  const across = (side: Side) => -side as Side
  const pieces: Piece[] = []
  cells.forEach(({ column, row }, i) => {
    const top = row ? across(seams[i - columns][1]) : 0
    const left = column ? across(seams[i - 1][0]) : 0
    const home = { x: BOARD.x + column * w, y: BOARD.y + row * h }
    const place = scatter(w, h, pieces, chance)
    pieces.push({ column, row, sides: [top, ...seams[i], left], ...place, home, locked: false })
  })
  return { mode, w, h, m: 0.3 * Math.min(w, h), pieces: chance.shuffle(pieces), placed: 0, time: 0 }
}

/** A place beside the board and far from other pieces; anywhere when a large piece finds none. */
function scatter(w: number, h: number, others: readonly Point[], { rand }: Chance): Point {
  const draws = Array.from({ length: 41 }, () => ({ x: rand(5, TABLE.w - w - 5), y: rand(65, TABLE.h - h - 5) }))
  const room = ({ x, y }: Point) => Math.min(...others.map(other => Math.hypot(other.x - x, other.y - y)))
  const beside = draws.filter(
    ({ x, y }) =>
      x + w <= BOARD.x - 10 || x >= BOARD.x + BOARD.w + 10 || y + h <= BOARD.y - 10 || y >= BOARD.y + BOARD.h + 10,
  )
  return beside.length ? beside.reduce((best, place) => (room(place) > room(best) ? place : best)) : draws[0]
}

/** Takes the topmost loose piece under the point and lays it over all others. */
export function lift(puzzle: Puzzle, x: number, y: number): Piece | undefined {
  const { pieces, w, h, m } = puzzle
  const grip = (piece: Piece): Rect => ({ x: piece.x - m / 2, y: piece.y - m / 2, w: w + m, h: h + m })
  const piece = pieces.filter(piece => !piece.locked && inside(grip(piece), x, y)).at(-1)
  if (piece) puzzle.pieces = [...pieces.filter(other => other !== piece), piece]
  return piece
}

/** Moves a piece; some of it always stays on the table. */
export function move({ w, h }: Puzzle, piece: Piece, x: number, y: number) {
  piece.x = clamp(x, -w / 2, TABLE.w - w / 2)
  piece.y = clamp(y, 0, TABLE.h - h / 2)
}

/** Lets a piece go. Close enough to its home it stays there, below all loose ones, and the answer is true. */
export function drop(puzzle: Puzzle, piece: Piece): boolean {
  const { home } = piece
  if (apart(piece, home) >= Math.max(16, 0.22 * puzzle.w)) return false
  Object.assign(piece, home, { locked: true })
  puzzle.pieces = [piece, ...puzzle.pieces.filter(other => other !== piece)]
  puzzle.placed++
  return true
}

export const isDone = ({ placed, pieces }: Puzzle) => placed === pieces.length

/** Points for each piece in its place. */
export const worthOf = (mode: number) => 10 + 5 * mode

export const bonus = ({ mode, time }: Puzzle) => Math.max(50, Math.round(300 + 400 * mode - time * (1.5 - 0.4 * mode)))
