/** The sliding puzzle. Cells are numbered row by row; 0 is the gap, and tile v belongs on cell v − 1. */
import type { Helpers } from '../../contract'
import { isRecord, list, whole } from '../../kit/basics/saved'
import type { Dir } from '../../kit/play/steer'

type Shuffle = Helpers['shuffle']

const MOST_UNDO = 300
/** What a solved board is worth before moves, time and hints are taken off, by size. */
const BASE: Record<number, number> = { 3: 1200, 4: 3000, 5: 6000 }
/** How many nodes the search for a solution may expand; there is none for 5×5. */
const BUDGET: Record<number, number> = { 3: 200_000, 4: 12_000 }

export type Game = {
  n: number
  board: number[]
  moves: number
  /** Seconds. */
  time: number
  /** The clock runs: from the first slide on. */
  started: boolean
  hints: number
  history: number[][]
  done: boolean
}

/** A tile's way in one slide. */
export type Slide = { tile: number; from: number; to: number }

export function newGame(n: number, shuffle: Shuffle): Game {
  return begin(n, deal(n, shuffle))
}

const begin = (n: number, board: number[], moves = 0, time = 0): Game => ({
  n,
  board,
  moves,
  time,
  started: moves > 0,
  hints: 0,
  history: [],
  done: false,
})

/** The stored game, if its board is one that can still be solved. */
export function resume(stored: unknown, n: number): Game | undefined {
  if (!isRecord(stored) || !Array.isArray(stored.board) || stored.board.length !== n * n) return
  const board = list(stored.board, n * n, v => whole(v, -1, 0, n * n - 1))
  if (new Set(board).size !== n * n || board.includes(-1) || !solvable(board, n) || isSolved(board)) return
  return begin(n, board, whole(stored.moves, 0), whole(stored.time, 0))
}

export const isSolved = (board: readonly number[]) => board.every((v, i) => v === (i + 1) % board.length)

/** Every slide keeps the parity of the inversions, together with the gap's row on boards of even width. */
export function solvable(board: readonly number[], n: number): boolean {
  let inversions = 0
  board.forEach((a, i) => {
    for (const b of board.slice(i + 1)) if (b && a > b) inversions++
  })
  const fromBottom = n - Math.floor(board.indexOf(0) / n)
  return n % 2 ? inversions % 2 === 0 : (inversions + fromBottom) % 2 === 1
}

/** A random board that can be solved, all of them equally likely. */
export function deal(n: number, shuffle: Shuffle): number[] {
  const board = shuffle([...Array(n * n).keys()])
  if (!solvable(board, n)) {
    const [a, b] = [...board.keys()].filter(i => board[i])
    ;[board[a], board[b]] = [board[b], board[a]]
  }
  return isSolved(board) ? deal(n, shuffle) : board
}

/** The cell whose tile moves that way into the gap; −1 when the gap lies at that edge. */
export function behindGap({ n, board }: Game, { x, y }: Dir): number {
  const gap = board.indexOf(0)
  const column = (gap % n) - x
  const row = Math.floor(gap / n) - y
  return column >= 0 && column < n && row >= 0 && row < n ? row * n + column : -1
}

/** Is the tile in line with the gap? */
export function isMovable({ n, board, done }: Game, i: number): boolean {
  const gap = board.indexOf(0)
  return !done && i !== gap && (i % n === gap % n || Math.floor(i / n) === Math.floor(gap / n))
}

/** Slides the whole run between the gap and cell i by one; undefined when they are not in line. */
export function slideFrom(game: Game, i: number): Slide[] | undefined {
  const { n, board } = game
  if (!isMovable(game, i)) return
  const slides: Slide[] = []
  let gap = board.indexOf(0)
  const step = (i % n === gap % n ? n : 1) * Math.sign(i - gap)
  while (gap !== i) {
    const from = gap + step
    board[gap] = board[from]
    board[from] = 0
    slides.push({ tile: board[gap], from, to: gap })
    gap = from
  }
  return slides
}

/** One slide by the player: one move, however many tiles it takes along. */
export function tryMove(game: Game, i: number): Slide[] | undefined {
  const before = [...game.board]
  const slides = slideFrom(game, i)
  if (!slides) return
  game.history.push(before)
  if (game.history.length > MOST_UNDO) game.history.shift()
  game.moves++
  game.started = true
  game.done = isSolved(game.board)
  return slides
}

