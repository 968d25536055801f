/**
 * Sudoku. Cells are numbered row by row from 0 to 80; 0 stands for an empty one. Every puzzle that is made here has
 * exactly one solution, so a full grid without a clash is that solution.
 */
import type { Helpers } from '../../contract'
import { isRecord, list, whole } from '../../kit/basics/saved'

type Shuffle = Helpers['shuffle']

/** `holes` is what the generator aims for. */
export const DIFFS = [
  { name: 'Easy', holes: 38, color: '#58d68d' },
  { name: 'Medium', holes: 47, color: '#f5b041' },
  { name: 'Hard', holes: 56, color: '#ec7063' },
  { name: 'Expert', holes: 62, color: '#bb8fce' },
]
/** Seconds that a hint adds to the clock. */
export const HINT_TIME = 30
const MOST_UNDO = 200

export type Game = {
  diff: number
  sol: number[]
  given: boolean[]
  grid: number[]
  /** The pencil marks of every cell, in the order in which they were made. */
  notes: number[][]
  /** Seconds, those added by hints included. */
  time: number
  hints: number
  mistakes: number
  /** Right digits in a row. */
  streak: number
  bestStreak: number
  /** The selected cell; −1 for none. */
  sel: number
  history: { cell: number; digit: number; notes: number[][] }[]
  done: boolean
}

export type Event =
  | { kind: 'noted' | 'placed' | 'emptied' | 'hinted' | 'undone' | 'refused' | 'solved' }
  | { kind: 'allNoted'; any: boolean }
  /** The digit stands in the same unit already; `lost` is the streak that it ended. */
  | { kind: 'clash'; lost: number }
  | { kind: 'unit'; cells: readonly number[] }
  | { kind: 'streak'; length: number }
  /** All nine of a digit are in place. */
  | { kind: 'digit'; digit: number }

const DIGITS = [1, 2, 3, 4, 5, 6, 7, 8, 9]
const NINE = [...DIGITS.keys()]
const CELLS = [...Array(81).keys()]

/** The row, the column and the box of every cell. */
const UNITS = CELLS.map(i => {
  const row = Math.floor(i / 9)
  const column = i % 9
  const box = i - (i % 3) - 9 * (row % 3)
  return [
    NINE.map(k => 9 * row + k),
    NINE.map(k => 9 * k + column),
    NINE.map(k => box + (k % 3) + 9 * Math.floor(k / 3)),
  ]
})
const PEERS = UNITS.map(units => [...new Set(units.flat())])

/** The cells that share a unit with this one, itself included. */
export const peers = (i: number): readonly number[] => PEERS[i]

/** The digits around a cell, as bits: 1 << digit. */
function taken(g: readonly number[], i: number): number {
  let bits = 0
  for (const peer of PEERS[i]) bits |= 1 << g[peer]
  return bits
}

/** May the digit stand in this empty cell? */
export const ok = (g: readonly number[], i: number, v: number) => !(taken(g, i) & (1 << v))

/** Completes the grid in place from cell i on, by chance; false when that can't be done. */
export function fill(g: number[], i: number, shuffle: Shuffle): boolean {
  while (g[i]) i++
  if (i > 80) return true
  for (const v of shuffle([...DIGITS])) {
    if (!ok(g, i, v)) continue
    g[i] = v
    if (fill(g, i + 1, shuffle)) return true
  }
  g[i] = 0
  return false
}

/** How many digits a set of bits leaves free. */
const FREE = Array.from({ length: 1024 }, (_, bits) => DIGITS.filter(v => !(bits & (1 << v))).length)

/** The empty cell with the fewest candidates, the first of equals; −1 on a full grid. */
function tightest(g: readonly number[]): number {
  let best = -1
  let fewest = 10
  for (let i = 0; i < 81 && fewest; i++) {
    const free = g[i] ? 10 : FREE[taken(g, i)]
    if (free < fewest) [best, fewest] = [i, free]
  }
  return best
}

