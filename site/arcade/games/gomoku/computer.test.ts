import { afterEach, describe, expect, it, vi } from 'vitest'
import { dice } from '../../kit/basics/random'
import { lineAt } from '../../kit/table/lines'
import { aiPick, cellScore } from './computer'
import { BLACK, type Board, CENTRE, emptyBoard, other, SIZE, type Side, WHITE } from './rules'

afterEach(() => void vi.restoreAllMocks())

/** The rows around the middle, from the left edge: "x" Black, "o" White. */
function board(...rows: string[]): Board {
  const b = emptyBoard()
  rows.forEach((row, i) => {
    for (let col = 0; col < row.length; col++) b[(5 + i) * SIZE + col] = ' xo'.indexOf(row[col])
  })
  return b
}
const at = (row: number, col: number) => (5 + row) * SIZE + col

describe('the gomoku computer', () => {
  it.each([
    ['five', '    xx xx', 6, 10_000_000],
    ['six', '    xxx xx', 7, 10_000_000],
    ['an open four', '    xxx', 7, 200_000],
    ['a four against a stone', '   oxxx', 7, 12_000],
    ['a four against the edge', 'xxx', 3, 12_000],
    ['an open three', '     xx', 7, 9_000],
    ['a line too short for five', ' oxx o', 4, 0],
  ])('values %s', (_, row, col, worth) => {
    const b = board(row)
    // The stone stands alone in the three other directions.
    expect(cellScore(b, at(0, col), BLACK) - 30).toBe(worth)
  })

  it.each([0, 1, 2])('makes five before it blocks one at strength %d', diff => {
    const b = board('  oooo', '', '  xxxx')
    expect([at(0, 1), at(0, 6)]).toContain(aiPick(b, WHITE, diff, dice(diff)))
  })

  it('plays each strength well enough to beat the one below', () => {
    vi.spyOn(performance, 'now').mockReturnValue(0)
    for (const strong of [1, 2]) {
      const chance = dice(strong)
      const b = emptyBoard()
      let side: Side = BLACK
      let placed = CENTRE
      b[placed] = side
      while (!lineAt(b, SIZE, placed, 5) && b.includes(0)) {
        side = other(side)
        placed = aiPick(b, side, side === WHITE ? strong : strong - 1, chance)
        b[placed] = side
      }
      expect(side).toBe(WHITE)
    }
  })
})
