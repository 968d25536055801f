import { CASTLE, captured, colOf, flag, from, kindOf, type Move, PAWN, type Position, promo, rowOf, to } from './rules'

const LETTERS = ' PNBRQK'

const fileName = (sq: number) => 'abcdefgh'[colOf(sq)]
const rankName = (sq: number) => String(8 - rowOf(sq))
export const sqName = (sq: number) => fileName(sq) + rankName(sq)

/** The text of a move before it is made, without the mark for check; `legal` holds all moves of the position. */
export function san(move: Move, { b }: Position, legal: readonly Move[]): string {
  const piece = b[from(move)]
  const kind = kindOf(piece)
  const takes = captured(move) ? 'x' : ''
  const target = takes + sqName(to(move))
  if (flag(move) === CASTLE) return colOf(to(move)) === 6 ? 'O-O' : 'O-O-O'
  if (kind === PAWN) return (takes && fileName(from(move))) + target + (promo(move) ? `=${LETTERS[promo(move)]}` : '')
  const rivals = legal.filter(other => to(other) === to(move) && from(other) !== from(move) && b[from(other)] === piece)
  const sameFile = rivals.some(other => colOf(from(other)) === colOf(from(move)))
  const origin = !rivals.length ? '' : sameFile ? rankName(from(move)) : fileName(from(move))
  return LETTERS[kind] + origin + target
}