/** How many solutions the grid has, counted up to the limit. */
export function count(g: number[], limit: number): number {
  const i = tightest(g)
  if (i < 0) return 1
  const bits = taken(g, i)
  let total = 0
  for (let v = 1; v <= 9 && total < limit; v++) {
    if (bits & (1 << v)) continue
    g[i] = v
    total += count(g, limit - total)
  }
  g[i] = 0
  return total
}

/** Digs holes into a random grid, as long as one solution is left. */
export function generate(d: number, shuffle: Shuffle): { puzzle: number[]; sol: number[] } {
  const { holes } = DIFFS[d]
  const sol = CELLS.map(() => 0)
  fill(sol, 0, shuffle)
  const puzzle = [...sol]
  let dug = 0
  function dig(cells: number[]) {
    if (dug >= holes || !puzzle[cells[0]]) return
    for (const i of cells) puzzle[i] = 0
    if (count(puzzle, 2) === 1) dug += cells.length
    else for (const i of cells) puzzle[i] = sol[i]
  }
  for (const i of shuffle(CELLS.slice(0, 41))) dig(i === 40 ? [i] : [i, 80 - i])
  // The harder ones give up the symmetry for more holes.
  if (d >= 2) for (const i of shuffle([...CELLS])) dig([i])
  return { puzzle, sol }
}

export function newGame(diff: number, shuffle: Shuffle): Game {
  const { puzzle, sol } = generate(diff, shuffle)
  return begin({ diff, sol, given: puzzle.map(Boolean), grid: puzzle, notes: CELLS.map(() => []) })
}

function begin(board: Pick<Game, 'diff' | 'sol' | 'given' | 'grid' | 'notes'> & Partial<Game>): Game {
  const counters = { time: 0, hints: 0, mistakes: 0, streak: 0, bestStreak: 0 }
  return { ...counters, ...board, sel: board.grid.indexOf(0), history: [], done: false }
}

/** What is stored of a puzzle in progress. */
export function pack({ diff, sol, given, grid, notes, time, hints, mistakes, bestStreak }: Game) {
  return { diff, sol, given, grid, notes, time: Math.floor(time), hints, mistakes, bestStreak }
}

/** The stored puzzle, if it is a sound one that is still to be solved. */
export function resume(stored: unknown): Game | undefined {
  if (!isRecord(stored)) return
  const diff = whole(stored.diff, -1, 0, DIFFS.length - 1)
  if (diff < 0) return
  const sol = list(stored.sol, 81, v => whole(v, 0, 0, 9))
  const given = list(stored.given, 81, flag => flag === true)
  if (sol.includes(0) || conflicts(sol).size) return
  const puzzle = sol.map((v, i) => (given[i] ? v : 0))
  const grid = list(stored.grid, 81, (v, i) => puzzle[i] || whole(v, 0, 0, 9))
  if (isSolved(grid)) return
  const notes = list(stored.notes, 81, (marks, i) =>
    Array.isArray(marks) && !grid[i] ? DIGITS.filter(v => marks.includes(v)) : [],
  )
  const [time, hints, mistakes, bestStreak] = ['time', 'hints', 'mistakes', 'bestStreak'].map(key =>
    whole(stored[key], 0),
  )
  return begin({ diff, sol, given, grid, notes, time, hints, mistakes, bestStreak })
}

/** The filled cells whose digit stands again in one of their units. */
export function conflicts(grid: readonly number[]): Set<number> {
  return new Set(CELLS.filter(i => grid[i] && clashes(grid, i)))
}

/** A stored puzzle may have more solutions than its own: any of them will do. */
const isSolved = (grid: readonly number[]) => grid.every(Boolean) && !conflicts(grid).size

const clashes = (grid: readonly number[], i: number) => PEERS[i].some(peer => peer !== i && grid[peer] === grid[i])

/** Do all nine of this digit stand where they belong? */
export const digitDone = ({ sol, grid }: Game, v: number) => sol.every((right, i) => right !== v || grid[i] === v)

function remember({ history, sel, grid, notes }: Game) {
  history.push({ cell: sel, digit: sel < 0 ? 0 : grid[sel], notes: notes.map(marks => [...marks]) })
  if (history.length > MOST_UNDO) history.shift()
}

