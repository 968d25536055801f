import { CASTLE, captured, colOf, flag, from, kindOf, type Move, PAWN, type Position, promo, rowOf, to } from './rules'

const LETTERS = ' PNBRQK'

const fileName = (sq: number) => 'abcdefgh'[colOf(sq)]
const rankName = (sq: number) => String(8 - rowOf(sq))
export const sqName = (sq: number) => fileName(sq) + rankName(sq)

/** The text of a move before it is made, without the mark for check; `legal` holds all moves of the position. */
export function san(m: Move, { b }: Position, legal: readonly Move[]): string {
  const piece = b[from(m)]
  const kind = kindOf(piece)
  const takes = captured(m) ? 'x' : ''
  const target = takes + sqName(to(m))
  if (flag(m) === CASTLE) return colOf(to(m)) === 6 ? 'O-O' : 'O-O-O'
  if (kind === PAWN) return (takes && fileName(from(m))) + target + (promo(m) ? `=${LETTERS[promo(m)]}` : '')
  const rivals = legal.filter(other => to(other) === to(m) && from(other) !== from(m) && b[from(other)] === piece)
  const sameFile = rivals.some(other => colOf(from(other)) === colOf(from(m)))
  const origin = !rivals.length ? '' : sameFile ? rankName(from(m)) : fileName(from(m))
  return LETTERS[kind] + origin + target
}
