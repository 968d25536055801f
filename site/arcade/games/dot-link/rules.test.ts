import { describe, expect, it } from 'vitest'
import { adjacent, complete, drawTo, gen, grab, hint, newGame, pointsFor, release, solved, undo } from './rules'

const levels = Array.from({ length: 20 }, (_, lv) => gen(lv))

it('makes the same twenty boards everywhere', () => {
  const rows = Array.from({ length: 25 }, (_, k) => 'ABCDE'[levels[0].sol.findIndex(path => path.includes(k))])
  expect(rows.join('')).toBe('DDDDCDDECCEEEBAEBBBAEAAAA')
  expect(levels.map(({ sol }) => sol.length)).toEqual([5, 3, 4, 5, 6, 5, 6, 5, 6, 6, 8, 8, 7, 8, 9, 8, 12, 11, 8, 10])
})

it('can be solved on every level by hand, and by hints alone', () => {
  levels.forEach((level, lv) => {
    const game = newGame(level)
    for (const path of level.sol) {
      expect(path.every((k, i) => !i || adjacent(level.n, path[i - 1], k))).toBe(true)
      expect(solved(game)).toBe(false)
      const old = game.paths
      const pair = grab(game, path[0])
      for (const k of path) drawTo(game, pair, k)
      release(game, old)
    }
    expect(solved(game)).toBe(true)
    expect(pointsFor(game, lv)).toBe(150 + 30 * lv)

    const helped = newGame(level)
    while (hint(helped) >= 0);
    expect(solved(helped)).toBe(true)
  })
})

describe('a pipe', () => {
  // Dots of level 1: pair 0 on 14 and 21, pair 4 on 7 and 20; a dot of pair 2 on 4.
  const fresh = () => newGame(levels[0])
  const drag = (game: ReturnType<typeof fresh>, ...squares: number[]) => {
    const old = game.paths
    const pair = grab(game, squares[0])
    for (const k of squares) if (pair >= 0) drawTo(game, pair, k)
    release(game, old)
    return game.paths[pair]
  }

  it('follows a jump square by square, shrinks when drawn back and ends at its dot', () => {
    const game = fresh()
    expect(drag(game, 14, 24)).toEqual([14, 19, 24])
    expect(drag(game, 24, 14)).toEqual([14])
    expect(drag(game, 14, 24, 21, 20)).toEqual([14, 19, 24, 23, 22, 21])
    expect(complete(game, 0)).toBe(true)
  })

  it('cuts the pipe it crosses, but stops at a foreign dot', () => {
    const game = fresh()
    drag(game, 14, 24, 21)
    expect(drag(game, 7, 22)).toEqual([7, 12, 17, 22])
    expect(game.paths[0]).toEqual([14, 19, 24, 23])
    expect(drag(game, 14, 4)).toEqual([14, 9])
  })

  it('counts what changed something, and an undo', () => {
    const game = fresh()
    drag(game, 12)
    expect(game.moves).toBe(0)
    drag(game, 14, 24)
    drag(game, 24)
    expect(game.moves).toBe(1)
    expect(undo(game)).toBe(true)
    expect(game).toMatchObject({ moves: 2, paths: [[], [], [], [], []] })
  })
})
