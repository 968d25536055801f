import type { Helpers } from '../../contract'
import { type Found, makeSearch } from '../../kit/table/search'
import { BOTTOM, type Board, legal, other, type Side, STORE, sow, TOP } from './rules'

/** By strength: turns to look ahead, and milliseconds for it. Easy doesn't search. */
export const LEVELS = [
  { depth: 0, ms: 0 },
  { depth: 3, ms: 150 },
  { depth: 30, ms: 380 },
]
/** How often Easy plays any pit, and what another turn is worth to it in seeds. */
const EASY = { stray: 0.45, again: 2 }
/** A lead at the end of the game counts so many times as much as one on the way. */
const FINAL = 100

const search = makeSearch(1023)

const lead = (board: Board) => board[STORE[TOP]] - board[STORE[BOTTOM]]

/** What sowing the pit is worth to the top side, with `depth` turns to look at, this one included. */
function worth(before: Board, pit: number, depth: number, alpha: number, beta: number, side: Side): number {
  const { board, again, over } = sow(before, pit)
  if (over) return FINAL * lead(board)
  return again ? minimax(board, depth, alpha, beta, side) : minimax(board, depth - 1, alpha, beta, other(side))
}

/** What the position is worth to the top side; outside the window, a bound. */
function minimax(board: Board, depth: number, alpha: number, beta: number, side: Side): number {
  search.enter()
  if (depth === 0) return lead(board)
  let best = side === TOP ? -Infinity : Infinity
  for (const pit of legal(board, side)) {
    const score = worth(board, pit, depth, alpha, beta, side)
    if (side === TOP) {
      best = Math.max(best, score)
      alpha = Math.max(alpha, score)
    } else {
      best = Math.min(best, score)
      beta = Math.min(beta, score)
    }
    if (alpha >= beta) break
  }
  return best
}

export function searchRoot(
  board: Board,
  pits: readonly number[],
  { depth, ms }: (typeof LEVELS)[number],
): Found<number> {
  return search.pick(pits, { depth, ms, value: (pit, d, alpha) => worth(board, pit, d, alpha, Infinity, TOP) })
}

/** The pit that the top side sows. */
export function aiPick(before: Board, diff: number, { rand, shuffle }: Pick<Helpers, 'rand' | 'shuffle'>): number {
  const pits = shuffle(legal(before, TOP))
  if (pits.length === 1) return pits[0]
  if (diff > 0) return searchRoot(before, pits, LEVELS[diff]).move
  if (rand(0, 1) < EASY.stray) return pits[0]
  const gains = pits.map(pit => {
    const { board, again } = sow(before, pit)
    return board[STORE[TOP]] + (again ? EASY.again : 0)
  })
  return pits[gains.indexOf(Math.max(...gains))]
}
