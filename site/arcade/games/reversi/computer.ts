import type { Helpers } from '../../contract'
import { type Found, makeSearch } from '../../kit/table/search'
import { type Board, flips, isLegal, moves, other, type Side } from './rules'

/** By strength: moves to look ahead, and milliseconds for it. Easy doesn't search. */
export const LEVELS = [
  { depth: 0, ms: 0 },
  { depth: 3, ms: 200 },
  { depth: 20, ms: 380 },
]
/** How often Easy plays anywhere, and how much it misjudges a move. */
const EASY = { stray: 0.35, error: 4 }
/** What a disc more at the end of the game is worth. */
const DISC = 1000
/** What a move more to choose from is worth. */
const MOBILITY = 6

/** The worth of a disc on each square. */
const W8 = [
  [100, -20, 10, 5, 5, 10, -20, 100],
  [-20, -50, -2, -2, -2, -2, -50, -20],
  [10, -2, 1, 1, 1, 1, -2, 10],
  [5, -2, 1, 0, 0, 1, -2, 5],
  [5, -2, 1, 0, 0, 1, -2, 5],
  [10, -2, 1, 1, 1, 1, -2, 10],
  [-20, -50, -2, -2, -2, -2, -50, -20],
  [100, -20, 10, 5, 5, 10, -20, 100],
].flat()
/** Each corner with its neighbours, which are dangerous only while it is empty. */
const CORNERS = [
  [0, 1, 8, 9],
  [7, 6, 15, 14],
  [56, 57, 48, 49],
  [63, 62, 55, 54],
]
/** All squares, the most valuable first: promising moves are tried first. */
const ORDER = [...W8.keys()].sort((a, z) => W8[z] - W8[a])

/** What the position is worth to the side to move. */
export function evaluate(board: Board, side: Side): number {
  const enemy = other(side)
  let discs = 0
  let squares = 0
  let mine = 0
  let theirs = 0
  for (let sq = 0; sq < 64; sq++) {
    if (board[sq] === side) {
      discs++
      squares += W8[sq]
    } else if (board[sq]) {
      discs--
      squares -= W8[sq]
    } else {
      if (isLegal(board, sq, side)) mine++
      if (isLegal(board, sq, enemy)) theirs++
    }
  }
  if (!mine && !theirs) return discs * DISC
  for (const [corner, ...near] of CORNERS) {
    if (board[corner]) for (const sq of near) squares -= board[sq] === side ? W8[sq] : board[sq] ? -W8[sq] : 0
  }
  return squares + MOBILITY * (mine - theirs)
}

const search = makeSearch(31)

function put(board: Board, sq: number, turned: readonly number[], side: Side) {
  board[sq] = side
  for (const disc of turned) board[disc] = side
}

function take(board: Board, sq: number, turned: readonly number[], side: Side) {
  board[sq] = 0
  for (const disc of turned) board[disc] = other(side)
}

/** What the position is worth to the side to move; outside the window, a bound. */
function negamax(board: Board, depth: number, alpha: number, beta: number, side: Side): number {
  search.enter()
  if (depth === 0) return evaluate(board, side)
  let best = -Infinity
  for (const sq of ORDER) {
    const turned = board[sq] ? [] : flips(board, sq, side)
    if (!turned.length) continue
    put(board, sq, turned, side)
    const score = -negamax(board, depth - 1, -beta, -alpha, other(side))
    take(board, sq, turned, side)
    if (score > best) best = score
    if (score > alpha) alpha = score
    if (alpha >= beta) break
  }
  if (best > -Infinity) return best
  // Without a move the side passes; when nobody has one, the evaluation counts the discs.
  const over = !moves(board, other(side)).length
  return over ? evaluate(board, side) : -negamax(board, depth, -beta, -alpha, other(side))
}

export function searchRoot(
  position: Board,
  side: Side,
  order: readonly number[],
  { depth, ms }: (typeof LEVELS)[number],
): Found<number> {
  const b = [...position]
  return search.pick(order, {
    depth: Math.min(depth, b.filter(disc => !disc).length),
    ms,
    value(sq, d, alpha) {
      const turned = flips(b, sq, side)
      put(b, sq, turned, side)
      const score = -negamax(b, d - 1, -Infinity, -alpha, other(side))
      take(b, sq, turned, side)
      return score
    },
  })
}

/** The square on which the side, which can move, places its disc. */
export function aiPick(
  board: Board,
  side: Side,
  diff: number,
  { rand, randInt, shuffle }: Pick<Helpers, 'rand' | 'randInt' | 'shuffle'>,
): number {
  const order = shuffle(moves(board, side))
  if (order.length === 1) return order[0]
  if (diff > 0) return searchRoot(board, side, order, LEVELS[diff]).move
  if (rand(0, 1) < EASY.stray) return order[randInt(0, order.length - 1)]
  const greed = order.map(sq => flips(board, sq, side).length + 0.05 * W8[sq] + rand(0, EASY.error))
  return order[greed.indexOf(Math.max(...greed))]
}
