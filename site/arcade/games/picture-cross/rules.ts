import type { Helpers } from '../../contract'
import type { Picture } from './pictures'

export const EMPTY = 0
export const FILLED = 1
/** The player's ✕: known to be empty. */
export const MARKED = 2
/** What a stroke is drawn with. */
export type Mode = typeof FILLED | typeof MARKED

const MOST_UNDO = 200

/** A row or column: its cells in order, and the lengths of its runs. */
export type Line = { cells: number[]; clues: number[] }

/** The cells that a stroke passes over turn from one state into the other, along one row or column up to `at`. */
type Stroke = { from: number; to: number; start: number; at: number; lock?: 'row' | 'column' }

/** One attempt at a picture. Cells are numbered row by row. */
export type Game = {
  picture: Picture
  /** Rows and columns. */
  R: number
  C: number
  solution: number[]
  rows: Line[]
  columns: Line[]
  cells: number[]
  stroke?: Stroke
  /** The board before every stroke and hint, newest last. */
  history: number[][]
  hints: number
  /** Seconds of play. */
  time: number
}

/** The lengths of the runs of filled cells; a line without any has the single clue 0. */
export function clues(line: readonly number[]): number[] {
  const runs = line.map(state => (state === FILLED ? '#' : ' ')).join('')
  return runs.match(/#+/g)?.map(run => run.length) ?? [0]
}

export function newGame(picture: Picture): Game {
  const R = picture.rows.length
  const C = picture.rows[0].length
  const solution = Array.from(picture.rows.join(''), letter => (letter === '.' ? EMPTY : FILLED))
  const line = (length: number, cellAt: (i: number) => number): Line => {
    const cells = Array.from({ length }, (_, i) => cellAt(i))
    return { cells, clues: clues(cells.map(cell => solution[cell])) }
  }
  return {
    picture,
    R,
    C,
    solution,
    rows: Array.from({ length: R }, (_, r) => line(C, c => r * C + c)),
    columns: Array.from({ length: C }, (_, c) => line(R, r => r * C + c)),
    cells: solution.map(() => EMPTY),
    history: [],
    hints: 0,
    time: 0,
  }
}

/** The filled runs of the line are those of its clues, wherever they stand. */
export function isDone({ cells }: Game, line: Line): boolean {
  return clues(line.cells.map(cell => cells[cell])).join() === line.clues.join()
}

/** More cells are filled than the clues add up to. */
export function isOverfull({ cells }: Game, line: Line): boolean {
  const filled = line.cells.filter(cell => cells[cell] === FILLED).length
  return filled > line.clues.reduce((sum, clue) => sum + clue, 0)
}

function remember({ history, cells }: Game) {
  history.push([...cells])
  if (history.length > MOST_UNDO) history.shift()
}

/** Where a stroke at this cell leads: one that is locked stays in its row or column. */
function onStroke({ C }: Game, { start, lock }: Stroke, cell: number): number {
  if (lock === 'row') return start - (start % C) + (cell % C)
  if (lock === 'column') return cell - (cell % C) + (start % C)
  return cell
}

export function startStroke(game: Game, cell: number, mode: Mode) {
  remember(game)
  const from = game.cells[cell]
  const to = from === mode ? EMPTY : mode
  game.stroke = { from, to, start: cell, at: cell }
  game.cells[cell] = to
}

/**
 * The first other cell decides whether the stroke follows its row or its column. A fast pointer leaps over cells: the
 * stroke doesn't. Gives the cells that changed.
 */
export function extendStroke(game: Game, cell: number): number[] {
  const { stroke, cells, C } = game
  if (!stroke) return []
  if (!stroke.lock && cell !== stroke.start) {
    const across = Math.abs((cell % C) - (stroke.start % C))
    const down = Math.abs(Math.floor(cell / C) - Math.floor(stroke.start / C))
    stroke.lock = down < across ? 'row' : 'column'
  }
  const goal = onStroke(game, stroke, cell)
  const step = Math.sign(goal - stroke.at) * (stroke.lock === 'row' ? 1 : C)
  const changed: number[] = []
  while (stroke.at !== goal) {
    stroke.at += step
    if (cells[stroke.at] !== stroke.from) continue
    cells[stroke.at] = stroke.to
    changed.push(stroke.at)
  }
  return changed
}

/** Marks what is left empty in finished lines. true when the picture is complete. */
export function settle(game: Game): boolean {
  const { cells, rows, columns } = game
  game.stroke = undefined
  for (const line of [...rows, ...columns]) {
    if (!isDone(game, line)) continue
    for (const cell of line.cells) if (cells[cell] === EMPTY) cells[cell] = MARKED
  }
  return [...rows, ...columns].every(line => isDone(game, line))
}

/** Corrects the first wrong cell, or else fills one that is missing; `settle` comes next. */
export function hint(game: Game, { randInt }: Pick<Helpers, 'randInt'>): { cell: number; fixed: boolean } {
  const { cells, solution } = game
  const wrong = cells.findIndex((state, i) => state !== EMPTY && (state === FILLED) !== (solution[i] === FILLED))
  const missing = solution.flatMap((state, i) => (state === FILLED && cells[i] === EMPTY ? [i] : []))
  const cell = wrong < 0 ? missing[randInt(0, missing.length - 1)] : wrong
  remember(game)
  game.hints++
  cells[cell] = solution[cell] || MARKED
  return { cell, fixed: wrong >= 0 }
}

/** false when there is nothing to take back. A hint that is undone still counts. */
export function undo(game: Game): boolean {
  const before = game.history.pop()
  if (before) game.cells = before
  return !!before
}

export const starsOf = ({ hints }: Game) => (hints === 0 ? 3 : hints < 3 ? 2 : 1)

export function pointsOf(game: Game): number {
  return Math.max(50, game.R * game.C * 10 - Math.floor(game.time)) + 50 * starsOf(game)
}
