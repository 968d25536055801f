import type { Helpers } from '../../contract'
import { type Board, freeCells, type Mark, other, winner, withMark } from './rules'

/** By level, the chances to take a win, to block the human's, and to play anywhere instead of thinking. */
const LEVELS = [
  { win: 0.6, block: 0, stray: 0.6 },
  { win: 1, block: 0.9, stray: 0.25 },
  { win: 1, block: 1, stray: 0 },
]

/** The worth of every position seen so far. */
export type Memo = Map<string, number>

/** The cell in which O plays. */
export function aiPick(
  board: Board,
  diff: number,
  memo: Memo,
  { rand, randInt }: Pick<Helpers, 'rand' | 'randInt'>,
): number {
  const level = LEVELS[diff]
  const free = freeCells(board)
  const completing = (mark: Mark) => free.find(cell => winner(withMark(board, cell, mark))?.mark === mark)
  const anyOf = (cells: number[]) => cells[randInt(0, cells.length - 1)]

  const win = completing('O')
  if (win !== undefined && rand(0, 1) < level.win) return win
  const block = completing('X')
  if (block !== undefined && rand(0, 1) < level.block) return block
  if (rand(0, 1) < level.stray) return anyOf(free)
  const values = free.map(cell => minimax(withMark(board, cell, 'O'), 'X', memo))
  const best = Math.max(...values)
  return anyOf(free.filter((_, i) => values[i] === best))
}

/** 10 for a win of O, −10 for one of X, one less for every move it takes. */
function minimax(board: Board, turn: Mark, memo: Memo): number {
  const key = board.map(cell => cell || '-').join('') + turn
  const known = memo.get(key)
  if (known !== undefined) return known
  const end = winner(board)
  let value = end?.mark === 'O' ? 10 : end?.mark === 'X' ? -10 : 0
  if (!end) {
    const values = freeCells(board).map(cell => {
      const v = minimax(withMark(board, cell, turn), other(turn), memo)
      return v - Math.sign(v)
    })
    value = turn === 'O' ? Math.max(...values) : Math.min(...values)
  }
  memo.set(key, value)
  return value
}
