import type { Helpers } from '../../contract'
import { type Found, makeSearch } from '../../kit/table/search'
import {
  apply,
  type Board,
  genJumps,
  genMoves,
  genSteps,
  isKing,
  type Move,
  other,
  SIZE,
  type Side,
  unapply,
} from './rules'

/** By strength: moves to look ahead, and milliseconds for it. */
export const LEVELS = [
  { depth: 1, ms: 200 },
  { depth: 4, ms: 200 },
  { depth: 30, ms: 380 },
]
/** The share of its moves that Easy makes at random. */
const STRAY = 0.4
/** Captures are followed so many moves further than the look-ahead. */
const EXTENSION = 4

/** A lost game, less one for every move until then: later is better. */
const LOST = -100000
const MAN = 100
const KING = 165
const ADVANCE = 4
const CENTRE = 6
/** A man on its own back row keeps kings away. */
const GUARD = 10
const EDGE = -4
/** For the side that is ahead, by each piece that the other has lost: it seeks to exchange. */
const TRADE = 6

const PIECES = [-2, -1, 0, 1, 2]
/** At 64 × (piece + 2) + square, what the piece is worth to its own side. */
const WORTH = Int16Array.from({ length: PIECES.length * SIZE * SIZE }, (_, i) => {
  const piece = PIECES[i >> 6]
  const row = (i & 63) >> 3
  const col = i & 7
  const advanced = piece > 0 ? SIZE - 1 - row : row
  const inner = (n: number) => n >= 2 && n <= 5
  if (!piece) return 0
  return (
    (isKing(piece) ? KING : MAN + ADVANCE * advanced + (advanced ? 0 : GUARD)) +
    (inner(row) && inner(col) ? CENTRE : 0) +
    (col === 0 || col === SIZE - 1 ? EDGE : 0)
  )
})

/** What the position is worth to the side. */
function evaluate(board: Board, side: Side): number {
  let sum = 0
  let enemies = 0
  for (let sq = 0; sq < board.length; sq++) {
    const piece = board[sq]
    if (!piece) continue
    const worth = WORTH[64 * (piece + 2) + sq]
    if (piece * side > 0) sum += worth
    else {
      sum -= worth
      enemies++
    }
  }
  return sum > 0 && enemies ? sum + TRADE * (12 - enemies) : sum
}

const search = makeSearch(63)

/** What the position is worth to the side to move, `ply` moves from now; outside the window, a bound. */
function negamax(board: Board, depth: number, alpha: number, beta: number, side: Side, ply: number): number {
  search.enter()
  const jumps = genJumps(board, side)
  if (depth <= 0 && (!jumps.length || depth <= -EXTENSION)) {
    return jumps.length || genSteps(board, side, 1).length ? evaluate(board, side) : LOST + ply
  }
  const moves = jumps.length ? jumps : genSteps(board, side)
  if (!moves.length) return LOST + ply
  let best = -Infinity
  for (const move of moves) {
    const taken = apply(board, move)
    const score = -negamax(board, depth - 1, -beta, -alpha, other(side), ply + 1)
    unapply(board, move, taken)
    if (score > best) best = score
    if (score > alpha) alpha = score
    if (alpha >= beta) break
  }
  return best
}

export function searchRoot(
  position: Board,
  side: Side,
  moves: readonly Move[],
  { depth, ms }: (typeof LEVELS)[number],
): Found<Move> {
  const b = [...position]
  return search.pick(moves, {
    depth,
    ms,
    settled: best => best > 90000,
    value(move, d, alpha) {
      const taken = apply(b, move)
      const score = -negamax(b, d - 1, -Infinity, -alpha, other(side), 1)
      unapply(b, move, taken)
      return score
    },
  })
}

/** The move of the side, which has one. */
export function aiPick(
  board: Board,
  side: Side,
  diff: number,
  { rand, shuffle }: Pick<Helpers, 'rand' | 'shuffle'>,
): Move {
  const moves = shuffle(genMoves(board, side))
  if (moves.length === 1 || (diff === 0 && rand(0, 1) < STRAY)) return moves[0]
  return searchRoot(board, side, moves, LEVELS[diff]).move
}
