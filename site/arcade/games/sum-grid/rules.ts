/** White squares in runs that add up to the clue before them, no digit twice in a run. Squares are numbered row by row. */
import type { Dir } from '../../kit/play/steer'
import { PACKS } from './levels'

/** Puzzles of a pack, and of all packs. */
export const PACK = 8
export const COUNT = PACK * PACKS.length

export type Run = {
  across: boolean
  cells: number[]
  /** The block that holds the sum. */
  clue: number
  sum: number
}

export type Grid = {
  /** Squares a side. */
  n: number
  /** For each square its digit; 0 is a block. */
  solution: number[]
  runs: Run[]
  /** For each square the runs through it. */
  runsOf: Run[][]
}

/** One attempt at a puzzle. */
export type Game = {
  grid: Grid
  /** The digits entered so far; 0 where there is none. */
  values: number[]
  history: { cell: number; old: number }[]
  /** The selected square. */
  sel: number
  hints: number
}

export function makeGrid(puzzle: number): Grid {
  const rows = PACKS[Math.floor(puzzle / PACK)].grids[puzzle % PACK].split(' ')
  const n = rows.length
  const solution = [...rows.join('')].map(sign => Number(sign) || 0)
  const runs = solution.flatMap((digit, first) =>
    [1, n].flatMap((step): Run[] => {
      const clue = first - step
      if (!digit || solution[clue]) return []
      const cells: number[] = []
      // The left column is all blocks: a run across ends there at the latest.
      for (let cell = first; solution[cell]; cell += step) cells.push(cell)
      return [{ across: step === 1, cells, clue, sum: cells.reduce((sum, cell) => sum + solution[cell], 0) }]
    }),
  )
  return { n, solution, runs, runsOf: solution.map((_, cell) => runs.filter(({ cells }) => cells.includes(cell))) }
}

export function newGame(puzzle: number): Game {
  const grid = makeGrid(puzzle)
  const { solution } = grid
  return { grid, values: solution.map(() => 0), history: [], sel: solution.findIndex(Boolean), hints: 0 }
}

/** What the clue looks like; a digit that repeats doesn't show in it. */
export function runState({ values }: Game, { cells, sum }: Run): 'open' | 'right' | 'wrong' {
  const entered = cells.reduce((total, cell) => total + values[cell], 0)
  if (cells.every(cell => values[cell])) return entered === sum ? 'right' : 'wrong'
  return entered > sum ? 'wrong' : 'open'
}

/** Does another square of a run hold the same digit? */
export const isDouble = ({ grid, values }: Game, cell: number) =>
  !!values[cell] &&
  grid.runsOf[cell].some(({ cells }) => cells.some(other => other !== cell && values[other] === values[cell]))

export const solved = ({ grid, values }: Game) => grid.solution.every((digit, cell) => digit === values[cell])

/** Enters a digit, or clears with 0; false when that changes nothing. */
export function setValue(game: Game, cell: number, digit: number): boolean {
  const old = game.values[cell]
  if (!game.grid.solution[cell] || old === digit) return false
  game.history.push({ cell, old })
  game.values[cell] = digit
  return true
}

/** Takes the last change back and selects its square; false when there is none. */
export function undo(game: Game): boolean {
  const change = game.history.pop()
  if (!change) return false
  game.values[change.cell] = change.old
  game.sel = change.cell
  return true
}

/** Selects a square that is not right yet, the selected one if it can, and fills it in. */
export function hint(game: Game) {
  const { grid, values, sel } = game
  const open = (cell: number) => values[cell] !== grid.solution[cell]
  if (!open(sel)) game.sel = values.findIndex((_, cell) => open(cell))
  game.hints++
  setValue(game, game.sel, grid.solution[game.sel])
}

/** Selects the next white square that way, over blocks but not over the edge. */
export function move(game: Game, { x, y }: Dir) {
  const { n, solution } = game.grid
  let column = (game.sel % n) + x
  let row = Math.floor(game.sel / n) + y
  for (; column >= 0 && column < n && row >= 0 && row < n; column += x, row += y) {
    const cell = row * n + column
    if (!solution[cell]) continue
    game.sel = cell
    return
  }
}

export const starsOf = ({ hints }: Game) => (hints === 0 ? 3 : hints < 3 ? 2 : 1)

/** `time` in seconds: the first five minutes count. */
export function pointsOf({ hints }: Game, puzzle: number, time: number): number {
  const worth = 150 + 100 * Math.floor(puzzle / PACK) + 10 * (puzzle % PACK)
  return Math.max(30, worth - 25 * hints + Math.max(0, 300 - Math.round(time)))
}

const combos = new Map<string, string[]>()
for (let set = 1; set < 1 << 9; set++) {
  const digits = [1, 2, 3, 4, 5, 6, 7, 8, 9].filter(digit => set & (1 << (digit - 1)))
  const key = `${digits.length} ${digits.reduce((sum, digit) => sum + digit, 0)}`
  combos.set(key, [...(combos.get(key) ?? []), digits.join('')])
}

/** The sets of so many different digits with that sum, such as "19". */
export const combosFor = (count: number, sum: number): readonly string[] => combos.get(`${count} ${sum}`) ?? []
