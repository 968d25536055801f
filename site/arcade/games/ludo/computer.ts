import type { Helpers } from '../../contract'
import { absOf, HOME, isSafe, LAST, type Move, rivalsOnTrack, type Tokens, victimsAt, YARD } from './rules'

/** By strength, how much each move's value may stray upwards. */
const NOISE = [30, 6, 0]
/** How often Easy plays any move at all. */
const STRAY = 0.45

/** How many rival tokens could land on the track's square with one roll. */
export function threats(tokens: Tokens, seat: number, square: number): number {
  if (isSafe(square)) return 0
  return rivalsOnTrack(tokens, seat).filter(rival => {
    const away = (square - absOf(rival.seat, rival.from) + 52) % 52
    return away >= 1 && away <= 6 && rival.from + away <= LAST
  }).length
}

/** What the move is worth to the seat. Hard cares more for a token the further it has come. */
export function evalMove(tokens: Tokens, seat: number, { from, to }: Move, level: number): number {
  const hard = level === 2
  const victims = victimsAt(tokens, seat, to)
  let value = (hard ? 0.12 : 0.25) * to
  if (victims.length) value += 60 + 0.6 * victims.reduce((sum, victim) => sum + victim.from, 0)
  if (to === HOME) value += 45
  if (to <= LAST) {
    const square = absOf(seat, to)
    if (isSafe(square)) value += 14
    value -= threats(tokens, seat, square) * (hard ? 10 + 0.35 * to : 12)
  } else if (from <= LAST) value += 26
  if (from === YARD) value += 32
  else if (from <= LAST) value += threats(tokens, seat, absOf(seat, from)) * (hard ? 9 + 0.3 * from : 8)
  return value
}

export function aiChoose(
  tokens: Tokens,
  seat: number,
  moves: readonly Move[],
  level: number,
  { rand, randInt }: Pick<Helpers, 'rand' | 'randInt'>,
): Move {
  if (level === 0 && rand(0, 1) < STRAY) return moves[randInt(0, moves.length - 1)]
  const values = moves.map(move => evalMove(tokens, seat, move, level) + rand(0, NOISE[level]))
  return moves[values.indexOf(Math.max(...values))]
}
