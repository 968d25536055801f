import type { Helpers } from '../../contract'
import { LINES } from '../../kit/table/lines'
import { type Found, makeSearch } from '../../kit/table/search'
import { type Board, CELLS, COLS, dropRow, other, RED, ROWS, type Side, YELLOW } from './rules'

/** By strength: moves to look ahead, and milliseconds for it. */
export const LEVELS = [
  { depth: 2, ms: 100 },
  { depth: 5, ms: 250 },
  { depth: CELLS, ms: 380 },
]
/** The chances that Easy sees its own win, that it sees the opponent's, and that it else plays at random. */
const EASY = { win: 0.8, block: 0.6, stray: 0.45 }

/** Wins count one more for every move of the look-ahead that they leave over: sooner is better. */
const WIN_SCORE = 100000
const CENTRE = 3
/** What one, two and three discs in a line that is still open are worth. The opponent's three weigh more. */
const OWN = [0, 1, 6, 40]
const THEIRS = [0, 1, 6, 45]

/** Columns from the middle outwards: the best moves are found first. */
const ORDER = [3, 2, 4, 1, 5, 0, 6]

/** All 69 lines of four cells. */
export const WIN: number[][] = []
for (let cell = 0; cell < CELLS; cell++) {
  for (const [dr, dc] of LINES) {
    const row = Math.floor(cell / COLS) + 3 * dr
    const col = (cell % COLS) + 3 * dc
    if (row < ROWS && col >= 0 && col < COLS) WIN.push([0, 1, 2, 3].map(i => cell + i * (dr * COLS + dc)))
  }
}
/** The numbers of the lines through each cell. */
const THROUGH = Array.from({ length: CELLS }, (_, cell) => [...WIN.keys()].filter(i => WIN[i].includes(cell)))

/** A line's state is the number of its red discs plus five times the number of its yellow ones. */
const STEP = { [RED]: 1, [YELLOW]: 5 }
/** The worth of a line to each side, by its state. A line with both colours is worth nothing. */
const WORTH = { [RED]: new Int8Array(25), [YELLOW]: new Int8Array(25) }
for (const side of [RED, YELLOW] as const) {
  for (let n = 1; n < 4; n++) {
    WORTH[side][n * STEP[side]] = OWN[n]
    WORTH[side][n * STEP[other(side)]] = -THEIRS[n]
  }
}

/** The board as the search needs it: every disc keeps the worth of the position up to date. */
type Grid = {
  /** By column, the cell where the next disc lands; negative when it is full. */
  next: number[]
  /** The state of each line of `WIN`. */
  lines: Uint8Array
  /** The position as each side sees it. */
  worth: Record<Side, number>
  discs: number
}

export function readGrid(board: Board): Grid {
  const next = ORDER.map((_, col) => (ROWS - 1) * COLS + col)
  const grid = { next, lines: new Uint8Array(WIN.length), worth: { [RED]: 0, [YELLOW]: 0 }, discs: 0 }
  for (let cell = CELLS - 1; cell >= 0; cell--) if (board[cell]) put(grid, cell % COLS, board[cell] as Side)
  return grid
}

export function put(grid: Grid, col: number, side: Side) {
  const cell = grid.next[col]
  grid.next[col] -= COLS
  change(grid, cell, side, 1)
}

export function take(grid: Grid, col: number, side: Side) {
  grid.next[col] += COLS
  change(grid, grid.next[col], side, -1)
}

function change(grid: Grid, cell: number, side: Side, by: 1 | -1) {
  const { lines, worth } = grid
  const centre = cell % COLS === 3 ? by * CENTRE : 0
  let red = side === RED ? centre : -centre
  let yellow = -red
  for (const i of THROUGH[cell]) {
    const state = lines[i]
    const now = state + by * STEP[side]
    red += WORTH[RED][now] - WORTH[RED][state]
    yellow += WORTH[YELLOW][now] - WORTH[YELLOW][state]
    lines[i] = now
  }
  worth[RED] += red
  worth[YELLOW] += yellow
  grid.discs += by
}

/** Would a disc of this side in the column complete four? */
function wins({ next, lines }: Grid, col: number, side: Side): boolean {
  if (next[col] < 0) return false
  const three = 3 * STEP[side]
  for (const i of THROUGH[next[col]]) if (lines[i] === three) return true
  return false
}

const search = makeSearch(1023)

/** What the position is worth to the side to move; outside the window, a bound. */
function negamax(grid: Grid, depth: number, alpha: number, beta: number, side: Side): number {
  search.enter()
  if (grid.discs === CELLS) return 0
  for (const col of ORDER) if (wins(grid, col, side)) return WIN_SCORE + depth
  if (depth === 0) return grid.worth[side]
  let best = -Infinity
  for (const col of ORDER) {
    if (grid.next[col] < 0) continue
    put(grid, col, side)
    const score = -negamax(grid, depth - 1, -beta, -alpha, other(side))
    take(grid, col, side)
    if (score > best) best = score
    if (score > alpha) alpha = score
    if (alpha >= beta) break
  }
  return best
}

export function searchRoot(board: Board, side: Side, { depth, ms }: (typeof LEVELS)[number]): Found<number> {
  const grid = readGrid(board)
  return search.pick(
    ORDER.filter(col => grid.next[col] >= 0),
    {
      depth: Math.min(depth, CELLS - grid.discs),
      ms,
      settled: best => Math.abs(best) >= WIN_SCORE,
      value(col, d, alpha) {
        if (wins(grid, col, side)) return 10 * WIN_SCORE
        put(grid, col, side)
        const score = -negamax(grid, d - 1, -Infinity, -alpha, other(side))
        take(grid, col, side)
        return score
      },
    },
  )
}

/** The column in which the side plays. */
export function aiPick(board: Board, side: Side, diff: number, { rand }: Pick<Helpers, 'rand'>): number {
  if (diff === 0) {
    const grid = readGrid(board)
    const open = ORDER.filter(col => dropRow(board, col) >= 0)
    const win = open.find(col => wins(grid, col, side))
    if (win !== undefined && rand(0, 1) < EASY.win) return win
    const block = open.find(col => wins(grid, col, other(side)))
    if (block !== undefined && rand(0, 1) < EASY.block) return block
    // The power favours the columns in the middle.
    if (rand(0, 1) < EASY.stray) return open[Math.floor(rand(0, 1) ** 1.5 * open.length)]
  }
  return searchRoot(board, side, LEVELS[diff]).move
}
