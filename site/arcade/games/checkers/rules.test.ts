import { afterEach, describe, expect, it, vi } from 'vitest'
import { dice } from '../../kit/basics/random'
import { aiPick } from './computer'
import { apply, BLACK, type Board, genMoves, type Move, other, RED, type Side, startBoard, unapply } from './rules'

afterEach(() => void vi.restoreAllMocks())

/** A row for each string, from above: "r" and "b" are men, "R" and "B" kings. Missing rows are empty. */
const WORTH: Record<string, number> = { r: 1, R: 2, b: -1, B: -2 }
const board = (...rows: string[]): Board => [...rows.join('').padEnd(64)].map(mark => WORTH[mark] ?? 0)

/** All games of so many moves. */
function games(board: Board, side: Side, depth: number): number {
  const moves = genMoves(board, side)
  if (depth === 1) return moves.length
  return moves.reduce((sum, move) => {
    const taken = apply(board, move)
    const found = games(board, other(side), depth - 1)
    unapply(board, move, taken)
    return sum + found
  }, 0)
}

const paths = (moves: Move[]) => moves.map(({ path }) => path.join(' '))

describe('checkers', () => {
  it('has as many games as are known', () => {
    const b = startBoard()
    expect([1, 2, 3, 4, 5, 6, 7].map(depth => games(b, RED, depth))).toEqual([7, 49, 302, 1469, 7361, 36768, 179740])
    expect(b).toEqual(startBoard())
  })

  it.each([
    ['a new king rests', board('        ', '  b b   ', ' r      '), ['17 3']],
    ['a man moves forwards only', board('        ', '        ', '   r    ', '  b     '), ['19 12', '19 10']],
    [
      'a king comes back to where it started, either way',
      board('        ', '  b b   ', '        ', '  b b   ', '   R    '),

      ['35 21 3 17 35', '35 17 3 21 35'],
    ],
  ])('%s', (_, b, expected) => {
    const before = [...b]
    const moves = genMoves(b, RED)
    expect(paths(moves)).toEqual(expected)
    for (const move of moves) {
      unapply(b, move, apply(b, move))
      expect(b).toEqual(before)
    }
  })

  it('plays Medium well enough to beat Easy', () => {
    vi.spyOn(performance, 'now').mockReturnValue(0)
    const chance = dice(9)
    const won = Array.from({ length: 8 }, (_, i) => {
      const medium = i % 2 ? RED : BLACK
      const b = startBoard()
      let side: Side = RED
      for (let n = 0; n < 200 && genMoves(b, side).length; n++) {
        apply(b, aiPick(b, side, side === medium ? 1 : 0, chance))
        side = other(side)
      }
      return side !== medium && !genMoves(b, side).length
    })
    expect(won.filter(Boolean).length).toBeGreaterThan(6)
  })
})
