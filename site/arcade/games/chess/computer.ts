import type { Helpers } from '../../contract'
import { type Found, makeSearch } from '../../kit/table/search'
import {
  BLACK,
  canMove,
  captured,
  copy,
  exposed,
  FAVOURITE,
  inCheck,
  legalMoves,
  type Move,
  make,
  newList,
  type Position,
  posKey,
  promo,
  pseudo,
  QUEEN,
  SQUARES,
  unmake,
  WHITE,
} from './rules'
import { PST, VAL } from './worth'

/** By strength: moves to look ahead, and milliseconds for it. */
export const LEVELS = [
  { depth: 1, ms: 250 },
  { depth: 2, ms: 250 },
  { depth: 5, ms: 370 },
]
/** Easy takes, with this chance, any move that looks at most this much worse than the best. */
const CARELESS = 0.6
const CARELESS_LOSS = 180

const MATE = 100000
/** Mates count one less for every move it takes: all of them lie beyond this. */
const MATED = MATE - 50
const INFINITE = 1e6
/** Captures in a row that are followed beyond the look-ahead. */
const QUIESCENCE = 4
/** With no more than this much in knights, bishops, rooks and queens, the kings come to the middle. */
const ENDGAME = 1400

/** By stage (middle game, endgame), colour and square. */
const KINGS = new Int16Array(1 << 14)
for (const stage of [0, 1]) {
  SQUARES.forEach((sq, i) => {
    KINGS[(stage << 13) | (WHITE << 8) | sq] = PST[5 + stage][i]
    KINGS[(stage << 13) | (BLACK << 8) | sq] = PST[5 + stage][i ^ 56]
  })
}

/** In hundredths of a pawn; positive when White is better. */
function evaluate({ score, big, king }: Position): number {
  const stage = big <= ENDGAME ? 1 << 13 : 0
  return score + KINGS[stage | (WHITE << 8) | king[WHITE]] - KINGS[stage | (BLACK << 8) | king[BLACK]]
}

/** What a capture or a new queen promises at first sight. */
const mvv = (move: Move) => 10 * VAL[captured(move)] + (promo(move) === QUEEN ? 8000 : 0)

/** Greatest first by the bits above the move proper; equal ones keep their order. */
function sort(list: Int32Array, n: number) {
  for (let i = 1; i < n; i++) {
    const move = list[i]
    const key = move >> 21
    let at = i
    while (at > 0 && list[at - 1] >> 21 < key) list[at] = list[--at]
    list[at] = move
  }
}

const search = makeSearch(255)
const { enter } = search
const LISTS = Array.from({ length: 64 }, newList)
const CAPTURES = Array.from({ length: QUIESCENCE }, newList)
/** By ply: the quiet move that last refuted a line there. It may well do so again. */
const killers = new Int32Array(64)

/** Follows captures and promotions until the position is quiet. Like `negamax`, for the side to move. */
function quiesce(position: Position, alpha: number, beta: number, qd: number): number {
  enter()
  const standing = position.turn === WHITE ? evaluate(position) : -evaluate(position)
  if (standing >= beta || qd === QUIESCENCE) return standing
  if (standing > alpha) alpha = standing
  const list = CAPTURES[qd]
  const n = pseudo(position, list, true)
  if (!n) return alpha
  sort(list, n)
  const checked = inCheck(position)
  for (let i = 0; i < n; i++) {
    const move = list[i]
    make(position, move)
    const score = exposed(position, move, checked) ? -INFINITE : -quiesce(position, -beta, -alpha, qd + 1)
    unmake(position, move)
    if (score >= beta) return score
    if (score > alpha) alpha = score
  }
  return alpha
}

/** What the position is worth to the side to move; outside the window, a bound. */
function negamax(position: Position, depth: number, alpha: number, beta: number, ply: number): number {
  const checked = inCheck(position)
  if (depth <= 0 || position.half >= 100) {
    if (!canMove(position, checked)) return checked ? ply - MATE : 0
    return position.half >= 100 ? 0 : quiesce(position, alpha, beta, 0)
  }
  enter()
  const list = LISTS[ply]
  const n = pseudo(position, list)
  for (let i = 0; i < n; i++) if (list[i] === killers[ply]) list[i] |= FAVOURITE
  sort(list, n)
  let best = -INFINITE
  for (let i = 0; i < n; i++) {
    const move = list[i] & ~FAVOURITE
    make(position, move)
    if (exposed(position, move, checked)) {
      unmake(position, move)
      continue
    }
    const score = -negamax(position, depth - 1, -beta, -alpha, ply + 1)
    unmake(position, move)
    if (score > best) best = score
    if (score > alpha) alpha = score
    if (alpha >= beta) {
      if (!captured(move)) killers[ply] = move
      break
    }
  }
  if (best === -INFINITE) return checked ? ply - MATE : 0
  return best
}

/** `seen`: the keys of all positions of the game so far. The third time is a draw, by this move or by the reply to it. */
export function aiChoose(
  position: Position,
  diff: number,
  seen: readonly string[],
  { shuffle, randInt, rand }: Pick<Helpers, 'shuffle' | 'randInt' | 'rand'>,
): Move {
  const moves = shuffle(legalMoves(position)).sort((a, b) => mvv(b) - mvv(a))
  if (moves.length === 1) return moves[0]
  const { move, values } = searchRoot(position, moves, LEVELS[diff], seen)
  if (diff > 0) return move
  const enough = Math.max(...values.values()) - CARELESS_LOSS
  const fair = moves.filter(m => values.get(m)! >= enough && values.get(m)! > -MATED)
  return fair.length && rand(0, 1) < CARELESS ? fair[randInt(0, fair.length - 1)] : move
}

export function searchRoot(
  position: Position,
  moves: readonly Move[],
  { depth, ms }: (typeof LEVELS)[number],
  seen: readonly string[] = [],
): Found<Move> {
  const board = copy(position)
  const twice = new Set(seen.filter((key, i) => seen.indexOf(key) < i))
  /** Does the move lead to a position for the third time? */
  const draws = (move: Move) => {
    make(board, move)
    const repeated = twice.has(posKey(board))
    unmake(board, move)
    return repeated
  }
  /** Or can the other side do so with its reply? */
  const letsDraw = (move: Move) => {
    make(board, move)
    const found = legalMoves(board).some(draws)
    unmake(board, move)
    return found
  }
  const drawn = new Set(twice.size ? moves.filter(draws) : [])
  const drawable = new Set(twice.size ? moves.filter(letsDraw) : [])
  killers.fill(0)
  return search.pick(moves, {
    depth,
    ms,
    settled: best => best >= MATED,
    value(m, d, alpha) {
      if (drawn.has(m) || (alpha >= 0 && drawable.has(m))) return 0
      make(board, m)
      const score = -negamax(board, d - 1, -INFINITE, Math.min(INFINITE, -alpha), 1)
      unmake(board, m)
      return drawable.has(m) ? Math.min(0, score) : score
    },
  })
}