/** Writes a digit into the selected cell and rubs it out of the notes around. */
function write({ grid, notes, sel }: Game, v: number) {
  grid[sel] = v
  notes[sel] = []
  for (const peer of PEERS[sel]) notes[peer] = notes[peer].filter(mark => mark !== v)
}

/** Enters a digit in the selected cell, or a note. The digit that stands there already, or 0, empties the cell. */
export function put(game: Game, v: number, asNote = false): Event[] {
  const { grid, notes, given, sol, sel } = game
  if (game.done || sel < 0 || given[sel]) return []
  if (asNote && v) {
    if (grid[sel]) return []
    remember(game)
    notes[sel] = notes[sel].includes(v) ? notes[sel].filter(mark => mark !== v) : [...notes[sel], v]
    return [{ kind: 'noted' }]
  }
  remember(game)
  if (!v || grid[sel] === v) {
    grid[sel] = 0
    return [{ kind: 'emptied' }]
  }
  write(game, v)
  if (clashes(grid, sel)) {
    const lost = game.streak
    game.mistakes++
    game.streak = 0
    return [{ kind: 'clash', lost }]
  }
  const events: Event[] = [{ kind: 'placed' }, ...checkUnits(game, sel)]
  if (v === sol[sel]) {
    game.streak++
    game.bestStreak = Math.max(game.bestStreak, game.streak)
    if (game.streak % 10 === 0) events.push({ kind: 'streak', length: game.streak })
    if (digitDone(game, v)) events.push({ kind: 'digit', digit: v })
  }
  return [...events, ...checkSolved(game)]
}

/** The units of a cell that are complete and right. */
function checkUnits({ grid, sol }: Game, i: number): Event[] {
  const complete = UNITS[i].filter(cells => cells.every(cell => grid[cell] === sol[cell]))
  return complete.map(cells => ({ kind: 'unit', cells }))
}

function checkSolved(game: Game): Event[] {
  game.done = isSolved(game.grid)
  return game.done ? [{ kind: 'solved' }] : []
}

export function erase(game: Game): Event[] {
  const { grid, notes, given, sel } = game
  if (game.done || sel < 0 || given[sel]) return []
  if (grid[sel]) return put(game, 0)
  if (!notes[sel].length) return []
  remember(game)
  notes[sel] = []
  return [{ kind: 'noted' }]
}

/** Notes every digit that the board allows; the notes that are there stay. */
export function autoNotes(game: Game): Event[] {
  if (game.done) return []
  remember(game)
  const { grid, notes } = game
  let any = false
  for (const i of CELLS) {
    if (grid[i]) continue
    const more = DIGITS.filter(v => ok(grid, i, v) && !notes[i].includes(v))
    notes[i] = [...notes[i], ...more]
    any ||= more.length > 0
  }
  return [{ kind: 'allNoted', any }]
}

/** Takes the last change of the board back; what it has cost stays paid. */
export function doUndo(game: Game): Event[] {
  const last = game.done ? undefined : game.history.pop()
  if (!last) return [{ kind: 'refused' }]
  game.notes = last.notes
  game.sel = last.cell
  if (last.cell >= 0) game.grid[last.cell] = last.digit
  return [{ kind: 'undone' }]
}

/** Solves the selected cell, else the one that is easiest to see, else the first wrong one. */
export function hint(game: Game): Event[] {
  const { grid, sol, sel } = game
  if (game.done) return []
  if (sel < 0 || grid[sel] === sol[sel]) {
    const empty = tightest(grid)
    game.sel = empty < 0 ? grid.findIndex((v, i) => v !== sol[i]) : empty
  }
  remember(game)
  write(game, sol[game.sel])
  game.hints++
  game.time += HINT_TIME
  return [{ kind: 'hinted' }, ...checkUnits(game, game.sel), ...checkSolved(game)]
}

/** What a solved puzzle is worth. */
export function pointsOf({ diff, time, hints, bestStreak }: Game): number {
  return Math.max(100, 3000 + 1500 * diff - 2 * Math.floor(time) - 250 * hints) + 10 * bestStreak
}
