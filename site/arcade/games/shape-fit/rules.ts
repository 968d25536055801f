import type { Helpers } from '../../contract'
import type { Point } from '../../kit/basics/geometry'
import { type Level, LIB } from './levels'

export type Cells = readonly Point[]

export type Piece = {
  /** Its place in the level's list. */
  k: number
  /** As it is turned now, counted from its smallest column and row. */
  cells: Cells
  /** Where that corner lies on the board; none while the piece is in the tray. */
  at?: Point
}

export type Game = {
  level: Level
  /** Columns and rows. */
  w: number
  h: number
  /** In drawing order: the last lies on top. */
  pieces: Piece[]
  hints: number
}

function cellsOf(rows: readonly string[], mark = '#'): Cells {
  return rows.flatMap((row, y) => [...row].flatMap((c, x) => (c === mark ? [{ x, y }] : [])))
}

const corner = (cells: Cells): Point => ({
  x: Math.min(...cells.map(({ x }) => x)),
  y: Math.min(...cells.map(({ y }) => y)),
})

function norm(cells: Cells): Cells {
  const { x, y } = corner(cells)
  return shift(cells, { x: -x, y: -y })
}

const shift = (cells: Cells, by: Point): Cells => cells.map(({ x, y }) => ({ x: x + by.x, y: y + by.y }))

/** A quarter turn clockwise. */
export const rot = (cells: Cells) => norm(cells.map(({ x, y }) => ({ x: -y, y: x })))
/** A mirror image, left to right. */
export const flip = (cells: Cells) => norm(cells.map(({ x, y }) => ({ x: -x, y })))

export const spanOf = (cells: Cells) => ({
  w: Math.max(...cells.map(({ x }) => x)) + 1,
  h: Math.max(...cells.map(({ y }) => y)) + 1,
})

/** The board cells under a placed piece. */
export const covered = ({ cells, at }: Piece): Cells => (at ? shift(cells, at) : [])

/** The board cells that a piece covers in the stored solution. */
const solution = ({ rows }: Level, k: number) => cellsOf(rows, String.fromCharCode(97 + k))

const overlap = (a: Cells, b: Cells) => a.some(({ x, y }) => b.some(other => other.x === x && other.y === y))

export const partOf = ({ level }: Game, x: number, y: number) => (level.rows[y]?.[x] ?? '.') !== '.'

export function fits(game: Game, piece: Piece, at: Point): boolean {
  const cells = shift(piece.cells, at)
  return (
    cells.every(({ x, y }) => partOf(game, x, y)) &&
    game.pieces.every(other => other === piece || !overlap(cells, covered(other)))
  )
}

/** Every piece begins turned by chance: the tray gives nothing away. */
export function newGame(level: Level, { randInt }: Pick<Helpers, 'randInt'>): Game {
  const pieces = level.pieces.map((name, k): Piece => {
    let cells = cellsOf(LIB[name])
    for (let turns = randInt(0, 3); turns > 0; turns--) cells = rot(cells)
    return { k, cells: randInt(0, 1) ? flip(cells) : cells }
  })
  return { level, w: level.rows[0].length, h: level.rows.length, pieces, hints: 0 }
}

export function raise({ pieces }: Game, piece: Piece) {
  pieces.push(...pieces.splice(pieces.indexOf(piece), 1))
}

/** Takes a placed piece that no longer fits where it lies back to the tray. */
export function settle(game: Game, piece: Piece) {
  if (piece.at && !fits(game, piece, piece.at)) piece.at = undefined
}

/** The pieces have as many cells as the outline: once all of them fit, it is full. */
export const solved = ({ pieces }: Game) => pieces.every(({ at }) => at)

/** Lays one piece where the solution has it and clears away what lies there. */
export function hint(game: Game): Piece | undefined {
  const { level, pieces } = game
  const isRight = (piece: Piece) => {
    const cells = covered(piece)
    return cells.length > 0 && solution(level, piece.k).every(cell => overlap([cell], cells))
  }
  const piece = pieces.find(piece => !isRight(piece))
  if (!piece) return undefined
  const goal = solution(level, piece.k)
  for (const other of pieces) if (overlap(goal, covered(other))) other.at = undefined
  piece.cells = norm(goal)
  piece.at = corner(goal)
  game.hints++
  return piece
}

export const starsFor = ({ hints }: Game) => Math.max(1, 3 - hints)

export const pointsFor = ({ hints }: Game, lv: number) => Math.max(20, 120 + 30 * lv - 40 * hints)