export function doUndo(game: Game): Slide[] | undefined {
  const before = game.done ? undefined : game.history.pop()
  if (!before) return
  game.moves = Math.max(0, game.moves - 1)
  return slideFrom(game, before.indexOf(0))
}

/** How many rows are complete, counted from the top. The last two don't count: they are complete only at the very end. */
export function rowsDone({ n, board }: Game): number {
  const wrong = board.findIndex((v, i) => v !== i + 1)
  return Math.min(n - 2, Math.floor((wrong < 0 ? n * n : wrong) / n))
}

export function pointsOf({ n, moves, time, hints }: Game): number {
  return Math.max(100, BASE[n] - 4 * moves - 2 * Math.floor(time) - 50 * hints)
}

// Hints

export type Hint = { cell: number; len?: number }

/** The tile to slide next, and how long the way is if a whole one was found. */
export function hint(game: Game): Hint {
  game.hints++
  return idaFirstMove(game, BUDGET[game.n] ?? 0) ?? { cell: lookahead(game, game.n === 5 ? 5 : 7) }
}

/**
 * The fewest moves that can be left: every tile's distance from home, plus 2 for each pair that stands in its home line
 * in the wrong order.
 */
export function estimate(board: readonly number[], n: number): number {
  let sum = 0
  for (let i = 0; i < board.length; i++) {
    const v = board[i] - 1
    if (v < 0) continue
    const row = Math.floor(i / n)
    const column = i % n
    const homeRow = Math.floor(v / n)
    const homeColumn = v % n
    sum += Math.abs(row - homeRow) + Math.abs(column - homeColumn)
    if (row === homeRow) {
      for (let j = i + 1; j < (row + 1) * n; j++) {
        const w = board[j] - 1
        if (w >= 0 && w < v && Math.floor(w / n) === row) sum += 2
      }
    }
    if (column === homeColumn) {
      for (let j = i + n; j < board.length; j += n) {
        const w = board[j] - 1
        if (w >= 0 && w < v && w % n === column) sum += 2
      }
    }
  }
  return sum
}

/** For every cell the ones above, below, left and right of it. */
const nextTo = new Map([3, 4, 5].map(n => [n, neighbours(n)]))

function neighbours(n: number): number[][] {
  return Array.from({ length: n * n }, (_, i) =>
    [i - n, i + n, i % n ? i - 1 : -1, (i + 1) % n ? i + 1 : -1].filter(j => j >= 0 && j < n * n),
  )
}

/** Searches deeper and deeper (IDA*) until a solution is found or the budget of nodes is spent. */
function idaFirstMove({ n, board: start }: Game, budget: number): Hint | undefined {
  const board = [...start]
  const near = nextTo.get(n)!
  let nodes = 0
  let found: Hint | undefined

  /** The least total length seen beyond the bound. */
  function visit(gap: number, came: number, depth: number, bound: number, first: number): number {
    const h = estimate(board, n)
    if (depth + h > bound) return depth + h
    if (h === 0) {
      found = { cell: first, len: depth }
      return depth
    }
    if (++nodes > budget) return Infinity
    let least = Infinity
    for (const next of near[gap]) {
      if (next === came) continue
      board[gap] = board[next]
      board[next] = 0
      const total = visit(next, gap, depth + 1, bound, depth ? first : next)
      board[next] = board[gap]
      board[gap] = 0
      if (found) return total
      least = Math.min(least, total)
    }
    return least
  }

  let bound = estimate(board, n)
  while (!found && nodes <= budget && bound < Infinity) bound = visit(board.indexOf(0), -1, 0, bound, -1)
  return found
}

/** The first move of the best short sequence, never one that takes the last slide back. */
export function lookahead({ n, board: start, history }: Game, depth: number): number {
  const board = [...start]
  const near = nextTo.get(n)!
  let best = Infinity
  let move = -1

  function visit(gap: number, came: number, made: number, first: number) {
    const h = made ? estimate(board, n) : 1
    if (made === depth || h === 0) {
      const score = h + made / 2
      if (score < best) [best, move] = [score, first]
      return
    }
    for (const next of near[gap]) {
      if (next === came) continue
      board[gap] = board[next]
      board[next] = 0
      visit(next, gap, made + 1, made ? first : next)
      board[next] = board[gap]
      board[gap] = 0
    }
  }

  visit(board.indexOf(0), history.at(-1)?.indexOf(0) ?? -1, 0, -1)
  return move
}
