import { afterEach, describe, expect, it, vi } from 'vitest'
import { dice } from '../../kit/basics/random'
import { aiPick, evaluate, LEVELS, searchRoot } from './computer'
import { BLACK, type Board, count, flips, moves, nextTurn, other, type Side, startBoard, WHITE } from './rules'

afterEach(() => void vi.restoreAllMocks())

/** "x" Black, "o" White; missing rows are empty. */
const board = (...rows: string[]): Board => [...rows.join('').padEnd(64)].map(mark => ' xo'.indexOf(mark))

function place(board: Board, sq: number, side: Side): Board {
  const after = [...board]
  for (const disc of [sq, ...flips(board, sq, side)]) after[disc] = side
  return after
}

/** All games of so many moves; a pass counts as one. */
function games(board: Board, side: Side, depth: number): number {
  if (depth === 0) return 1
  const legal = moves(board, side)
  if (legal.length) return legal.reduce((sum, sq) => sum + games(place(board, sq, side), other(side), depth - 1), 0)
  return moves(board, other(side)).length ? games(board, other(side), depth - 1) : 1
}

describe('reversi', () => {
  it('has as many games as are known', () => {
    expect([1, 2, 3, 4, 5, 6, 7].map(depth => games(startBoard(), BLACK, depth))).toEqual([
      4, 12, 56, 244, 1396, 8200, 55092,
    ])
  })

  it.each<[string, Board, Side, Side | undefined]>([
    ['passes when only the other side can move', board('xo      ', '        ', 'oooooooo'), WHITE, BLACK],
    ['ends when one colour is gone', board('xxx'), BLACK, undefined],
    ['ends on a full board', board('x'.repeat(40) + 'o'.repeat(24)), WHITE, undefined],
  ])('%s', (_, b, side, turn) => {
    expect(nextTurn(b, other(side))).toBe(turn)
  })

  it('judges a position alike from both sides', () => {
    let b = startBoard()
    let side: Side | undefined = BLACK
    const chance = dice(2)
    while (side) {
      expect(evaluate(b, BLACK) + evaluate(b, WHITE)).toBe(0)
      b = place(b, aiPick(b, side, 0, chance), side)
      side = nextTurn(b, side)
    }
    expect(evaluate(b, BLACK)).toBe(1000 * (count(b, BLACK) - count(b, WHITE)))
  })

  it('plays the end of the game without a fault', () => {
    vi.spyOn(performance, 'now').mockReturnValue(0)
    const best = (board: Board, side: Side): number => {
      const turn = [side, other(side)].find(who => moves(board, who).length)
      if (!turn) return count(board, side) - count(board, other(side))
      const results = moves(board, turn).map(sq => -best(place(board, sq, turn), other(turn)))
      return turn === side ? Math.max(...results) : -Math.max(...results)
    }
    for (let seed = 1; seed < 6; seed++) {
      const chance = dice(seed)
      let b = startBoard()
      let side: Side | undefined = BLACK
      while (side && b.filter(disc => !disc).length > 6) {
        b = place(b, aiPick(b, side, 0, chance), side)
        side = nextTurn(b, side)
      }
      if (!side) continue
      const { move } = searchRoot(b, side, moves(b, side), LEVELS[2])
      expect(-best(place(b, move, side), other(side))).toBe(best(b, side))
    }
  })

  it('plays Medium well enough to beat Easy', () => {
    vi.spyOn(performance, 'now').mockReturnValue(0)
    const chance = dice(9)
    const won = Array.from({ length: 10 }, (_, i) => {
      const medium: Side = i % 2 ? BLACK : WHITE
      let b = startBoard()
      let side: Side | undefined = BLACK
      while (side) {
        b = place(b, aiPick(b, side, side === medium ? 1 : 0, chance), side)
        side = nextTurn(b, side)
      }
      return count(b, medium) > count(b, other(medium))
    })
    expect(won.filter(Boolean).length).toBeGreaterThan(7)
  })
})
