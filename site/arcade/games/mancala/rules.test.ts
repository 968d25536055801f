import { afterEach, describe, expect, it, vi } from 'vitest'
import { dice } from '../../kit/basics/random'
import { aiPick, LEVELS, searchRoot } from './computer'
import { BOTTOM, type Board, legal, other, STORE, sow, startBoard, TOP } from './rules'

afterEach(() => void vi.restoreAllMocks())

/** The board as the other side sees it. */
const turned = (board: Board): Board => [...board.slice(7), ...board.slice(0, 7)]

/** Two strengths play each other; gives the lead of the first in seeds. */
function play(top: number, bottom: number, opener: typeof TOP | typeof BOTTOM, chance: ReturnType<typeof dice>) {
  let b = startBoard()
  let side = opener
  for (;;) {
    const pit = side === TOP ? aiPick(b, top, chance) : aiPick(turned(b), bottom, chance) - 7
    const { board, again, over } = sow(b, pit)
    b = board
    if (over) return b[STORE[TOP]] - b[STORE[BOTTOM]]
    if (!again) side = other(side)
  }
}

describe('mancala', () => {
  const cases: [string, Board, number, Board, Partial<ReturnType<typeof sow>>][] = [
    [
      'a last seed in the own store earns another turn',
      [4, 4, 4, 4, 4, 4, 0, 4, 4, 4, 4, 4, 4, 0],
      2,
      [4, 4, 0, 5, 5, 5, 1, 4, 4, 4, 4, 4, 4, 0],
      { last: 6, again: true },
    ],
    [
      'a last seed in an empty own pit captures what faces it',
      [1, 0, 0, 0, 0, 1, 0, 1, 0, 0, 0, 5, 0, 0],
      0,
      [0, 0, 0, 0, 0, 1, 6, 1, 0, 0, 0, 0, 0, 0],
      { captured: 6, again: false },
    ],
    [
      'and stays where nothing faces it',
      [1, 0, 0, 0, 0, 1, 0, 1, 0, 0, 0, 0, 0, 0],
      0,
      [0, 1, 0, 0, 0, 1, 0, 1, 0, 0, 0, 0, 0, 0],
      { captured: 0 },
    ],
    [
      'thirteen seeds go round, past the other store, and capture from where they started',
      [0, 0, 13, 0, 0, 1, 0, 0, 0, 0, 2, 0, 1, 7],
      2,
      [1, 1, 0, 1, 1, 2, 5, 1, 1, 1, 0, 1, 2, 7],
      { last: 2, captured: 4 },
    ],
    [
      'the top side passes the bottom store, too',
      [0, 0, 0, 0, 0, 1, 3, 1, 0, 0, 0, 0, 8, 0],
      12,
      [1, 1, 1, 1, 1, 2, 3, 2, 0, 0, 0, 0, 0, 1],
      { last: 7 },
    ],
    [
      'an empty row ends the game, without another turn',
      [0, 0, 0, 0, 0, 1, 20, 3, 0, 2, 0, 0, 0, 22],
      5,
      [0, 0, 0, 0, 0, 0, 21, 0, 0, 0, 0, 0, 0, 27],
      { over: true, again: false },
    ],
  ]
  it.each(cases)('%s', (_, before, pit, after, result) => {
    const kept = [...before]
    expect(sow(before, pit)).toMatchObject({ board: after, ...result })
    expect(before).toEqual(kept)
  })

  it('looks at every line of play to the end, and finds the best', () => {
    vi.spyOn(performance, 'now').mockReturnValue(0)
    const best = (board: Board, side: typeof TOP | typeof BOTTOM): number => {
      const leads = legal(board, side).map(pit => value(board, pit))
      return side === TOP ? Math.max(...leads) : Math.min(...leads)
    }
    const value = (before: Board, pit: number): number => {
      const { board, again, over } = sow(before, pit)
      const side = pit > STORE[BOTTOM] ? TOP : BOTTOM
      return over ? board[STORE[TOP]] - board[STORE[BOTTOM]] : best(board, again ? side : other(side))
    }
    for (const b of [
      [1, 0, 0, 0, 1, 1, 20, 0, 1, 0, 0, 2, 1, 21],
      [0, 2, 0, 1, 0, 0, 20, 1, 0, 0, 2, 0, 0, 22],
    ]) {
      const { move } = searchRoot(b, legal(b, TOP), LEVELS[2])
      expect(value(b, move)).toBe(best(b, TOP))
    }
  })

  it('plays Medium well enough to beat Easy', () => {
    vi.spyOn(performance, 'now').mockReturnValue(0)
    const chance = dice(5)
    const leads = Array.from({ length: 20 }, (_, i) => play(1, 0, i % 2 ? TOP : BOTTOM, chance))
    expect(leads.filter(lead => lead > 0).length).toBeGreaterThan(16)
  })
})
